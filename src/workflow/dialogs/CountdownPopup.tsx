import { useIntl } from 'react-intl'
import { CountdownDialog } from '../../kit/CountdownDialog'
import { hasStartedRoute } from '../../route/selectors'
import { bind } from '../../store/bind'
import { countdownPopupActions } from '../../ui/actions'
import { getCountdownTime } from '../../ui/selectors'

/** The route starts, or the driver leaves the depot, when the time is up. */
export const CountdownPopup = bind(
  { remainingTime: getCountdownTime, hasStartedRoute },
  // The reset starts what was announced, as when the time is up. Closing the dialog calls it off.
  { actNow: countdownPopupActions.resetReducerState, close: countdownPopupActions.closePopUp },
)(({ remainingTime, hasStartedRoute, actNow, close }) => {
  const { formatMessage } = useIntl()
  return (
    <CountdownDialog
      title={formatMessage({ id: hasStartedRoute ? 'alertdialog.leaveDC' : 'alertdialog.startroute' })}
      seconds={remainingTime}
      positive={{ label: formatMessage({ id: 'countdownPopup.btnNow' }), onTap: actNow }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: close }}
    />
  )
})
