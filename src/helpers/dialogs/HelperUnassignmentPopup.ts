import { createTextDialog } from '../../frame/TextDialog'
import { helperUnassignmentPopupActions } from '../../ui/actions'
import { sendHelperHome } from '../assignment'

const close = helperUnassignmentPopupActions.closePopUp()

export const HelperUnassignmentPopup = createTextDialog({
  text: 'ask.finish.hos.helper',
  positive: { label: 'general.yes', send: sendHelperHome },
  negative: { label: 'general.no', send: close },
  cancel: close,
})
