import { useIntl } from 'react-intl'
import { getDisplayTrackingInfo } from '../../../configuration/selectors'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../../i18n/formats'
import { SizeView } from '../../../kit/SizeView'
import { StopCard, type StopCardProps } from '../../../kit/StopCard'
import { type GroupedStop, getStopAddress, getStopTitle } from '../../../route/selectors'
import type { StopRecord } from '../../../server/records'
import { getShownSizes } from '../../../stopService/pages/items/shownSizes'
import { Visits } from '../../../stopService/pages/Visits'
import { bind } from '../../../store/bind'

interface PendingStopCardProps extends Omit<StopCardProps, 'name'> {
  /** Before the route is loaded less is known of it. */
  readonly stop: GroupedStop | StopRecord
  /** Nothing was delivered there yet. */
  readonly isPlan?: boolean
}

/** A stop that is still to be visited, as all lists show it. */
export const PendingStopCard = bind({ isTracking: getDisplayTrackingInfo })<PendingStopCardProps>(
  ({ stop, isPlan = true, isTracking, ...card }) => {
    const intl = useIntl()
    const row = 'stopKeys' in stop ? stop : undefined
    return (
      <StopCard
        {...card}
        time={
          isTracking && stop.plannedArrival
            ? intl.formatTime(stop.plannedArrival, TIME_HOUR_AN_MINUTE_CONFIG)
            : undefined
        }
        name={getStopTitle(stop)}
        address={getStopAddress(stop)}
        sizes={
          <>
            <SizeView sizes={getShownSizes(intl, stop, isPlan)} />
            {row?.transportKey}
          </>
        }
      >
        {row?.stopEtaListeners?.length ? <Visits visits={row.stopEtaListeners} /> : null}
      </StopCard>
    )
  },
)
