import { createTextDialog } from '../../../app/frame/TextDialog'
import { requestLoadingErrorPopupActions } from '../../../app/ui/actions'

const close = requestLoadingErrorPopupActions.closePopUp()

export const RequestLoadingErrorPopup = createTextDialog({
  text: 'hos.errorAtSentQueue',
  positive: { label: 'general.button.ok', send: close },
  cancel: close,
})
