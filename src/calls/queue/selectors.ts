import { createSelector } from 'reselect'
import { API_CALL_NAMES } from '../../server/callNames'
import { getServer } from '../../session/settings/selectors'
import { isSameServer } from '../../session/settings/serverAddress'
import type { RootState } from '../../store/state'
import type { AnyQueueItem } from './actions'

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

/** The office has surveys that come up at events. */
export const mayAskSurvey = ({ survey }: RootState): boolean => (survey.surveyTriggers ?? []).length > 0

const isCall = (name: string) => (item: AnyQueueItem) => 'callName' in item && item.callName === name

export const hasFetchRouteDetailsInQueue = (state: RootState): boolean =>
  getNormalPriorityRequests(state).some(isCall(API_CALL_NAMES.FETCH_ROUTE_DETAILS))
export const hasInformNextStopInQueue = (state: RootState): boolean =>
  [...getNormalPriorityRequests(state), ...Object.values(getLowerPriorityRequests(state))].some(
    isCall(API_CALL_NAMES.INFORM_NEXT_STOP),
  )
