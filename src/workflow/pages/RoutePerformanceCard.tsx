import IconClock from '@tabler/icons-react/icons/IconClock'
import IconMapPin from '@tabler/icons-react/icons/IconMapPin'
import IconRoad from '@tabler/icons-react/icons/IconRoad'
import IconRoute from '@tabler/icons-react/icons/IconRoute'
import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { useApp } from '../../calls/AppContext'
import { getDisplayTrackingInfo } from '../../configuration/selectors'
import { DATE_DAY_AND_SHORT_MONTH_CONFIG_UTC, NUMBER_SINGLE_DECIMAL_CONFIG } from '../../i18n/formats'
import type { TextKey } from '../../i18n/messages'
import { getBigDistanceUnit } from '../../i18n/selectors'
import { Card } from '../../kit/Card'
import { getActiveRoute, getActiveStopsSize } from '../../route/selectors'
import { bind } from '../../store/bind'
import styles from './RoutePerformanceCard.module.css'
import { formatDuration, getPerformance, getPerformanceText } from './routePerformance'

interface DrivenProps {
  readonly icon: ReactNode
  readonly planned?: string
  /** Only in the summary. */
  readonly actual?: string
  readonly isAsPlanned: boolean
}

function Driven({ icon, planned, actual, isAsPlanned }: DrivenProps) {
  const { formatMessage } = useIntl()
  if (!actual) {
    return planned ? (
      <li>
        {icon}
        {planned}
      </li>
    ) : null
  }
  return (
    <li data-tone={isAsPlanned ? 'positive' : 'warning'}>
      {icon}
      <span className={styles.actual}>{actual}</span>
      {planned && (
        <span className={styles.planned}>
          {formatMessage({ id: 'details.label.planned' })} {planned}
        </span>
      )}
    </li>
  )
}

/** How long the route is; in the summary at its end also how it was driven. */
export const RoutePerformanceCard = bind({
  route: getActiveRoute,
  stopCount: getActiveStopsSize,
  unit: getBigDistanceUnit,
  isTracking: getDisplayTrackingInfo,
})<{ titleResource: TextKey; isSummary?: boolean }>(props => {
  const { route, stopCount, unit, isTracking, titleResource, isSummary = false } = props
  const { formatMessage, formatDate, formatNumber } = useIntl()
  const { clock } = useApp()
  const performance = getPerformance(route, unit, clock.now())
  const { plannedDistance, actualDistance, extraDistance, extraMinutes } = performance
  const formatDistance = (distance: number) =>
    `${formatNumber(distance, NUMBER_SINGLE_DECIMAL_CONFIG)} ${unit}`
  return (
    <Card
      title={formatMessage({ id: titleResource })}
      aside={route.date && formatDate(route.date, DATE_DAY_AND_SHORT_MONTH_CONFIG_UTC)}
    >
      <ul className={styles.facts} data-summary={isSummary}>
        <li>
          <IconRoute />
          {route.key}
        </li>
        <li>
          <IconMapPin />
          {stopCount} {formatMessage({ id: 'stopList.title' })}
        </li>
        {isTracking && (
          <>
            <Driven
              icon={<IconRoad />}
              planned={plannedDistance > 0 ? formatDistance(plannedDistance) : undefined}
              actual={
                isSummary ? (actualDistance >= 0.0005 ? formatDistance(actualDistance) : 'N/A') : undefined
              }
              isAsPlanned={extraDistance === 0}
            />
            <Driven
              icon={<IconClock />}
              planned={
                performance.plannedMinutes >= 1 ? formatDuration(performance.plannedMinutes) : undefined
              }
              actual={isSummary ? formatDuration(performance.actualMinutes) : undefined}
              isAsPlanned={extraMinutes === 0}
            />
          </>
        )}
      </ul>
      {isTracking && isSummary && (
        <p className={styles.sentence}>
          <strong>{formatMessage({ id: 'route.performance.today' })}</strong>{' '}
          {formatMessage(
            { id: getPerformanceText(performance) },
            {
              diffTime: Math.abs(extraMinutes),
              diffDistance: formatNumber(Math.abs(extraDistance), NUMBER_SINGLE_DECIMAL_CONFIG),
              distanceUnit: unit,
            },
          )}
        </p>
      )}
    </Card>
  )
})
