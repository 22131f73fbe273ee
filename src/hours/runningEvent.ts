import { RESUME_APP } from '../calls/phone/actions'
import { FETCH_DRIVER_STATUS } from '../driver/actions'
import { BREAK_START, DRIVING_START, LUNCH_START, WAIT_START } from '../driver/constants'
import { getLastStatusTime, getStatus } from '../driver/selectors'
import { LOAD } from '../persistence/actions'
import { LOGIN_OFFLINE } from '../session/security/actions'
import { wait } from '../store/effects'
import type { Now } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { startHOSPopupActions, UPDATE_HOS_TIMER, updateHosTimer } from '../ui/actions'
import { startHOSPopUpSelectors } from '../ui/selectors'

const refreshMinutes = ({ state }: Now) =>
  startHOSPopUpSelectors.isVisible(state) ? updateHosTimer() : undefined

const RUNNING_EVENTS: readonly string[] = [DRIVING_START, WAIT_START, LUNCH_START, BREAK_START]

/**
 * The server, or the phone where it can't be asked, knows of an event that the driver hasn't ended; or of none, where
 * it was refused or ended elsewhere.
 */
const followStatus = ({ state }: Now) => {
  const status = getStatus(state)
  if (!RUNNING_EVENTS.includes(status)) {
    return startHOSPopUpSelectors.isVisible(state) ? startHOSPopupActions.closePopUp() : undefined
  }
  return [
    startHOSPopupActions.savePopUpData({ isVisible: true, status }),
    updateHosTimer(getLastStatusTime(state)),
  ]
}

/** The dialog of a drive, a wait or a pause that goes on, and its minutes. */
export const runningEventRoutine = [
  // Asleep, the phone counts no minutes.
  latest([LOAD, RESUME_APP], () => refreshMinutes),
  latest([FETCH_DRIVER_STATUS.SUCCEEDED, LOGIN_OFFLINE], () => followStatus),
  latest([startHOSPopupActions.SAVE_POPUP_DATA, UPDATE_HOS_TIMER], function* () {
    yield* wait(60_000)
    return refreshMinutes
  }),
] satisfies Routine
