import { DRIVING_END, DRIVING_START, OFF_DUTY, ON_DUTY } from '../driver/constants'
import { getHelpers, getMakeHosForDriverAndHelpers } from '../driver/selectors'
import { getAllHelpers, getHelpersToStartDuty, hasHelpers } from '../route/selectors'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, Time } from '../server/records'
import { type AnnouncedHelper, announceMultipleHelperLogin } from '../session/security/actions'
import type { RootState } from '../store/state'

/** Helpers don't drive. */
const OF_DRIVER_ALONE: readonly HosEventType[] = [DRIVING_START, DRIVING_END]

/** Whether the helpers take part in an event. */
export const isForHelpers = (state: RootState, hosType: HosEventType): boolean =>
  !OF_DRIVER_ALONE.includes(hosType) && Boolean(getMakeHosForDriverAndHelpers(state)) && hasHelpers(state)

export const isOfDuty = (hosType: HosEventType): boolean => hosType === ON_DUTY || hosType === OFF_DUTY

/** Who isn't on duty yet, or may still be: nobody's working day begins or ends twice. */
export const getHelpersToAsk = (state: RootState, hosType: HosEventType) =>
  hosType === ON_DUTY
    ? getHelpersToStartDuty(state)
    : getAllHelpers(state).filter(({ id }) => getHelpers(state)[id]?.status !== OFF_DUTY)

/** A helper's duty begins and ends with the helper's own password: they give them one after the other. */
export const askHelpers = (state: RootState, hosType: HosEventType, eventTime: Time) =>
  announceMultipleHelperLogin(
    Object.fromEntries(
      getHelpersToAsk(state, hosType).map(({ id, login = '' }): [Id, AnnouncedHelper] => [
        id,
        { helperId: id, helperUsername: login, args: { hosType, eventTime } },
      ]),
    ),
  )
