import { useIntl } from 'react-intl'
import { announceHosEvent, submitHosCountdownEvent } from '../../driver/actions'
import { OFF_DUTY } from '../../driver/constants'
import { getHosEvent, getHosSummaryResourcesByEventType } from '../../driver/selectors'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../i18n/formats'
import { Button } from '../../kit/Button'
import { CountdownDialog } from '../../kit/CountdownDialog'
import type { HosEventType } from '../../server/operations/hoursOfService'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { hosCountdownPopupActions } from '../../ui/actions'
import { getCountdownTime, getTapTime } from '../../ui/selectors'
import { isForHelpers } from '../crew'

/** The announced event is recorded when the time is up. */
export const HosCountdownPopup = bind(
  {
    remainingTime: getCountdownTime,
    tapTime: getTapTime,
    hosEvent: getHosEvent,
    isForAll: (state: RootState) => isForHelpers(state, getHosEvent(state) ?? OFF_DUTY),
  },
  {
    confirm: submitHosCountdownEvent,
    recordForMe: (hosEvent: HosEventType) => [announceHosEvent(hosEvent, false), submitHosCountdownEvent()],
    close: hosCountdownPopupActions.closePopUp,
  },
)(({ remainingTime, tapTime, hosEvent, isForAll, confirm, recordForMe, close }) => {
  const { formatMessage, formatTime } = useIntl()
  return (
    <CountdownDialog
      title={formatMessage({ id: 'driver.hoscountdown.title' })}
      text={
        hosEvent && (
          <strong>
            {formatMessage({ id: getHosSummaryResourcesByEventType(hosEvent) })}{' '}
            {formatTime(tapTime, TIME_HOUR_AN_MINUTE_CONFIG)}
          </strong>
        )
      }
      seconds={remainingTime}
      positive={{
        label: formatMessage({
          id: isForAll ? 'driver.hoscountdown.driver.positivebutton' : 'general.button.confirm',
        }),
        onTap: confirm,
      }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: close }}
    >
      <p>
        {formatMessage({
          id: isForAll ? 'driver.hoscountdown.helpers.description' : 'driver.hoscountdown.driver.description',
        })}
      </p>
      {/* A helper may have forgotten the password, or it can't be checked without a network. */}
      {isForAll && hosEvent && (
        <Button
          label={formatMessage({ id: 'driver.hoscountdown.driver.neutralButton' })}
          onTap={() => recordForMe(hosEvent)}
        />
      )}
    </CountdownDialog>
  )
})
