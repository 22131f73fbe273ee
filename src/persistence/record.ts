import { isRecord } from '../util/record'

/** The stored state as one record: a field for each stored branch, and the version of its form. */
export interface StoredRecord {
  readonly schemaVersion?: number
  readonly [branch: string]: unknown
}

/**
 * The database holds the record in parts, so that a write takes only what changed. A part lies under the path of
 * its place, "state/ui" or "state/route/entities/entities/stops"; an older app's whole record under "state". A big
 * table lies in pieces, ".../stops#0" and so on, since the driver changes few of its records at a time.
 */
export const STORAGE_KEY = 'state'
export type Parts = ReadonlyMap<string, unknown>

/** Where a branch holds something big whose members are parts of their own, and what is one part by itself. */
const SPLIT_AT: Readonly<
  Record<string, { readonly members: readonly string[]; readonly whole?: readonly string[] }>
> = {
  route: { members: ['entities', 'entities'], whole: ['entities', 'locationsOffline'] },
  queue: { members: ['normalPriorityRequests'] },
}

/** How many records of a table lie together. */
const PIECE = 100

/** A part whose content is still the same is the very one that was stored before. */
export function toParts(branch: string, value: unknown, before: Parts = new Map()): Map<string, unknown> {
  const key = `${STORAGE_KEY}/${branch}`
  const { members: path, whole } = SPLIT_AT[branch] ?? {}
  const big = path && getIn(value, path)
  const members = membersOf(big)
  if (!path || !members) return new Map([[key, value]])
  const parts = new Map(
    members.flatMap(([name, member]) => toPieces([key, ...path, name].join('/'), member, before)),
  )
  let rest = setIn(value, path, Array.isArray(big) ? [] : {})
  if (whole) {
    parts.set([key, ...whole].join('/'), getIn(value, whole))
    rest = setIn(rest, whole, undefined)
  }
  return parts.set(key, rest)
}

/** Most tables stay as they are: to look through thousands of lines after each tap would hold the page. */
const piecesOf = new WeakMap<object, readonly unknown[]>()

function toPieces(key: string, table: unknown, before: Parts): [string, unknown][] {
  const keyOf = (place: number) => `${key}#${place}`
  if (!isRecord(table)) return [[key, table]]
  const pieces = piecesOf.get(table) ?? cut(table, place => before.get(keyOf(place)))
  if (pieces.length <= 1) return [[key, table]]
  piecesOf.set(table, pieces)
  return pieces.map((piece, place) => [keyOf(place), piece])
}

function cut(table: object, getKnown: (place: number) => unknown): readonly unknown[] {
  const records = Object.entries(table)
  if (records.length <= PIECE) return [table]
  return Array.from({ length: Math.ceil(records.length / PIECE) }, (_, place) => {
    const members = records.slice(place * PIECE, (place + 1) * PIECE)
    const known = getKnown(place)
    const isKnown =
      isRecord(known) &&
      Object.keys(known).length === members.length &&
      members.every(([id, record]) => known[id] === record)
    return isKnown ? known : Object.fromEntries(members)
  })
}

/** Puts the pieces of tables together again. */
function joinPieces(parts: Parts): Parts {
  const joined = new Map<string, unknown>()
  for (const [key, value] of parts) {
    const [place = key, piece] = key.split('#')
    joined.set(place, piece === undefined ? value : Object.assign(joined.get(place) ?? {}, value))
  }
  return joined
}

export function fromParts(parts: Parts): StoredRecord {
  const inOrder = [...joinPieces(parts)].sort(
    ([one], [other]) => one.length - other.length || (one < other ? -1 : 1),
  )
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
