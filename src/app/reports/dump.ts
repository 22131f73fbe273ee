import { createId } from '../../util/id'
import { isSecretKey } from './secrets'

/**
 * A copy for people to read. Left out at every depth: the excluded keys, passwords, keys that begin with "_",
 * and whatever is empty. Lists become records by position, so that a place in them can be named.
 */
export function cleanPlainCopy(value: unknown, excludedKeys: readonly string[] = []): unknown {
  if (typeof value !== 'object' || value === null) return value
  const kept = Object.entries(value).filter(
    ([key, inner]) =>
      !excludedKeys.includes(key) && !key.startsWith('_') && !isSecretKey(key) && !isEmptyObject(inner),
  )
  return Object.fromEntries(kept.map(([key, inner]) => [key, cleanPlainCopy(inner, excludedKeys)]))
}

const isEmptyObject = (value: unknown): boolean =>
  typeof value === 'function' ||
  (typeof value === 'object' && value !== null && Object.keys(value).length === 0)

/** Branches and fields that are big, or the same on every phone. */
const NOT_IN_DUMPS = ['i18n', 'groupings', 'size']

export const stateForDump = (state: unknown): unknown => cleanPlainCopy(state, NOT_IN_DUMPS)

type DumpKind = 'IntegrationDump' | 'UserRequestedDump' | 'ErrorDump'

export interface DumpOrigin {
  readonly server?: string
  readonly driverId?: string | number
  readonly routeId?: string | number
}

export function generateDumpName(
  kind: DumpKind,
  now: string,
  { server, driverId, routeId }: DumpOrigin = {},
): string {
  const id = createId()
  const parts = [`Tolvek_${kind}`, server, driverId, routeId, now.replace(/[:.]/g, '-'), id]
  return `${parts.filter(part => part !== undefined && part !== '').join('_')}.${kind === 'ErrorDump' ? 'json' : 'txt'}`
}
