import { pushItem } from '../../calls/queue/actions'
import { now } from '../../calls/services'
import {
  arriveDestinationIfPossible,
  cleanBulkArriveInfo,
  clearSentEmails,
  FINISH_BULK_ARRIVE,
  selectStop,
  updateBulkArrivalSizes,
} from '../../route/actions'
import {
  getActiveRouteId,
  getBulkArriveKey,
  getBulkArriveStopsWithKeyOnly,
  getPendingBulkArriveStops,
  getSelectedStop,
  getSignature,
  getStartTimeBulkArrive,
  hasPendingBulkStops,
  isOnBulkArrivalMode,
  isSelectedStopDone,
  onePerVisit,
  wasLastStopDestination,
} from '../../route/selectors'
import type { Time } from '../../server/records'
import { isLoggedIn } from '../../session/security/selectors'
import { read, send, until, wait } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { pushNavigation, showPage } from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import { isPageOpen } from '../../ui/selectors'
import { sortByKey } from '../../util/collections'
import { bankChecks, missingMoney } from '../beforeLeaving/money'
import { deliveryDetailSelectors, getSelectedStopItems } from '../selectors'
import { type Departure, findObstacle, queueAll } from './departure'
import { reportChecks } from './reportChecks'

/** Of a customer's several stops that where the customer signed, or else the first. */
const getOpenVisits = (state: RootState) => {
  const signatures = getSignature(state)
  return onePerVisit(sortByKey(getPendingBulkArriveStops(state), ({ id }) => (signatures[id] ? 0 : 1)))
}

/** The driver has said what was delivered at the selected stop, whether or not the office has heard of it. */
const hasChecked = (state: RootState): boolean => {
  const checks = deliveryDetailSelectors.getCurrentValidations(state)
  const { id = '' } = getSelectedStop(state)
  return (
    state.route.stop.deliveredItemsByStopId[id] === true ||
    getSelectedStopItems(state).some(({ rowId }) => checks[rowId] !== undefined)
  )
}

const isMoneyOpen = (state: RootState): boolean =>
  [bankChecks, missingMoney].some(({ isNeeded, isDone }) => isNeeded(state) && !isDone(state))

/**
 * Of the stops that are served together: those of which the driver has said what was delivered. None if the customer
 * of one is still owed something, or owes it: that stop is then open, and says so.
 */
function* reportGroup(visits: ReturnType<typeof getOpenVisits>, { obstacles }: Departure) {
  const checked: string[] = []
  for (const visit of visits) {
    yield* send(selectStop(visit))
    yield* wait(0)
    yield* reportChecks()
    if (yield* read(hasChecked)) checked.push(...visit.stopKeys)
    // Where nothing was recorded, all goes as planned; but a check has a number, and a delivery is on paper.
    const obstacle = yield* read(findObstacle, obstacles)
    if (obstacle || (yield* read(isMoneyOpen))) {
      yield* send(pushNavigation('StopArrivalDetailsPage'), obstacle?.tell ?? [])
      return
    }
  }
  return checked
}

const finish =
  (actualFinishTime: Time) =>
  ({ state }: Now) => {
    const routeId = getActiveRouteId(state)
    const stops = getBulkArriveStopsWithKeyOnly(state)
    // The office may have taken all of them away.
    if (routeId === undefined || stops.length === 0) return cleanBulkArriveInfo()
    return pushItem(
      'finishBulkArrive',
      {
        routeId,
        bulkArriveGroupId: getBulkArriveKey(state),
        stops,
        actualStartTime: getStartTimeBulkArrive(state) ?? actualFinishTime,
        actualFinishTime,
      },
      FINISH_BULK_ARRIVE,
    )
  }

/** The office hears that the stops are over which were served together. */
export function* finishBulkArrival(departure: Departure) {
  const time = yield* now()
  const open = yield* read(getPendingBulkArriveStops)
  const visits = yield* read(getOpenVisits)
  const checked = yield* reportGroup(visits, departure)
  if (!checked) return
  // From here on without a pause: after a crash the server hears of all or of nothing.
  yield* send(
    ...visits.flatMap(visit => [selectStop(visit), queueAll(departure.writesInGroup)]),
    finish(time),
    updateBulkArrivalSizes(open.filter(({ key }) => !checked.includes(key))),
  )
  yield* goOn()
}

const arriveDestinationWhenDone = ({ state }: Now) =>
  wasLastStopDestination(state) ? arriveDestinationIfPossible() : undefined

/** Another app may end a stop after the driver has logged out: then the login stays. */
const openPage =
  (page: PageName) =>
  ({ state }: Now) =>
    isLoggedIn(state) ? showPage(page) : undefined

/** The next stop comes. One by one: others may still want to know which stop was selected. */
const goOn = () => send(openPage('StopListPage'), clearSentEmails(), selectStop(), arriveDestinationWhenDone)

/** However a stop ended. Of a group the others come first, and the last one ends it. */
export function* leaveStop(departure: Departure) {
  if (!(yield* read(isOnBulkArrivalMode))) return yield* goOn()
  // Only now has the office heard of the arrival. If that was late, the driver is asked why, and answers first. A survey may
  // lie above the question.
  yield* wait(0)
  yield* until((state: RootState) => !isPageOpen(state, 'StopDelayReasonSelectionPage'))
  if (!(yield* read(hasPendingBulkStops))) return yield* finishBulkArrival(departure)
  yield* send(openPage('BulkArrivalPage'), selectStop())
}

const isLeaving = (state: RootState) =>
  isOnBulkArrivalMode(state) &&
  isPageOpen(state, 'StopDelayReasonSelectionPage') &&
  getSelectedStop(state).id !== undefined &&
  isSelectedStopDone(state)

/** The app was ended while the driver said why. */
export function* resumeLeaving(departure: Departure) {
  if (yield* read(isLeaving)) yield* leaveStop(departure)
}
