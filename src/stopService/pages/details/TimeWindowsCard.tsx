import { useIntl } from 'react-intl'
import { Card } from '../../../kit/Card'
import { getSelectedStopTimeWindows } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { Lines } from '../items/Lines'

/** When the customer is open today. */
export const TimeWindowsCard = bind({ windows: getSelectedStopTimeWindows })(({ windows }) => {
  const { formatMessage } = useIntl()
  const openings = windows.flatMap(({ timeWindowData }) => Object.values(timeWindowData))
  if (openings.length === 0) return null
  return (
    <Card
      title={formatMessage({ id: 'EventNotification.timeWindows' })}
      aside={
        <Lines
          text={openings.map(({ start, finish }) => `${start.slice(0, 5)}–${finish.slice(0, 5)}`).join('\n')}
        />
      }
    />
  )
})
