import { createTextDialog } from '../../frame/TextDialog'
import { finishOnBoardPage, onBoardPopupActions } from '../../ui/actions'

const goOn = onBoardPopupActions.closePopUp()

export const OnBoardPopup = createTextDialog({
  title: 'onboard.popup.title',
  text: 'onboard.popup.content',
  positive: { label: 'onboard.popup.positive.button', send: goOn },
  negative: { label: 'onboard.popup.negative.button', send: [goOn, finishOnBoardPage()] },
  cancel: goOn,
})
