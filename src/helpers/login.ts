import { requestApiCall } from '../calls/connectivity/actions'
import { getActiveHosTypeId } from '../configuration/selectors'
import { START_DUTY, UNASSIGN_HELPER } from '../driver/actions'
import { OFF_DUTY, ON_DUTY } from '../driver/constants'
import { getHelpers, getId, isOnDuty } from '../driver/selectors'
import { recordHosEvent, recordHosEvents } from '../hours/hosEvents'
import { isUndecided } from '../server/apiError'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, Time } from '../server/records'
import {
  ANNOUNCE_HELPER_LOGIN,
  ANNOUNCE_MULTIPLE_HELPER_LOGIN,
  type AnnouncedHelper,
  announceMultipleHelperLogin,
  HELPER_LOGIN,
} from '../session/security/actions'
import { getHelpersLoginBeingAnnounced, isMultipleHelperLogin } from '../session/security/selectors'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { every, latest, type Routine } from '../store/watch'
import { helperLoginPopupActions } from '../ui/actions'
import { helperLoginPopUpSelectors } from '../ui/selectors'
import { endDutyOfUnassigned, requestAssignment } from './assignment'

/** A helper's duty begins and ends with the helper's own password, typed on the driver's phone. */
const askForPassword = ({ helperId, helperUsername, args }: AnnouncedHelper): Sendable =>
  helperLoginPopupActions.savePopUpData({
    helperId,
    helperUsername,
    args,
    loginError: false,
    password: '',
    isVisible: true,
  })

/** Who has given the password isn't asked again. Once all have, everybody's event is recorded, the driver's first. */
function askNextHelper({ state }: Now): Sendable {
  const group = Object.values(getHelpersLoginBeingAnnounced(state)).sort((a, b) => a.helperId - b.helperId)
  const next = group.find(({ hasAuthenticationSucceeded }) => !hasAuthenticationSucceeded)
  if (next) return askForPassword(next)
  const [first] = group
  if (!first) return []
  const { hosType = OFF_DUTY, eventTime } = first.args
  return [
    recordHosEvents([
      ...getDriverToo(state, hosType).map(driverId => ({ driverId, hosType, eventTime })),
      ...group.map(({ helperId, args }) => ({ driverId: helperId, hosType, eventTime: args.eventTime })),
    ]),
    helperLoginPopupActions.resetReducerState(),
  ]
}

/** Of several whose duty begins, one who isn't there is left out: the others are asked all the same. */
export const cancelHelperLogin: Sendable = ({ state }) => {
  const { helperId = 0, args } = helperLoginPopUpSelectors.getData(state)
  const { [helperId]: _, ...others } = getHelpersLoginBeingAnnounced(state)
  return isMultipleHelperLogin(state) && args?.hosType === ON_DUTY && Object.keys(others).length > 0
    ? announceMultipleHelperLogin(others)
    : helperLoginPopupActions.resetReducerState()
}

/** The driver may have begun or ended the working day alone already. */
function getDriverToo(state: RootState, hosType: HosEventType): readonly Id[] {
  const driverId = getId(state)
  return driverId === undefined || isOnDuty(state) === (hosType === ON_DUTY) ? [] : [driverId]
}

/** At once, because the helper joins the route only once the server knows that the duty has begun. */
const startDutyToJoin =
  (driverId: Id, eventTime: Time | undefined) =>
  ({ state, now }: Now): Sendable =>
    requestApiCall(
      'startDuty',
      {
        driverId,
        hosType: ON_DUTY,
        eventTime: eventTime ?? now,
        hoursOfServiceTypeId: getActiveHosTypeId(state),
        startDutySync: true,
        isHelper: true,
        ignoreLoadingFeedback: true,
      },
      START_DUTY,
    )

function changeDuty({ helperId, args }: AnnouncedHelper): Sendable {
  const { hosType, eventTime, isAssigningHelper } = args
  if (isAssigningHelper) return startDutyToJoin(helperId, eventTime)
  return hosType ? recordHosEvent(hosType, [helperId], eventTime) : []
}

/** The one whom the dialog asks. It may have been closed, or have gone on, before the server answered. */
function getAskedHelper(state: RootState, id: Id): AnnouncedHelper | undefined {
  const { isVisible, helperId, helperUsername = '', args = {} } = helperLoginPopUpSelectors.getData(state)
  return isVisible && helperId === id ? { helperId, helperUsername, args } : undefined
}

export const helperLoginRoutine = [
  latest(ANNOUNCE_HELPER_LOGIN, ({ payload }) => askForPassword(payload)),
  latest(ANNOUNCE_MULTIPLE_HELPER_LOGIN, () => askNextHelper),
  every(HELPER_LOGIN.SUCCEEDED, ({ payload: { args } }) => ({ state }: Now): Sendable => {
    const helper = getAskedHelper(state, args.helperId)
    if (!helper) return []
    if (isMultipleHelperLogin(state)) return askNextHelper
    return [helperLoginPopupActions.resetReducerState(), changeDuty(helper)]
  }),
  every(
    HELPER_LOGIN.FAILED,
    ({ payload: { args, error } }) =>
      ({ state }: Now): Sendable =>
        getAskedHelper(state, args.helperId)
          ? helperLoginPopupActions.savePopUpData({ loginError: true, isUnreachable: isUndecided(error) })
          : [],
  ),
  every(START_DUTY.SUCCEEDED, ({ payload: { args } }) => ({ state }: Now): Sendable => {
    const id = args.driverId
    return args.startDutySync ? requestAssignment({ id, login: getHelpers(state)[id]?.login }) : []
  }),
  every(UNASSIGN_HELPER.SUCCEEDED, ({ payload: { args } }) => endDutyOfUnassigned(args.helperId)),
] satisfies Routine
