import { hasBrokenItems } from '../calls/queue/reducer'
import { load } from '../persistence/actions'
import { mergeStored, type StoredRecord } from '../persistence/record'
import type { RootState } from '../store/state'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'
import { createId } from '../util/id'
import { isRecord } from '../util/record'
import { migrate } from './migrations/migrate'
import { stateModules } from './modules'

type Branch = keyof RootState
const branches = Object.keys(stateModules) as Branch[]

/** Lays the stored branches over those of the state. */
export const restoreState = (state: RootState, record: StoredRecord): RootState =>
  Object.assign(
    {},
    state,
    ...branches.map(branch => ({ [branch]: restoreBranch(branch, state[branch], record) })),
  )

function restoreBranch(branch: Branch, current: unknown, { [branch]: stored }: StoredRecord): unknown {
  if (stored === undefined || stored === null) return current
  if (!isRecord(stored)) throw new Error(`What is stored of ${branch} is no state`)
  const { restore = mergeStored } = stateModules[branch]
  return restore(current as never, stored)
}

/** They make sense only together. Without one of them the driver logs in anew, and the route is loaded again. */
const DAY: readonly Branch[] = ['ui', 'settings', 'security', 'driver', 'route', 'routeView']

/**
 * Brings what an older app stored into today's form, and leaves out what can't be used. What waits to be sent
 * stays, whatever else is broken, and so does the address of the server that it's for.
 */
export function chooseSound(
  stored: StoredRecord,
  damage: ReadonlyMap<string, unknown>,
  report: (error: unknown) => void,
): StoredRecord {
  const broken = new Set<string>()
  const tryTo = <Value>(branch: string, act: () => Value) => {
    try {
      return act()
    } catch (error) {
      broken.add(branch)
      report(error)
    }
  }
  // Of the queue only the item is lost that can't be read.
  for (const [branch, error] of damage) {
    report(error)
    if (branch !== 'queue') broken.add(branch)
  }
  const { schemaVersion, queue, settings } = stored
  const record = tryTo('route', () => migrate(stored)) ??
    tryTo('queue', () => migrate({ schemaVersion, queue, settings })) ?? { settings }
  for (const branch of branches) {
    const { reducer } = stateModules[branch]
    tryTo(branch, () => reducer(restoreBranch(branch, reducer.initialState, record) as never, load(record)))
  }
  if (!broken.has('queue') && hasBrokenItems(record.queue ?? {})) {
    report(new Error('A stored request has lost what it was to send'))
  }

  const sound = Object.entries(record).filter(([branch]) => !broken.has(branch))
  if (!DAY.some(branch => broken.has(branch))) return Object.fromEntries(sound)
  const server = broken.has('settings') ? undefined : record.settings
  return {
    ...Object.fromEntries(sound.filter(([branch]) => !DAY.includes(branch as Branch))),
    ...(isRecord(server) && { settings: server, ui: LOGIN }),
  }
}

const LOGIN = {
  isFirstTime: false,
  navigationStack: SETTINGS_AND_LOGIN_NAVIGATIONS.map(component => ({ component, key: createId() })),
}
