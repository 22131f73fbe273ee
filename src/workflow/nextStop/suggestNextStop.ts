import { pushItem } from '../../calls/queue/actions'
import { hasInformNextStopInQueue } from '../../calls/queue/selectors'
import { getDriverNextStop } from '../../configuration/selectors'
import { LOAD } from '../../persistence/actions'
import {
  CANCEL_STOP,
  DEPART_ORIGIN,
  DEPART_STOP,
  FETCH_ROUTE_DETAILS,
  FINISH_BULK_ARRIVE,
  INFORM_NEXT_STOP,
  PRO_SUGGESTION_CONFIRMED_ACCEPTED,
  PRO_SUGGESTION_CONFIRMED_REFUSED,
  PRO_SUGGESTION_CONFIRMED_TIMEOUT,
  REDELIVER_STOP,
  REMOVE_STOPS,
  reorderStopsPageActions,
  SYNC_ROUTE_BY_NOTIFICATION,
  UNDELIVER_STOP,
} from '../../route/actions'
import {
  getActiveRouteId,
  getLastSyncDate,
  getNextPlannedStop,
  getNextPlannedStopKey,
  getNextPlannedStopWithLocation,
  getPendingStops,
  getPendingStopsWithLocationSize,
  getProactiveRouteOptApplied,
  hasDepartedOrigin,
  hasStopsInProgress,
  isForroEnabled,
  isOnBulkArrivalMode,
  shouldShowForroPopup,
  shouldShowReorderStopsByProButton,
} from '../../route/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import { read, send, until, wait } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { allowBackButton, forroPopupActions, popNavigation, pushNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_ALERT, notice } from '../../ui/notification/actions'
import { forroPopupSelectors, isOnPage } from '../../ui/selectors'
import { unlessTest } from '../../util/timings'

/** How long the server takes to put the stops in a better order. */
const RESEQUENCING_MS = unlessTest(10_000, 50)

/** How new the route on the phone is, for the server to judge the driver's answer by. */
const getSuggestionBasis = (state: RootState) => ({
  proactiveRouteOptApplied: getProactiveRouteOptApplied(state),
  lastSyncDate: getLastSyncDate(state),
})
const keepBasis = ({ state }: Now): Sendable => forroPopupActions.savePopUpData(getSuggestionBasis(state))

const findPendingStop = (state: RootState, key: string | undefined) =>
  getPendingStops(state).find(({ stopKeys }) => stopKeys.some(each => each === key))
/** The one that the dialog names. */
export const getSuggestedStop = (state: RootState) =>
  findPendingStop(state, forroPopupSelectors.getData(state).stop?.key)

type Answer =
  | typeof PRO_SUGGESTION_CONFIRMED_ACCEPTED
  | typeof PRO_SUGGESTION_CONFIRMED_REFUSED
  | typeof PRO_SUGGESTION_CONFIRMED_TIMEOUT

/** The server hears where the driver goes next. */
const informNextStop =
  (stopKey: string | undefined, suggestionConfirmed: Answer): Sendable =>
  ({ state, now: confirmedDate }) => {
    const routeId = getActiveRouteId(state)
    if (stopKey === undefined || routeId === undefined) return []
    const { lastSyncDate: lastRouteSync, proactiveRouteOptApplied } = forroPopupSelectors.getData(state)
    return pushItem(
      'informNextStop',
      { routeId, stopKey, lastRouteSync, suggestionConfirmed, proactiveRouteOptApplied, confirmedDate },
      INFORM_NEXT_STOP,
    )
  }

const answerSuggestion =
  (answer: Answer): Sendable =>
  ({ state }) => [
    forroPopupActions.closePopUp(),
    informNextStop(forroPopupSelectors.getData(state).stop?.key, answer),
  ]
export const acceptNextStop = answerSuggestion(PRO_SUGGESTION_CONFIRMED_ACCEPTED)
/** The driver hasn't said no. */
export const takeNextStop = answerSuggestion(PRO_SUGGESTION_CONFIRMED_TIMEOUT)

/** There's no way back but by a choice. */
export const chooseOtherStop: Sendable = [
  forroPopupActions.closePopUp(),
  pushNavigation('ReorderStopsPage'),
  allowBackButton(false),
]
export const goToStop = (stopKey: string): Sendable => [
  informNextStop(stopKey, PRO_SUGGESTION_CONFIRMED_REFUSED),
  popNavigation(),
  reorderStopsPageActions.resetReducerState(),
]

