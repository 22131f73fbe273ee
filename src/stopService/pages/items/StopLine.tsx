import IconInfoCircle from '@tabler/icons-react/icons/IconInfoCircle'
import IconPhone from '@tabler/icons-react/icons/IconPhone'
import { useIntl } from 'react-intl'
import { useApp } from '../../../calls/AppContext'
import { IconButton } from '../../../kit/IconButton'
import { getSelectedStop, getStopTitle } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { instructionsPopupActions } from '../../../ui/actions'
import styles from './StopLine.module.css'

/** The head of the stop in one line, for pages on which the goods need the space. */
export const StopLine = bind(
  { stop: getSelectedStop },
  { showInstructions: instructionsPopupActions.showPopUp },
)(({ stop, showInstructions }) => {
  const { formatMessage } = useIntl()
  const { phone } = useApp()
  const { location } = stop
  const number = location?.phone1?.trim() || location?.phone2?.trim()
  return (
    <section className={styles.stop}>
      <h2 className={styles.name}>{getStopTitle(stop)}</h2>
      {number && <IconButton icon={<IconPhone />} label={number} onTap={() => phone.open(`tel:${number}`)} />}
      {(stop.instructions || location?.deliveryInstructions) && (
        <IconButton
          icon={<IconInfoCircle />}
          label={formatMessage({ id: 'stop.view.instructions' })}
          onTap={showInstructions}
        />
      )}
    </section>
  )
})
