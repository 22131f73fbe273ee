import { runWhenIdle } from '../platform/idle'
import type { KeyValueStorage } from '../platform/storage'
import { fromParts, type Parts, STORAGE_KEY, type StoredRecord, toParts } from './record'

/** What becomes of a branch in storage: left out, or stored as the function gives it back. */
export type Storing<Branch> = false | ((branch: Branch) => unknown)

interface Settings<State> {
  readonly storage: KeyValueStorage
  /** Written with the state, so that a later app knows which migrations it still needs. */
  readonly schemaVersion: number
  readonly storing: { readonly [Branch in keyof State]: Storing<State[Branch]> }
  /** Longest time for which a change may wait, in ms. */
  readonly writeAfter: number
  /** Tells what must not wait: it's written as soon as the page is idle. */
  readonly isUrgent: (state: State, before: State | undefined) => boolean
  readonly onWritten: () => void
}

interface Persistence<State> {
  /** Gives all that can be read, and tells of which branches a part can't. */
  read(): Promise<{ readonly record: StoredRecord; readonly damage: ReadonlyMap<string, unknown> }>
  /** From now on changes are written. Before, the app would write its first state over the stored one. */
  open(): void
  changed(state: State): void
  /** Resolves once everything that has changed so far has been written, or could not be. */
  flush(): Promise<void>
  /** For a page that goes: hands all that has changed to the storage now, behind a write that is still running. */
  leave(): Promise<void>
  close(): void
}

/** Pauses before a failed write is tried again: each is twice as long as the one before. */
const FIRST_RETRY_MS = 1000
const LONGEST_RETRY_MS = 60_000

const NO_PARTS: Parts = new Map()
const SCHEMA_VERSION = 'schemaVersion'

export function createPersistence<State extends object>(settings: Settings<State>): Persistence<State> {
  const { storage, schemaVersion, storing, writeAfter, isUrgent, onWritten } = settings
  const currentVersion: Parts = toParts(SCHEMA_VERSION, schemaVersion)
  const branches = Object.keys(storing) as (keyof State & string)[]
  let isOpen = false
  let latest: State | undefined
  let written: State | undefined
  /** What the last write held, whether or not it succeeded. */
  let tried: State | undefined
  /** By branch, so that a write looks only into those that changed. */
  let stored: ReadonlyMap<string, Parts> = new Map()
  /** What the last write was to put in its place. As long as that isn't over, the storage may hold either. */
  let given = stored
  let writing: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let isDueWhenIdle = false
  let retryAfter = FIRST_RETRY_MS

  /** The parts of every branch, taking those of unchanged branches as they are stored. */
  function partsOf(state: State): ReadonlyMap<string, Parts> {
    const parts = new Map([[SCHEMA_VERSION, currentVersion]])
    for (const branch of branches) {
      const toStored = storing[branch]
      if (toStored === false) continue
      const known = state[branch] === written?.[branch] ? stored.get(branch) : undefined
      parts.set(branch, known ?? toParts(branch, toStored(state[branch]), stored.get(branch)))
    }
    return parts
  }

  async function replaceStored(next: ReadonlyMap<string, Parts>) {
    const changes = new Map([...getChanges(stored, next), ...getChanges(given, next)])
    given = next
    await storage.write(changes)
    stored = next
  }

  async function write() {
    clearTimeout(timer)
    timer = undefined
    isDueWhenIdle = false
    const state = latest
    if (!isOpen || !state || state === written) return
    tried = state
    try {
      await replaceStored(partsOf(state))
    } catch {
      // The driver may do nothing more for hours, and what was done before must outlive the app.
      // What changed during the write waits with it: its own pause may be the longer one.
      clearTimeout(timer)
      if (isOpen) timer = setTimeout(flush, retryAfter)
      retryAfter = Math.min(2 * retryAfter, LONGEST_RETRY_MS)
      return
    }
    retryAfter = FIRST_RETRY_MS
    written = state
    onWritten()
  }

  async function flush(): Promise<void> {
    while (writing) await writing
    writing = write().finally(() => {
      writing = undefined
    })
    return writing
  }

  const leave = () => (writing ? write() : flush())

  async function read() {
    const damage = new Map<string, unknown>()
    const parts = new Map(await storage.readAll(STORAGE_KEY).catch(() => readOneByOne(damage)))
    stored = groupByBranch(parts)
    given = stored
    for (const [key, value] of parts) if (value === undefined) parts.delete(key)
    return { record: fromParts(parts), damage }
  }

  /** A part that can't be read is undefined: the next write replaces it. */
  async function readOneByOne(damage: Map<string, unknown>) {
    const parts = new Map<string, unknown>()
    for (const key of await storage.keys(STORAGE_KEY)) {
      const value = await storage.read(key).catch(error => void damage.set(branchOf(key), error))
      parts.set(key, value)
    }
    return parts
  }

  return {
    read,
    open() {
      isOpen = true
    },
    changed(state) {
      latest = state
      if (!isOpen || state === written) return
      if (isUrgent(state, tried) && !isDueWhenIdle) {
        isDueWhenIdle = true
        runWhenIdle(flush)
      }
      timer ??= setTimeout(flush, writeAfter)
    },
    flush,
    leave,
    close() {
      isOpen = false
      clearTimeout(timer)
    },
  }
}

/** By key; what isn't there any more is undefined. */
function* getChanges(
  from: ReadonlyMap<string, Parts>,
  to: ReadonlyMap<string, Parts>,
): Generator<[string, unknown]> {
  for (const branch of new Set([...from.keys(), ...to.keys()])) {
    const before = from.get(branch) ?? NO_PARTS
    const after = to.get(branch) ?? NO_PARTS
    if (before === after) continue
    for (const [key, value] of after) if (before.get(key) !== value) yield [key, value]
    for (const key of before.keys()) if (!after.has(key)) yield [key, undefined]
  }
}

const branchOf = (key: string) => key.split('/')[1] ?? ''

function groupByBranch(parts: Parts): ReadonlyMap<string, Parts> {
  const branches = new Map<string, Map<string, unknown>>()
  for (const [key, value] of parts) {
    const branch = branchOf(key)
    const group = branches.get(branch) ?? new Map<string, unknown>()
    branches.set(branch, group.set(key, value))
  }
  return branches
}
