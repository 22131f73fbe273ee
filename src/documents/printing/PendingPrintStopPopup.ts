import { createTextDialog } from '../../frame/TextDialog'
import { pendingPrintStopPopupActions, pushNavigation } from '../../ui/actions'

const close = pendingPrintStopPopupActions.closePopUp()

/** The customer hasn't got all the paper that they should have. */
export const PendingPrintStopPopup = createTextDialog({
  title: 'driver.printer.viewDocuments',
  text: 'driver.error.printer.hasDocumentsNotPrintedInStop',
  positive: { label: 'driver.printer.viewDocuments', send: [close, pushNavigation('PrintPreviewPage')] },
  negative: { label: 'general.button.cancel', send: close },
  cancel: close,
})
