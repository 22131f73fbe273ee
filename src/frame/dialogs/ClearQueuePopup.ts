import { DATABASE_CLEAN_COORDINATES, requestPluginCall } from '../../calls/phone/actions'
import { resetQueueReducerState } from '../../calls/queue/actions'
import type { TextKey } from '../../i18n/messages'
import { DATABASE, DATABASE_CLEAN_COORDINATES_FUNCTION } from '../../platform/phone/calls'
import { clearQueuePopupActions } from '../../ui/actions'
import { clearQueuePopupSelectors } from '../../ui/selectors'
import { createTextDialog } from '../TextDialog'

/** Gives up all that waits to be sent, also the positions that the phone itself has collected. */
export const ClearQueuePopup = createTextDialog({
  text: state => (clearQueuePopupSelectors.getData(state).title ?? 'driver.clear.queue.alert') as TextKey,
  positive: {
    label: 'general.yes',
    send: [
      resetQueueReducerState(),
      clearQueuePopupActions.resetReducerState(),
      requestPluginCall(DATABASE, DATABASE_CLEAN_COORDINATES_FUNCTION, {}, DATABASE_CLEAN_COORDINATES),
    ],
  },
  negative: { label: 'general.no', send: clearQueuePopupActions.resetReducerState() },
})
