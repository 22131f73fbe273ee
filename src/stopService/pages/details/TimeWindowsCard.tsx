import { useIntl } from 'react-intl'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../../i18n/formats'
import { Card } from '../../../kit/Card'
import { getSelectedStopTimeWindows } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { Lines } from '../items/Lines'

/** The office sends times of the customer's day, "07:00:00". */
const TIME_OF_DAY_CONFIG = { ...TIME_HOUR_AN_MINUTE_CONFIG, timeZone: 'UTC' }

/** When the customer is open today. */
export const TimeWindowsCard = bind({ windows: getSelectedStopTimeWindows })(({ windows }) => {
  const { formatMessage, formatTime } = useIntl()
  // Some servers put a day before it, or an offset behind it.
  const toText = (time: string) => formatTime(`1970-01-01T${time.match(/\d\d:\d\d/)}Z`, TIME_OF_DAY_CONFIG)
  const openings = windows.flatMap(({ timeWindowData }) => Object.values(timeWindowData))
  if (openings.length === 0) return null
  return (
    <Card
      title={formatMessage({ id: 'EventNotification.timeWindows' })}
      aside={
        <Lines
          text={openings.map(({ start, finish }) => `${toText(start)} – ${toText(finish)}`).join('\n')}
        />
      }
    />
  )
})
