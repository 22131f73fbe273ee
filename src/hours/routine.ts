import { requestApiCall } from '../calls/connectivity/actions'
import { READ_CURRENT_LOCATION_TO_HOS, requestPluginCall } from '../calls/phone/actions'
import { pushItem } from '../calls/queue/actions'
import { flushQueueBeforeRouteAction, sendQueueBeforeLogout } from '../calls/queue/flush'
import { getNormalPriorityRequests } from '../calls/queue/selectors'
import {
  FETCH_HOS_SERVICE_TYPE_LIST,
  FETCH_USER_CONFIGURATION,
  hosTypesSelectionActions,
} from '../configuration/actions'
import { getUserConfiguration, hasHOSType } from '../configuration/selectors'
import {
  END_DUTY,
  FETCH_DRIVER_STATUS,
  HOS_EVENTS,
  SEND_GEOLOCATION,
  SUBMIT_HOS_COUNTDOWN_EVENT,
} from '../driver/actions'
import { getId, isOnDuty } from '../driver/selectors'
import { LOAD } from '../persistence/actions'
import {
  AVAILABLE_GPS_PROVIDERS_ON_SERVER,
  GPS,
  GPS_GET_ACCURATE_POSITION_FUNCTION,
} from '../platform/phone/calls'
import type { HosEventType } from '../server/operations/hoursOfService'
import { LOGIN, LOGIN_OFFLINE, LOGOUT } from '../session/security/actions'
import { type ActionOf, is } from '../store/action'
import { next, race, read, send } from '../store/effects'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import type { Flow } from '../store/steps'
import { every, latest, type Routine, together } from '../store/watch'
import { hasOpenSurvey } from '../survey/selectors'
import { waitForSurvey } from '../survey/waitForSurvey'
import { requestLoadingPopupActions, showStartDutyPopup } from '../ui/actions'
import { requestLoadingPopupSelectors } from '../ui/selectors'
import { fetchDutyStart, recordAnnouncedEvent } from './hosEvents'

type HosEvent = ActionOf<(typeof HOS_EVENTS)[number]>

/** Nothing is offered before it's known by which rules the driver works. */
const offerStartOfDuty = ({ state }: Now) => {
  const isConfigured = Object.keys(getUserConfiguration(state)).length > 0 && hasHOSType(state)
  return isConfigured && !isOnDuty(state) ? showStartDutyPopup() : undefined
}

function* sendWaitingRequests() {
  yield* send(requestLoadingPopupActions.showPopUp())
  yield* flushQueueBeforeRouteAction(false)
  yield* send(requestLoadingPopupActions.closePopUp())
}

/** The driver's own end of duty ends the session too: what isn't sent by then waits for the next login. */
function* sendAndLogOut() {
  yield* waitForSurvey()
  yield* send(requestLoadingPopupActions.showPopUp())
  yield* sendQueueBeforeLogout()
  return requestApiCall('logout', {}, LOGOUT)
}

/** Whoever logs in next hears nothing of it, and isn't logged out by it. */
function* untilLogout(steps: Flow<Sendable>) {
  const { step } = yield* race({ step: steps, isOver: next(LOGOUT.REQUESTED) })
  return step
}

/** The office hears of working hours at once. */
function* sendHosEvent(event: HosEvent) {
  const isEnd = is(event, END_DUTY.QUEUED)
  if (isEnd && event.payload.args.driverId === (yield* read(getId))) return yield* sendAndLogOut()
  if (isEnd) yield* waitForSurvey()
  yield* sendWaitingRequests()
  return []
}

const isSending = requestLoadingPopupSelectors.isVisible

/** The driver's own, that is. After a later login it may still be in the queue, but nobody waits for it. */
const isDutyEnding = (state: RootState) =>
  (isSending(state) || hasOpenSurvey(state)) &&
  getNormalPriorityRequests(state).some(
    item => 'callName' in item && item.callName === 'endDuty' && item.args.driverId === getId(state),
  )

/** The app was ended while it was sending, or while the driver answered what is asked at the end of duty. */
function* goOnSending() {
  if (yield* read(isDutyEnding)) return yield* sendAndLogOut()
  if (yield* read(isSending)) yield* sendWaitingRequests()
  return []
}

const readPosition = ({ payload: { args } }: HosEvent) => {
  const { hosType: eventType, eventTime, driverId } = args
  return requestPluginCall(
    GPS,
    GPS_GET_ACCURATE_POSITION_FUNCTION,
    { eventType, eventTime, driverId },
    READ_CURRENT_LOCATION_TO_HOS,
  )
}

function sendPosition({ payload: { args, data } }: ActionOf<typeof READ_CURRENT_LOCATION_TO_HOS.SUCCEEDED>) {
  const { eventTime, driverId } = args
  const eventType = args.eventType as HosEventType
  const { latitude, longitude, accuracy: accuracyMeters = 0 } = data
  // Phones without a position say that they are at 0°.
  if (!latitude || !longitude) return
  const provider =
    AVAILABLE_GPS_PROVIDERS_ON_SERVER.find(known => known === data.provider?.toUpperCase()) ?? 'NETWORK'
  return pushItem(
    'sendGeolocation',
    { eventType, eventTime, driverId, latitude, longitude, accuracyMeters, provider },
    SEND_GEOLOCATION,
  )
}

export const hosRoutine = [
  latest(
    [FETCH_DRIVER_STATUS.SUCCEEDED, LOGIN_OFFLINE, hosTypesSelectionActions.FINISH_ITEM_SELECTING],
    () => offerStartOfDuty,
  ),
  latest(FETCH_DRIVER_STATUS.SUCCEEDED, () => fetchDutyStart),
  // After a login they come in any order.
  together(
    [
      FETCH_DRIVER_STATUS.SUCCEEDED,
      FETCH_HOS_SERVICE_TYPE_LIST.SUCCEEDED,
      FETCH_USER_CONFIGURATION.SUCCEEDED,
    ],
    () => offerStartOfDuty,
    { restart: [LOGIN.SUCCEEDED] },
  ),
  latest(SUBMIT_HOS_COUNTDOWN_EVENT, () => recordAnnouncedEvent),
  every(HOS_EVENTS, event => untilLogout(sendHosEvent(event))),
  every(HOS_EVENTS, readPosition),
  every(READ_CURRENT_LOCATION_TO_HOS.SUCCEEDED, sendPosition),
  latest(LOAD, () => untilLogout(goOnSending())),
] satisfies Routine
