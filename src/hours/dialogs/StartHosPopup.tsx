import { useIntl } from 'react-intl'
import { BREAK_START, DRIVING_START, LUNCH_START, WAIT_START } from '../../driver/constants'
import { Dialog } from '../../kit/Dialog'
import { bind } from '../../store/bind'
import { getHosTime, startHOSPopUpSelectors } from '../../ui/selectors'
import { endRunningEvent } from '../hosEvents'
import styles from './StartHosPopup.module.css'

const TEXTS = {
  [DRIVING_START]: {
    title: 'hos.driving.title',
    lasting: 'driver.hos.driving.content',
    end: 'hos.endDriving',
  },
  [LUNCH_START]: { title: 'hos.lunch.title', lasting: 'driver.hos.lunch.content', end: 'hos.endLunch' },
  [BREAK_START]: { title: 'hos.break.title', lasting: 'driver.hos.break.content', end: 'hos.endBreak' },
  [WAIT_START]: { title: 'hos.wait', lasting: 'driver.hos.wait.content', end: 'hos.endWaiting' },
} as const

const isRunningEvent = (status: string | undefined): status is keyof typeof TEXTS => (status ?? '') in TEXTS

/** Lies over everything until the driver ends what goes on. */
export const StartHosPopup = bind(
  { minutes: getHosTime, popup: startHOSPopUpSelectors.getData },
  { end: () => endRunningEvent },
)(({ minutes, popup: { status }, end }) => {
  const { formatMessage } = useIntl()
  const texts = TEXTS[isRunningEvent(status) ? status : DRIVING_START]
  return (
    <Dialog
      title={formatMessage({ id: texts.title })}
      text={formatMessage({ id: texts.lasting })}
      positive={{ label: formatMessage({ id: texts.end }), onTap: end }}
    >
      <p className={styles.minutes} role="timer">
        <span className={styles.number}>{minutes}</span>{' '}
        {formatMessage({ id: minutes === 1 ? 'driver.hos.minute' : 'driver.hos.minutes' })}
      </p>
    </Dialog>
  )
})
