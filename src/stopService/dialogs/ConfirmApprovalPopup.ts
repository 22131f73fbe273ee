import { createTextDialog } from '../../frame/TextDialog'
import { confirmApprovalPopupActions } from '../../ui/actions'
import { proceed, withdraw } from '../endings/approval'

/** No manager has answered in time: the driver decides. */
export const ConfirmApprovalPopup = createTextDialog({
  text: 'requestApproval.confirm',
  positive: { label: 'general.yes', send: proceed },
  negative: { label: 'general.no', send: withdraw },
  cancel: confirmApprovalPopupActions.closePopUp(),
})
