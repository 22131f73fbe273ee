import { useIntl } from 'react-intl'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../i18n/formats'
import { CountdownDialog } from '../../kit/CountdownDialog'
import { hasStartedRoute } from '../../route/selectors'
import { bind } from '../../store/bind'
import { countdownPopupActions } from '../../ui/actions'
import { getCountdownTime, getTapTime } from '../../ui/selectors'

/** The route starts, or the driver leaves the depot, when the time is up. */
export const CountdownPopup = bind(
  { remainingTime: getCountdownTime, tapTime: getTapTime, hasStartedRoute },
  // The reset starts what was announced, as when the time is up. Closing the dialog calls it off.
  { actNow: countdownPopupActions.resetReducerState, close: countdownPopupActions.closePopUp },
)(({ remainingTime, tapTime, hasStartedRoute, actNow, close }) => {
  const { formatMessage, formatTime } = useIntl()
  return (
    <CountdownDialog
      title={formatMessage({ id: hasStartedRoute ? 'alertdialog.leaveDC' : 'alertdialog.startroute' })}
      text={
        hasStartedRoute &&
        `${formatMessage({ id: 'details.label.departure' })} ${formatTime(tapTime, TIME_HOUR_AN_MINUTE_CONFIG)}`
      }
      seconds={remainingTime}
      positive={{ label: formatMessage({ id: 'countdownPopup.btnNow' }), onTap: actNow }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: close }}
    />
  )
})
