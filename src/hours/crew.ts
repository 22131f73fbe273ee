import { DRIVING_END, DRIVING_START, OFF_DUTY, ON_DUTY } from '../driver/constants'
import { getDutyStartTime, getHelpers, getMakeHosForDriverAndHelpers } from '../driver/selectors'
import type { Driver } from '../route/records'
import { getActiveRouteId, getAllHelpers, getHelpersToStartDuty } from '../route/selectors'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, Time } from '../server/records'
import { type AnnouncedHelper, announceMultipleHelperLogin } from '../session/security/actions'
import type { RootState } from '../store/state'

type Helpers = readonly Driver[]
const NOBODY: Helpers = []

/** Helpers don't drive. */
const OF_DRIVER_ALONE: readonly HosEventType[] = [DRIVING_START, DRIVING_END]

/**
 * Of some the phone doesn't know whether their duty has begun or ended: it may have been on another phone. So nothing
 * counts that was recorded before the day on which the driver's duty began.
 */
function getStatusToday(state: RootState, helperId: Id) {
  const { status, lastStatusTime = '' } = getHelpers(state)[helperId] ?? {}
  const morning = new Date(getDutyStartTime(state) ?? 0).setHours(0, 0, 0, 0)
  return Date.parse(lastStatusTime) >= morning ? status : undefined
}
export const hasGoneHome = (state: RootState, helperId: Id): boolean =>
  getStatusToday(state, helperId) === OFF_DUTY

/** The hours of those who rode along go on when the route is gone. */
const getCrew = (state: RootState): Helpers =>
  getActiveRouteId(state) === undefined
    ? Object.values(getHelpers(state)).flatMap(({ id, login }) =>
        getStatusToday(state, id) === undefined ? [] : { id, login },
      )
    : getAllHelpers(state)

/** The helpers who take part in the driver's event. Who has gone home has no lunch, and isn't sent home again. */
export function getHelpersFor(state: RootState, hosType: HosEventType): Helpers {
  if (!getMakeHosForDriverAndHelpers(state) || OF_DRIVER_ALONE.includes(hosType)) return NOBODY
  if (hosType === ON_DUTY) return getHelpersToStartDuty(state)
  return getCrew(state).filter(({ id }) => !hasGoneHome(state, id))
}
export const isForHelpers = (state: RootState, hosType: HosEventType): boolean =>
  getHelpersFor(state, hosType).length > 0

/** A helper's duty begins and ends with the helper's own password: they give them one after the other. */
export const changeDutyOf = (helpers: Helpers, hosType: HosEventType, eventTime: Time) =>
  announceMultipleHelperLogin(
    Object.fromEntries(
      helpers.map(({ id, login = '' }): [Id, AnnouncedHelper] => [
        id,
        { helperId: id, helperUsername: login, args: { hosType, eventTime } },
      ]),
    ),
  )
