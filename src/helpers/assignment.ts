import { requestApiCall } from '../calls/connectivity/actions'
import { getStartHosOnStartRoute } from '../configuration/selectors'
import {
  ASSIGN_HELPER,
  announceAssignHelper,
  announceUnassignHelper,
  UNASSIGN_HELPER,
} from '../driver/actions'
import { OFF_DUTY, ON_DUTY } from '../driver/constants'
import {
  getDutyStartTime,
  getHelperBeingAssigned,
  getHelperBeingUnassigned,
  getHelpers,
  isOnDuty,
} from '../driver/selectors'
import { changeDutyOf, hasGoneHome } from '../hours/crew'
import { timeText } from '../platform/clock'
import { getActiveRouteId, getHelpersToStartDuty, getRawHelperAssignments } from '../route/selectors'
import type { Id, Time } from '../server/records'
import { announceHelperLogin } from '../session/security/actions'
import type { Sendable } from '../store/sendable'
import type { Now } from '../store/state'
import { helperAssignmentPopupActions, helperUnassignmentPopupActions } from '../ui/actions'

export interface Person {
  readonly id: Id
  readonly login?: string
}

/** Only a driver on duty changes the crew. */
const onDuty =
  (step: Sendable): Sendable =>
  ({ state }) =>
    isOnDuty(state) ? step : []

/** The login goes along: by then the helper may be no longer among those found. */
export const requestAssignment =
  ({ id: helperId, login }: Person): Sendable =>
  ({ state }) => {
    const routeId = getActiveRouteId(state)
    return routeId === undefined
      ? []
      : requestApiCall('assignHelper', { routeId, helperId, login }, ASSIGN_HELPER)
  }

const requestUnassignment =
  (helperId: Id): Sendable =>
  ({ state }) => {
    const assignment = Object.values(getRawHelperAssignments(state)).find(({ helper }) => helper === helperId)
    return assignment
      ? requestApiCall('unassignHelper', { helperId, helperAssignmentId: assignment.id }, UNASSIGN_HELPER)
      : []
  }

/** Where duty begins with the route, helpers have no duty of their own. */
export const addHelper = ({ id, login = '' }: Person): Sendable =>
  onDuty(({ state }) =>
    getStartHosOnStartRoute(state)
      ? requestAssignment({ id, login })
      : [announceAssignHelper(id, login), helperAssignmentPopupActions.showPopUp()],
  )

/** Who has hours that may still run is asked for the end of them. */
export const removeHelper = ({ id, login = '' }: Person): Sendable =>
  onDuty(({ state }) =>
    getStartHosOnStartRoute(state) || hasGoneHome(state, id)
      ? requestUnassignment(id)
      : [announceUnassignHelper(id, login), helperUnassignmentPopupActions.showPopUp()],
  )

/** What a tap does for a helper: who is on a break is on duty. */
export const getNextDuty = ({ hosStatus }: { readonly hosStatus: string }) =>
  hosStatus === OFF_DUTY ? ON_DUTY : OFF_DUTY

export const changeDuty =
  ({ id, login = '', hosStatus }: Person & { readonly hosStatus: string }): Sendable =>
  ({ now: eventTime }) =>
    announceHelperLogin(id, login, { hosType: getNextDuty({ hosStatus }), eventTime })

const SECOND_MS = 1000
/** Helpers who came with the driver are on duty since then, but for those who have been home meanwhile. */
export const getDriversDutyTime = ({ state, now }: Now, helperId: Id): Time => {
  const start = getDutyStartTime(state) ?? now
  const { lastStatusTime = start } = getHelpers(state)[helperId] ?? {}
  // One duty after the other: at the same moment nobody could tell which event is the last.
  return Date.parse(lastStatusTime) > Date.parse(start)
    ? timeText(Date.parse(lastStatusTime) + SECOND_MS)
    : start
}

/** For the helper who joins the crew, or for all whose duty is to begin with the route. */
export const startHelpersDuty =
  (getTime: (moment: Now, helperId: Id) => Time): Sendable =>
  moment => {
    const { state } = moment
    const { id, login = '' } = getHelperBeingAssigned(state)
    return [
      id === undefined
        ? changeDutyOf(getHelpersToStartDuty(state), ON_DUTY, helperId => getTime(moment, helperId))
        : announceHelperLogin(id, login, {
            hosType: ON_DUTY,
            isAssigningHelper: true,
            eventTime: getTime(moment, id),
          }),
      helperAssignmentPopupActions.closePopUp(),
    ]
  }

/** The helper leaves the route first: without a network nobody is off duty and still on it. */
export const sendHelperHome: Sendable = ({ state }) => {
  const { id } = getHelperBeingUnassigned(state)
  return [id === undefined ? [] : requestUnassignment(id), helperUnassignmentPopupActions.closePopUp()]
}

/** Who has left the route is off duty once the password was given. */
export const endDutyOfUnassigned =
  (helperId: Id): Sendable =>
  ({ state, now: eventTime }) => {
    const { id, login = '' } = getHelperBeingUnassigned(state)
    return id === helperId && !hasGoneHome(state, id)
      ? announceHelperLogin(id, login, { hosType: OFF_DUTY, eventTime })
      : []
  }
