import { createTextDialog } from '../../../app/frame/TextDialog'
import { clearQueuePopupActions } from '../../../app/ui/actions'
import { clearQueuePopupSelectors } from '../../../app/ui/selectors'
import type { TextKey } from '../../../i18n/messages'
import { DATABASE, DATABASE_CLEAN_COORDINATES_FUNCTION } from '../../../platform/phone/calls'
import { DATABASE_CLEAN_COORDINATES, requestPluginCall } from '../../../plugins/phone/actions'
import { resetQueueReducerState } from '../actions'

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
