import { useIntl } from 'react-intl'
import { useApp } from '../../../calls/AppContext'
import { getDisplayTrackingInfo } from '../../../configuration/selectors'
import { Card } from '../../../kit/Card'
import { isStopPending } from '../../../route/rules/stopStatus'
import { getArriveAllDate, getSelectedStop, isForroEnabled } from '../../../route/selectors'
import type { Time } from '../../../server/records'
import { bind } from '../../../store/bind'
import { getPunctuality } from './punctuality'
import styles from './StopTimesCard.module.css'
import { getTimeText } from './timeText'

/** When the driver was to come and leave, and when it was, or will be. */
export const StopTimesCard = bind({
  stop: getSelectedStop,
  arriveAllDate: getArriveAllDate,
  isForroEnabled,
  isShown: getDisplayTrackingInfo,
})(({ stop, arriveAllDate, isForroEnabled, isShown }) => {
  const intl = useIntl()
  const { formatMessage } = intl
  const { clock } = useApp()
  if (!isShown) return null
  const toText = (time: Time | undefined) => (time ? getTimeText(intl, time, clock.now()) : '–')
  const events = [
    {
      event: 'arrival',
      label: 'details.label.arrival',
      planned: stop.plannedArrival,
      actual: arriveAllDate ?? stop.actualArrival,
      projected: stop.projectedArrival,
    },
    {
      event: 'departure',
      label: 'details.label.departure',
      planned: stop.plannedDeparture,
      actual: stop.actualDeparture,
      projected: stop.projectedDeparture,
    },
  ] as const
  const punctualities = events.flatMap(
    ({ event, planned, actual }) => getPunctuality(event, planned, actual) ?? [],
  )
  return (
    <Card title={formatMessage({ id: 'stop.timetable.title' })}>
      <table className={styles.times}>
        <thead>
          <tr>
            <td />
            <th scope="col">{formatMessage({ id: 'details.label.planned' })}</th>
            <th scope="col">
              {formatMessage({
                id: isStopPending(stop) ? 'details.label.projected' : 'details.label.actualNoColon',
              })}
            </th>
          </tr>
        </thead>
        <tbody>
          {events.map(({ event, label, planned, actual, projected }) => (
            <tr key={event}>
              <th scope="row">{formatMessage({ id: label })}</th>
              <td>{toText(planned)}</td>
              <td>{toText(actual ?? projected)}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {!isForroEnabled &&
        punctualities.map(({ text, timeLabel }) => (
          <p key={text}>{formatMessage({ id: text }, { timeLabel })}</p>
        ))}
    </Card>
  )
})
