import { useIntl } from 'react-intl'
import { CountdownDialog } from '../../kit/CountdownDialog'
import { getStopAddress, getStopTitle } from '../../route/selectors'
import { bind } from '../../store/bind'
import { getCountdownTime } from '../../ui/selectors'
import { acceptNextStop, chooseOtherStop, getSuggestedStop } from '../nextStop/suggestNextStop'

/** Where to go next. It's taken as accepted when the time is up. */
export const ForroPopup = bind(
  { stop: getSuggestedStop, seconds: getCountdownTime },
  { accept: () => acceptNextStop, chooseOther: () => chooseOtherStop },
)(({ stop, seconds, accept, chooseOther }) => {
  const { formatMessage } = useIntl()
  return (
    <CountdownDialog
      title={formatMessage({ id: 'driver.forro.popup.title' })}
      text={
        stop && (
          <>
            <strong>{getStopTitle(stop)}</strong>
            <br />
            {getStopAddress(stop)}
          </>
        )
      }
      seconds={seconds}
      positive={{ label: formatMessage({ id: 'driver.forro.popup.accept' }), onTap: accept }}
      negative={{ label: formatMessage({ id: 'driver.select.other' }), onTap: chooseOther }}
    >
      {formatMessage({ id: 'driver.forro.popup.going' })}
    </CountdownDialog>
  )
})
