import { createTextDialog } from '../../frame/TextDialog'
import { cloneStopPopupActions } from '../../ui/actions'
import { clone } from '../pages/arriveAndLeave'

const close = cloneStopPopupActions.closePopUp()

/** Before a finished delivery gives way to a second visit. */
export const CloneStopPopup = createTextDialog({
  title: 'stop.clone',
  text: 'stop.clone.warning',
  positive: { label: 'stop.clone', send: [close, clone] },
  negative: { label: 'general.button.cancel', send: close },
  cancel: close,
})
