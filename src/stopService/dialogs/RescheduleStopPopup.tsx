import { useIntl } from 'react-intl'
import { Dialog } from '../../kit/Dialog'
import { TextField } from '../../kit/TextField'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import { rescheduleStopPopupActions } from '../../ui/actions'
import { rescheduleStopPopupSelectors } from '../../ui/selectors'

const { savePopUpData, closePopUp, resetReducerState } = rescheduleStopPopupActions

/** A time field gives hours and minutes; the server wants seconds too. */
const setTime = (time: string) => savePopUpData({ rescheduleTimestamp: time && `${time}:00` })

const confirm: Sendable = ({ state }) =>
  rescheduleStopPopupSelectors.getData(state).rescheduleTimestamp
    ? [savePopUpData({ error: false }), closePopUp()]
    : savePopUpData({ error: true })

/** From when on the customer wants the visit that is still to come. */
export const RescheduleStopPopup = bind(
  { popup: rescheduleStopPopupSelectors.getData },
  {
    setTime,
    confirm: () => confirm,
    goOnWithout: () => [savePopUpData({ rescheduleTimestamp: '', error: false }), closePopUp()],
    cancel: resetReducerState,
  },
)(({ popup: { rescheduleTimestamp = '', error }, setTime, confirm, goOnWithout, cancel }) => {
  const { formatMessage } = useIntl()
  return (
    <Dialog
      title={formatMessage({ id: 'driver.integration.action.redelivery.stop' })}
      positive={{ label: formatMessage({ id: 'general.button.confirm' }), onTap: confirm }}
      negative={{
        label: formatMessage({ id: 'driver.cancel.suggestedTimeWindowOpen' }),
        onTap: goOnWithout,
      }}
      onCancel={cancel}
      ignoresBackButton
    >
      <TextField
        type="time"
        label={formatMessage({ id: 'driver.reschedule.popup.content' })}
        value={rescheduleTimestamp.slice(0, 5)}
        error={error}
        onChange={setTime}
      />
    </Dialog>
  )
})
