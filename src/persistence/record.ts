import { isRecord } from '../util/record'

/** The stored state as one record: a field for each stored branch, and the version of its form. */
export interface StoredRecord {
  readonly schemaVersion?: number
  readonly [branch: string]: unknown
}

/**
 * The database holds the record in parts, so that a write takes only what changed. A part lies under the path of
 * its place, "state/ui" or "state/route/entities/entities/stops"; an older app's whole record under "state".
 */
export const STORAGE_KEY = 'state'

/** Where a branch holds something big whose members are parts of their own, and what is one part by itself. */
const SPLIT_AT: Readonly<
  Record<string, { readonly members: readonly string[]; readonly whole?: readonly string[] }>
> = {
  route: { members: ['entities', 'entities'], whole: ['entities', 'locationsOffline'] },
  queue: { members: ['normalPriorityRequests'] },
}

export function toParts(branch: string, value: unknown): Map<string, unknown> {
  const key = `${STORAGE_KEY}/${branch}`
  const { members: path, whole } = SPLIT_AT[branch] ?? {}
  const big = path && getIn(value, path)
  const members = membersOf(big)
  if (!path || !members) return new Map([[key, value]])
  const parts = new Map(members.map(([name, member]) => [[key, ...path, name].join('/'), member]))
  let rest = setIn(value, path, Array.isArray(big) ? [] : {})
  if (whole) {
    parts.set([key, ...whole].join('/'), getIn(value, whole))
    rest = setIn(rest, whole, undefined)
  }
  return parts.set(key, rest)
}

export function fromParts(parts: ReadonlyMap<string, unknown>): StoredRecord {
  const inOrder = [...parts].sort(([one], [other]) => one.length - other.length || (one < other ? -1 : 1))
  return inOrder.reduce<StoredRecord>(
    (record, [key, value]) => setIn(record, key.split('/').slice(1), value) as StoredRecord,
    {},
  )
}

/** The members of a record under their keys, of a list under their `position`, by which they're put in order again. */
function membersOf(value: unknown): [string, unknown][] | undefined {
  if (isRecord(value)) return Object.entries(value)
  if (!Array.isArray(value)) return undefined
  return value.map(member => [String(member.position).padStart(12, '0'), member])
}

/** Lays a stored value over the current one: records key by key at every depth, anything else replaces. */
export function mergeStored<State>(current: State, stored: unknown): State {
  if (!isRecord(current) || !isRecord(stored) || Object.keys(current).length === 0) return stored as State
  const merged: Record<string, unknown> = { ...current }
  for (const [key, value] of Object.entries(stored)) merged[key] = mergeStored(current[key], value)
  return merged as State
}

const getIn = (value: unknown, path: readonly string[]): unknown =>
  path.reduce<unknown>((inner, key) => (isRecord(inner) ? inner[key] : undefined), value)

function setIn(value: unknown, [key, ...rest]: readonly string[], inner: unknown): unknown {
  if (key === undefined) return inner
  if (Array.isArray(value)) return [...value, inner]
  const record = isRecord(value) ? value : {}
  return { ...record, [key]: setIn(record[key], rest, inner) }
}
