import { pushItem, pushMultipleItems } from '../../calls/queue/actions'
import { getDriverNextStop } from '../../configuration/selectors'
import {
  APPROVE_OFFLINE_REQUEST_APPROVAL,
  giveUpEndings,
  removeEndings,
  selectStop,
} from '../../route/actions'
import type { Decision, Ending } from '../../route/endings'
import { isStopPending } from '../../route/rules/stopStatus'
import {
  getActiveRouteId,
  getAllStops,
  getEndings,
  getSelectedStopKeys,
  isForroEnabled,
} from '../../route/selectors'
import { unheardArrival } from '../../route/unheardArrival'
import { isLoggedIn } from '../../session/security/selectors'
import { read, send, workOff } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import type { Routine } from '../../store/watch'
import {
  NOTIFICATION_CONDITION_DURATION_LONG,
  NOTIFICATION_TYPE_ERROR,
  NOTIFICATION_TYPE_POSITIVE,
  notice,
} from '../../ui/notification/actions'
import { forgetSelection } from '../forgetSelection'
import { askForVisitTime } from '../visitTime'
import { cancelRequest } from './approval'
import { endingKinds } from './kinds'
import { describeRequest } from './request'

/** Meanwhile the office may have taken some of the stops away, or another phone may have ended them. */
const getOpenStops = (state: RootState, { stopKeys }: Ending) =>
  getAllStops(state).filter(stop => stopKeys.includes(stop.key) && isStopPending(stop))

/** Its turn has come, or there is nothing left to end. */
const getDecided = (state: RootState) =>
  isLoggedIn(state)
    ? getEndings(state).find(ending => ending.decision || getOpenStops(state, ending).length === 0)
    : undefined

const isAllowed = ({ kind }: Decision) => kind !== 'REFUSED' && kind !== 'FAILED'

/** When the server chooses the order of the stops, it has to know. */
const mustAskForVisitTime = (state: RootState, ending: Ending) =>
  ending.action === 'REDELIVERY_STOP' &&
  ending.decision !== undefined &&
  isAllowed(ending.decision) &&
  getOpenStops(state, ending).length > 0 &&
  isForroEnabled(state) &&
  !getDriverNextStop(state)

const tell = (...[id, type]: Parameters<typeof notice>) =>
  notice(id, type, {}, NOTIFICATION_CONDITION_DURATION_LONG)

/** The stops stay open. Once nothing waits any more, the driver goes on from the list. */
const giveUp =
  (ending: Ending, isRefused: boolean): Sendable =>
  () => [
    // No manager needs to answer any more.
    ending.requestId === undefined || ending.decision ? [] : cancelRequest(ending.requestId),
    removeEndings([ending]),
    endingKinds[ending.action].reasons.resetReducerState(),
    isRefused ? tell('requestApproval.notificationRefused', NOTIFICATION_TYPE_ERROR) : [],
    ({ state }) => (getEndings(state).length > 0 ? [] : giveUpEndings()),
  ]

/** What was recorded at a visit is settled with its end, so it has to be the selected one. */
const selectVisit =
  (visit: ReturnType<typeof getOpenStops>[number]): Sendable =>
  ({ state }) =>
    getSelectedStopKeys(state).includes(visit.key) ? [] : selectStop(visit)

/** The office hears of an approval without a network after the ending itself. */
const reportApproval =
  (ending: Ending, { kind, token }: Decision): Sendable =>
  ({ state }) => {
    if (kind === 'APPROVED') return tell('requestApproval.notificationApproved', NOTIFICATION_TYPE_POSITIVE)
    if (kind !== 'TOKEN_APPROVED' && kind !== 'OFFLINE_APPROVED') return []
    const request = describeRequest(state, ending)
    return (
      request &&
      pushItem(
        'requestForOfflineApproval',
        { payload: { ...request, status: kind, ...(token && { token }), isOfflineModeActive: true } },
        APPROVE_OFFLINE_REQUEST_APPROVAL,
      )
    )
  }

/** Begins anew when the app ended in the middle: the write and the note that it's done are stored together. */
function* carryOut() {
  const ending = yield* read(getDecided)
  if (!ending) return
  const { action, reasonId, decision } = ending
  const { reasons, isVisit, write } = endingKinds[action]
  const tw1Open = (yield* read(mustAskForVisitTime, ending)) ? yield* askForVisitTime() : undefined
  const [stop, ...others] = yield* read(getOpenStops, ending)
  const routeId = yield* read(getActiveRouteId)
  if (!stop || !decision || routeId === undefined || !isAllowed(decision)) {
    return yield* send(giveUp(ending, decision?.kind === 'REFUSED'))
  }
  const stopKeys = [stop, ...others].map(({ key }) => key)
  const report = {
    routeId,
    stopId: stop.id,
    stopKeys,
    reasonId,
    time: decision.time,
    ...(tw1Open && { tw1Open }),
  }
  yield* send(
    isVisit ? selectVisit(stop) : [],
    ({ state }: Now) => pushMultipleItems([...(isVisit ? unheardArrival(state) : []), write(report)]),
    // Not before everybody has heard of it: others look at the pick and at the selected stops.
    [
      isVisit ? [] : forgetSelection,
      reasons.resetReducerState(),
      reportApproval(ending, decision),
      removeEndings([ending]),
    ],
  )
}

/** What comes before an ending, as the end of the session or of the route, cuts it off. */
const carryOutEndings = () => workOff((state: RootState) => getDecided(state)?.id, carryOut)

export const carryOutRoutine = [carryOutEndings] satisfies Routine
