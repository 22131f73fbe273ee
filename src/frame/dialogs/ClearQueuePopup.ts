import { DATABASE_CLEAN_COORDINATES, requestPluginCall } from '../../calls/phone/actions'
import { resetQueueReducerState } from '../../calls/queue/actions'
import type { TextKey } from '../../i18n/messages'
import { DATABASE, DATABASE_CLEAN_COORDINATES_FUNCTION } from '../../platform/phone/calls'
import type { RootState } from '../../store/state'
import { clearQueuePopupActions } from '../../ui/actions'
import { clearQueuePopupSelectors } from '../../ui/selectors'
import { createTextDialog } from '../TextDialog'

const getTitle = (state: RootState) => clearQueuePopupSelectors.getData(state).title

/**
 * Gives up all that waits to be sent, also the positions that the phone itself has collected. Working hours only where
 * the question names them: the usual one asks about older routes.
 */
export const ClearQueuePopup = createTextDialog({
  text: state => (getTitle(state) ?? 'driver.clear.queue.alert') as TextKey,
  positive: {
    label: 'general.yes',
    send: ({ state }) => [
      resetQueueReducerState({ keepsHours: getTitle(state) === undefined }),
      clearQueuePopupActions.resetReducerState(),
      requestPluginCall(DATABASE, DATABASE_CLEAN_COORDINATES_FUNCTION, {}, DATABASE_CLEAN_COORDINATES),
    ],
  },
  negative: { label: 'general.no', send: clearQueuePopupActions.resetReducerState() },
})
