import IconInfoCircle from '@tabler/icons-react/icons/IconInfoCircle'
import IconMapPin from '@tabler/icons-react/icons/IconMapPin'
import IconPhone from '@tabler/icons-react/icons/IconPhone'
import { useState } from 'react'
import { useIntl } from 'react-intl'
import { useApp } from '../../../calls/AppContext'
import { getDisplayTrackingInfo } from '../../../configuration/selectors'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../../i18n/formats'
import { StopCard } from '../../../kit/StopCard'
import { getSelectedStop, getStopAddress, getStopTitle, isDetails } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { instructionsPopupActions } from '../../../ui/actions'
import { getStopMark } from '../stopMarks'
import { getTimeText } from './timeText'

/** Where the driver is: the selected stop, whom to call there, and since when. */
export const StopHeader = bind(
  {
    stop: getSelectedStop,
    hasTimes: (state: RootState) => !isDetails(state) && getDisplayTrackingInfo(state),
  },
  { showInstructions: instructionsPopupActions.showPopUp },
)(({ stop, hasTimes, showInstructions }) => {
  const intl = useIntl()
  const { formatMessage, formatTime } = intl
  const { phone, clock } = useApp()
  const [openedAt] = useState(clock.now)
  const toTime = (time: string) => formatTime(time, TIME_HOUR_AN_MINUTE_CONFIG)
  const { location, plannedArrival, plannedDeparture, actualArrival = openedAt } = stop
  const numbers = new Set([location?.phone1, location?.phone2].flatMap(number => number?.trim() || []))
  const hasInstructions = stop.instructions || location?.deliveryInstructions
  return (
    <StopCard
      mark={getStopMark(stop) ?? <IconMapPin />}
      name={getStopTitle(stop)}
      address={getStopAddress(stop, true)}
      details={
        hasTimes && [plannedArrival, plannedDeparture].flatMap(time => (time ? toTime(time) : [])).join(' – ')
      }
      status={
        hasTimes
          ? {
              tone: 'active',
              text: `${formatMessage({ id: 'status.arrived' })} ${getTimeText(intl, actualArrival, clock.now())}`,
            }
          : undefined
      }
      actions={[
        ...[...numbers].map(number => ({
          key: number,
          icon: <IconPhone />,
          label: number,
          onTap: () => phone.open(`tel:${number}`),
        })),
        ...(hasInstructions
          ? [
              {
                key: 'instructions',
                icon: <IconInfoCircle />,
                label: formatMessage({ id: 'stop.view.instructions' }),
                onTap: showInstructions,
              },
            ]
          : []),
      ]}
    />
  )
})
