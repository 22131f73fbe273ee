import { useIntl } from 'react-intl'
import { Dialog } from '../../kit/Dialog'
import { Progress } from '../../kit/Progress'

/** Closes by itself once the request has been answered. */
export function RequestLoadingPopup() {
  const { formatMessage } = useIntl()
  return (
    <Dialog
      title={formatMessage({ id: 'request.loading.popup.title' })}
      text={formatMessage({ id: 'request.loading.popup.subtitle' })}
    >
      <Progress />
    </Dialog>
  )
}
