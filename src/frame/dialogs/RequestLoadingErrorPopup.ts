import { requestLoadingErrorPopupActions } from '../../ui/actions'
import { createTextDialog } from '../TextDialog'

const close = requestLoadingErrorPopupActions.closePopUp()

export const RequestLoadingErrorPopup = createTextDialog({
  text: 'hos.errorAtSentQueue',
  positive: { label: 'general.button.ok', send: close },
  cancel: close,
})
