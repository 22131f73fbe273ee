import { requestApiCall } from '../../calls/connectivity/actions'
import { isConnected } from '../../calls/connectivity/selectors'
import { now } from '../../calls/services'
import { getId } from '../../driver/selectors'
import {
  APPROVAL_ITS_OVER,
  APPROVE_REQUEST_APPROVAL,
  approvalItsOver,
  CANCEL_REQUEST_APPROVAL,
  checkApproval,
  confirmOfflineApproval,
  confirmValidToken,
  REQUEST_APPROVAL,
  removeEndings,
  syncRoute,
  TOKEN_SUBMITTED,
  updateTokenValidation,
} from '../../route/actions'
import type { Ending } from '../../route/endings'
import {
  getAllStops,
  getEndings,
  getEndingsToApprove,
  getRequestApprovalIds,
  getTokenInputValue,
  isApprovalRequestPaused,
} from '../../route/selectors'
import { isConflictError } from '../../server/apiError'
import { isLoggedIn } from '../../session/security/selectors'
import { ask, call, read, send, until, wait, workOff } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, leading, type Routine } from '../../store/watch'
import { confirmApprovalPopupActions } from '../../ui/actions'
import {
  hint,
  NOTIFICATION_CONDITION_DURATION_LONG,
  NOTIFICATION_TYPE_WARNING,
  notice,
} from '../../ui/notification/actions'
import { unlessTest } from '../../util/timings'
import { describeRequest } from './request'

/** How often the driver's phone asks whether a manager has answered: a push may get lost. */
const CHECK_INTERVAL_MS = unlessTest(15_000, 100)

/** Then the driver goes on as without a network. */
const LONGEST_WAIT_TO_PROCEED_MS = 10_000

const canAsk = (state: RootState) => isLoggedIn(state) && isConnected(state)

const getEndingToAsk = (state: RootState) =>
  canAsk(state) ? getEndingsToApprove(state).find(({ requestId }) => requestId === undefined) : undefined

/** Nothing as long as the server doesn't know which stop is meant. */
function getRequest(state: RootState, ending: Ending) {
  const request = describeRequest(state, ending)
  return request && (request.stop || request.action === 'CANCEL_ALL_STOPS') ? request : undefined
}

function* requestManagerApproval() {
  const ending = yield* read(getEndingToAsk)
  if (!ending) return
  if (!(yield* read(getRequest, ending))) {
    yield* send(syncRoute(true))
    yield* until((state: RootState) => getRequest(state, ending) !== undefined)
  }
  const request = yield* read(getRequest, ending)
  if (!request) return
  yield* ask(
    requestApiCall(
      'requestForApproval',
      { payload: { ...request, status: 'PENDING' }, endingId: ending.id, ignoreLoadingFeedback: true },
      REQUEST_APPROVAL,
    ),
    REQUEST_APPROVAL.SUCCEEDED,
    REQUEST_APPROVAL.FAILED,
  )
  // Still here: the server couldn't be reached.
  yield* wait(CHECK_INTERVAL_MS)
}

/** As soon as there is a network. What was never answered is asked again, also after a restart. */
const askManagers = () => workOff((state: RootState) => getEndingToAsk(state)?.id, requestManagerApproval)

function* checkApprovals() {
  while (true) {
    yield* until((state: RootState) => canAsk(state) && getRequestApprovalIds(state).length > 0)
    yield* send(({ state }: Now) => getRequestApprovalIds(state).map(checkApproval))
    yield* wait(CHECK_INTERVAL_MS)
  }
}

/** Once each time that a manager begins to look into it. */
function* tellOfReview() {
  while (true) {
    yield* until(isApprovalRequestPaused)
    yield* send(
      notice(
        'requestApproval.notificationAttended',
        NOTIFICATION_TYPE_WARNING,
        {},
        NOTIFICATION_CONDITION_DURATION_LONG,
      ),
    )
    yield* until((state: RootState) => !isApprovalRequestPaused(state))
  }
}

export const cancelRequest = (requestId: number) =>
  requestApiCall('cancelRequest', { requestId, ignoreLoadingFeedback: true }, CANCEL_REQUEST_APPROVAL)

/** The supervisor's side makes codes for a driver, or for a driver at one customer's. */
function getSecrets(state: RootState): readonly string[] {
  const driverId = getId(state)
  const keys = getEndingsToApprove(state).flatMap(({ stopKeys }) => stopKeys)
  const stops = getAllStops(state).filter(({ key }) => keys.includes(key))
  const locations = new Set(stops.map(({ location }) => location?.id))
  return driverId === undefined
    ? []
    : [`${driverId}`, ...(locations.size === 1 ? [...locations].map(id => `${driverId}${id}`) : [])]
}

/** Half an hour earlier or later the code still holds. */
const CODE_WINDOW = 1

/** What computes codes comes with the first one: on most days there's none. */
function* checkCode() {
  const { createApprovalCodeGenerator } = yield* call(() => import('../../util/approvalCode'))
  const time = Date.parse(yield* now())
  const code = yield* read(getTokenInputValue)
  const secrets = yield* read(getSecrets)
  const isValid = secrets.some(
    secret => createApprovalCodeGenerator(secret).validate(code, CODE_WINDOW, time) !== undefined,
  )
  return isValid
    ? [confirmApprovalPopupActions.closePopUp(), confirmValidToken(code)]
    : hint('requestApproval.invalidToken')
}

/** The server knows whether a manager has said no meanwhile. */
const askToProceed = ({ state }: Now) =>
  getRequestApprovalIds(state).map(requestId =>
    requestApiCall(
      'approveTimeoutRequest',
      { driverId: getId(state), requestId, ignoreLoadingFeedback: true },
      APPROVE_REQUEST_APPROVAL,
      LONGEST_WAIT_TO_PROCEED_MS,
    ),
  )

export const approvalRoutine = [
  askManagers,
  checkApprovals,
  tellOfReview,
  leading(TOKEN_SUBMITTED, checkCode),
  every(APPROVAL_ITS_OVER, () => askToProceed),
  every(APPROVE_REQUEST_APPROVAL.FAILED, ({ payload: { args, error } }) =>
    isConflictError(error) ? checkApproval(args.requestId) : undefined,
  ),
  // The driver has thought better of it before the server had answered.
  every(REQUEST_APPROVAL.SUCCEEDED, ({ payload: { args, data } }) => ({ state }: Now) => {
    const isWanted = getEndings(state).some(({ id }) => id === args.endingId)
    return isWanted || data?.id === undefined ? undefined : cancelRequest(data.id)
  }),
] satisfies Routine

// What the driver does while a manager hasn't answered.

/** The stops stay as they are. */
export const withdraw: Sendable = ({ state }) => [
  isConnected(state) ? getRequestApprovalIds(state).map(cancelRequest) : [],
  removeEndings(getEndingsToApprove(state)),
  confirmApprovalPopupActions.closePopUp(),
  updateTokenValidation(''),
]

/** The time for an answer is over. */
export const proceed: Sendable = ({ state }) => [
  confirmApprovalPopupActions.closePopUp(),
  isConnected(state) ? approvalItsOver() : confirmOfflineApproval(),
]
