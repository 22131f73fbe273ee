import IconUsers from '@tabler/icons-react/icons/IconUsers'
import { useIntl } from 'react-intl'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../i18n/formats'
import type { Tone } from '../../kit/tone'
import { getStopStatusInfo } from '../../route/rules/stopStatus'
import type { GroupedStop } from '../../route/selectors'
import { sortByKey } from '../../util/collections'
import styles from './Visits.module.css'

const TONES = {
  Canceled: 'error',
  Undeliverable: 'error',
  Departed: 'positive',
  Arrived: 'active',
  Projected: 'neutral',
} satisfies Record<ReturnType<typeof getStopStatusInfo>['status'], Tone>

/** Other drivers who call at the same customer today. */
export function Visits({ visits }: { readonly visits: NonNullable<GroupedStop['stopEtaListeners']> }) {
  const { formatMessage, formatTime } = useIntl()
  const lines = sortByKey(visits, ({ id }) => id).map(visit => {
    const { status, statusLabel, time } = getStopStatusInfo(visit)
    return {
      visit,
      tone: TONES[status],
      label: formatMessage({ id: statusLabel }),
      time: time && formatTime(time, TIME_HOUR_AN_MINUTE_CONFIG),
    }
  })
  const last = lines.at(-1)
  return (
    <section className={styles.visits}>
      {last?.time && (
        <p className={styles.summary}>
          <IconUsers aria-hidden />
          {formatMessage({ id: 'driver.eta.othervisits' }, { status: last.label, time: last.time })}
        </p>
      )}
      <ul>
        {lines.map(({ visit, tone, label, time }) => (
          <li key={visit.id} className={styles.visit}>
            <span>{[visit.driverUserName, visit.driverOrganization].filter(Boolean).join(' · ')}</span>
            {(lines.length > 1 || !time) && (
              <span data-tone={tone} className={styles.status}>
                {time} {label}
              </span>
            )}
          </li>
        ))}
      </ul>
    </section>
  )
}
