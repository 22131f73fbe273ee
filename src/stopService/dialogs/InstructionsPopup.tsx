import { useIntl } from 'react-intl'
import { Dialog } from '../../kit/Dialog'
import { getSelectedStop } from '../../route/selectors'
import { bind } from '../../store/bind'
import { instructionsPopupActions } from '../../ui/actions'

/** What the office says about the visit, then what always holds for the customer. */
export const InstructionsPopup = bind(
  { selectedStop: getSelectedStop },
  { close: instructionsPopupActions.closePopUp },
)(({ selectedStop, close }) => {
  const { formatMessage } = useIntl()
  return (
    <Dialog
      title={formatMessage({ id: 'stop.deliveryInstructions' })}
      text={selectedStop.instructions}
      positive={{ label: formatMessage({ id: 'general.button.close' }), onTap: close }}
      onCancel={close}
    >
      {selectedStop.location?.deliveryInstructions && <p>{selectedStop.location.deliveryInstructions}</p>}
    </Dialog>
  )
})
