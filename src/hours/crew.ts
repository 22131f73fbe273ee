import { getStartHosOnStartRoute } from '../configuration/selectors'
import { DRIVING_START, OFF_DUTY, ON_DUTY } from '../driver/constants'
import { getHelpers, getMakeHosForDriverAndHelpers } from '../driver/selectors'
import { getAllHelpers, getHelpersToStartDuty } from '../route/selectors'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, Time } from '../server/records'
import { type AnnouncedHelper, announceMultipleHelperLogin } from '../session/security/actions'
import type { RootState } from '../store/state'

export type Helpers = readonly { readonly id: Id; readonly login?: string }[]
const NOBODY: Helpers = []

/**
 * Of some the phone doesn't know whether their duty has begun or ended: it may have been on another phone. Where it begins
 * with the route, who rides along is at work.
 */
export const hasGoneHome = (state: RootState, helperId: Id): boolean =>
  !getStartHosOnStartRoute(state) && getHelpers(state)[helperId]?.status === OFF_DUTY

/** Who rides along, or did on a route before: the hours of those whose duty has begun here go on. */
function getCrew(state: RootState): Helpers {
  const onRoute = getAllHelpers(state)
  const others = Object.values(getHelpers(state)).filter(
    ({ id, login, status = OFF_DUTY }) =>
      login && status !== OFF_DUTY && !onRoute.some(helper => helper.id === id),
  )
  return [...onRoute, ...others]
}

const getHelpersAtWork = (state: RootState): Helpers =>
  getCrew(state).filter(({ id }) => !hasGoneHome(state, id))
export const hasHelpersAtWork = (state: RootState): boolean => getHelpersAtWork(state).length > 0

/** The helpers who take part in the driver's event. Who has gone home has no lunch, and isn't sent home again. */
export function getHelpersFor(state: RootState, hosType: HosEventType): Helpers {
  // Helpers don't drive.
  if (!getMakeHosForDriverAndHelpers(state) || hosType === DRIVING_START) return NOBODY
  if (hosType === ON_DUTY) return getHelpersToStartDuty(state)
  return getHelpersAtWork(state)
}
/** Whose lunch, break or wait goes on since it began with the driver's, perhaps on another phone. */
export const getHelpersAt = (state: RootState, running: HosEventType): Helpers =>
  getCrew(state).filter(({ id }) => getHelpers(state)[id]?.status === running)

export const isForHelpers = (state: RootState, hosType: HosEventType): boolean =>
  getHelpersFor(state, hosType).length > 0

/** A helper's duty begins and ends with the helper's own password: they give them one after the other. */
export const changeDutyOf = (helpers: Helpers, hosType: HosEventType, getTime: (helperId: Id) => Time) =>
  announceMultipleHelperLogin(
    Object.fromEntries(
      helpers.map(({ id, login = '' }): [Id, AnnouncedHelper] => [
        id,
        { helperId: id, helperUsername: login, args: { hosType, eventTime: getTime(id) } },
      ]),
    ),
  )
