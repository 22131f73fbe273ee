import { useIntl } from 'react-intl'
import { CountdownDialog } from '../../kit/CountdownDialog'
import { bind } from '../../store/bind'
import { hosCountdownPopupActions } from '../../ui/actions'
import { getCountdownTime } from '../../ui/selectors'
import { submitHosCountdownEvent } from '../actions'
import { getHosEvent, getHosSummaryResourcesByEventType } from '../selectors'

/** The announced event is recorded when the time is up. */
export const HosCountdownPopup = bind(
  { remainingTime: getCountdownTime, hosEvent: getHosEvent },
  { confirm: submitHosCountdownEvent, close: hosCountdownPopupActions.closePopUp },
)(({ remainingTime, hosEvent, confirm, close }) => {
  const { formatMessage } = useIntl()
  return (
    <CountdownDialog
      title={formatMessage({ id: 'driver.hoscountdown.title' })}
      text={hosEvent && <strong>{formatMessage({ id: getHosSummaryResourcesByEventType(hosEvent) })}</strong>}
      seconds={remainingTime}
      positive={{ label: formatMessage({ id: 'general.button.confirm' }), onTap: confirm }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: close }}
    >
      <p>{formatMessage({ id: 'driver.hoscountdown.driver.description' })}</p>
    </CountdownDialog>
  )
})
