import { createTextDialog } from '../../frame/TextDialog'
import { finishHosPopupActions } from '../../ui/actions'
import { confirmEndOfDuty } from '../hosEvents'

/** At the end of the route. */
export const FinishHosPopup = createTextDialog({
  text: 'hos.sureEndWorkTime',
  positive: { label: 'general.button.confirm', send: confirmEndOfDuty },
  negative: { label: 'general.button.cancel', send: finishHosPopupActions.closePopUp() },
})
