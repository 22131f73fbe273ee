import { createSelector } from 'reselect'
import type { ApiCallName } from '../../server/callNames'
import { getServer } from '../../session/settings/selectors'
import { isSameServer } from '../../session/settings/serverAddress'
import type { RootState } from '../../store/state'
import type { AnyQueueItem } from './actions'
import {
  QUEUE_FIRST_RETRY_INTERVAL_MS,
  QUEUE_REACTIVATION_INTERVAL_MS,
  QUEUE_TRIES,
  QUEUE_TRYING_TIME_MS,
} from './constants'

const NONE: Readonly<Record<string, AnyQueueItem>> = {}

export const isProcessingQueue = ({ queue }: RootState) => queue.isProcessingQueue
export const getCoordinatesQueueSize = ({ queue }: RootState) => queue.coordinateQueueSize ?? 0

/** What was queued for another server waits until the driver is back there. */
const isFor = (server: string) => (item: AnyQueueItem) =>
  item.server === undefined || isSameServer(item.server, server)

const itemsFor = (items: Readonly<Record<string, AnyQueueItem>>, server: string) =>
  Object.values(items).every(isFor(server))
    ? items
    : Object.fromEntries(Object.entries(items).filter(([, item]) => isFor(server)(item)))

export const getNormalPriorityRequests = createSelector(
  [({ queue }: RootState) => queue.normalPriorityRequests, getServer],
  (items, server) => (items.every(isFor(server)) ? items : items.filter(isFor(server))),
)
export const getLowerPriorityRequests = createSelector(
  [({ queue }: RootState) => queue.lowerPriorityRequests, getServer],
  itemsFor,
)
export const getSignatureCoordinatesRequests = createSelector(
  [({ queue }: RootState) => queue.signatureCoordinateRequests ?? NONE, getServer],
  itemsFor,
)

export const queueSize = (state: RootState): number =>
  getNormalPriorityRequests(state).length + Object.keys(getLowerPriorityRequests(state)).length
export const hasItemInQueue = (state: RootState): boolean => queueSize(state) > 0
export const getFirstItemInQueue = (state: RootState): AnyQueueItem | undefined =>
  getNormalPriorityRequests(state)[0]

const findItem = (state: RootState, id: string) =>
  getNormalPriorityRequests(state).find(({ args }) => args.queueId === id) ??
  getLowerPriorityRequests(state)[id]

/** Whether a write over which the server has just failed once more may be given up, if it fails again. */
export function isLastTryDue(state: RootState, queueId: string, now: number): boolean {
  const item = findItem(state, queueId)
  if (!item) return false
  if ('callName' in item && state.queue.troubledCalls?.includes(item.callName)) return true
  const { tries, since } = item.trouble ?? { tries: 0, since: now }
  // The clock may have been set back.
  return tries + 2 >= QUEUE_TRIES && Math.abs(now - since) >= QUEUE_TRYING_TIME_MS
}

/** How long the queue waits until it tries again by itself: first briefly where the server failed over a write. */
export function getRetryInterval(state: RootState): number {
  const next = [getFirstItemInQueue(state), ...Object.values(getLowerPriorityRequests(state))]
  const tries = next.flatMap(item => item?.trouble?.tries ?? [])
  if (tries.length === 0) return QUEUE_REACTIVATION_INTERVAL_MS
  return Math.min(
    QUEUE_FIRST_RETRY_INTERVAL_MS * 2 ** (Math.min(...tries) - 1),
    QUEUE_REACTIVATION_INTERVAL_MS,
  )
}

/** The driver is answering the office's questions. */
export const isSurveyOpen = ({ survey }: RootState): boolean => survey.open !== undefined

const getAllRequests = (state: RootState): readonly AnyQueueItem[] => [
  ...getNormalPriorityRequests(state),
  ...Object.values(getLowerPriorityRequests(state)),
]

/** Working hours, for instance, aren't a route's. */
export const hasRouteItemInQueue = (state: RootState): boolean =>
  getAllRequests(state).some(({ args }) => 'routeId' in args)

const isCall = (name: ApiCallName) => (item: AnyQueueItem) => 'callName' in item && item.callName === name

/** The server doesn't know yet all that the driver did. That the phone has its news isn't the driver's work. */
export const hasWorkInQueue = (state: RootState): boolean =>
  !getAllRequests(state).every(isCall('ackNotificationMessages'))

export const hasFetchRouteDetailsInQueue = (state: RootState): boolean =>
  getNormalPriorityRequests(state).some(isCall('fetchRouteDetails'))
export const hasInformNextStopInQueue = (state: RootState): boolean =>
  getAllRequests(state).some(isCall('informNextStop'))