const suggest =
  (stop: { readonly key?: string }): Sendable =>
  ({ state }) =>
    stop.key === undefined
      ? []
      : [
          forroPopupActions.savePopUpData({ stop: { key: stop.key }, ...getSuggestionBasis(state) }),
          forroPopupActions.showPopUp(),
        ]

/** Nothing to choose: the only stop that's left is the next one. */
const takeOnlyStop = ({ state }: Now): Sendable => [
  keepBasis,
  informNextStop(getNextPlannedStopWithLocation(state).key, PRO_SUGGESTION_CONFIRMED_TIMEOUT),
]

/** Between two stops. */
function* suggestNextStop() {
  // What else follows from the end of a stop goes first.
  yield* wait(0)
  if (!(yield* read(isForroEnabled)) || (yield* read(isOnBulkArrivalMode))) return
  // The driver may still be at a canceled stop, to print what wasn't delivered.
  yield* until((state: RootState) => isOnPage(state, 'StopListPage'))
  const count = yield* read(getPendingStopsWithLocationSize)
  if (count < 2) return count === 1 ? takeOnlyStop : undefined
  if (!(yield* read(getDriverNextStop))) {
    yield* send(notice('driver.pro.resequencing', NOTIFICATION_TYPE_ALERT))
    yield* wait(RESEQUENCING_MS)
  }
  return ({ state }: Now): Sendable => {
    // Meanwhile the driver may have gone on, or out.
    const isOver =
      !hasDepartedOrigin(state) ||
      hasStopsInProgress(state) ||
      isOnPage(state, 'ReorderStopsPage', 'SettingsPage', 'LoginPage')
    if (isOver) return []
    return getPendingStopsWithLocationSize(state) === 1
      ? takeOnlyStop
      : suggest(getNextPlannedStopWithLocation(state))
  }
}

/** The app was ended before it could ask where the driver goes next. */
const isUndecided = (state: RootState) =>
  isLoggedIn(state) &&
  hasDepartedOrigin(state) &&
  !hasStopsInProgress(state) &&
  !forroPopupSelectors.isVisible(state) &&
  !findPendingStop(state, getNextPlannedStopKey(state))

function* resumeSuggestion() {
  return (yield* read(isUndecided)) ? yield* suggestNextStop() : undefined
}

/** The office has taken away what the dialog names, or all stops of a page that is left only by a choice. */
function takeBackSuggestion({ state }: Now): Sendable | undefined {
  if (forroPopupSelectors.isVisible(state) && !getSuggestedStop(state)) return forroPopupActions.closePopUp()
  if (isOnPage(state, 'ReorderStopsPage') && getPendingStopsWithLocationSize(state) === 0)
    return popNavigation()
}

/** The office may have changed what comes next. */
function decideNextStopSuggestion(now: Now): Sendable {
  const { state } = now
  const takenBack = takeBackSuggestion(now)
  if (takenBack) return takenBack
  if (forroPopupSelectors.isVisible(state) || isOnPage(state, 'ReorderStopsPage', 'LoginPage')) return []
  if (!shouldShowForroPopup(state)) return keepBasis
  const isDue =
    shouldShowReorderStopsByProButton(state) && hasDepartedOrigin(state) && !hasInformNextStopInQueue(state)
  return isDue ? suggest(getNextPlannedStop(state)) : []
}

export const nextStopRoutine = [
  latest(
    [
      DEPART_ORIGIN.SUCCEEDED,
      DEPART_STOP.QUEUED,
      CANCEL_STOP.QUEUED,
      UNDELIVER_STOP.QUEUED,
      REDELIVER_STOP.QUEUED,
      FINISH_BULK_ARRIVE.QUEUED,
    ],
    suggestNextStop,
  ),
  latest(
    [FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED],
    () => decideNextStopSuggestion,
  ),
  latest(REMOVE_STOPS, () => takeBackSuggestion),
  latest(LOAD, resumeSuggestion),
  // For the answer to the next suggestion.
  latest(INFORM_NEXT_STOP.QUEUED, () => keepBasis),
] satisfies Routine
