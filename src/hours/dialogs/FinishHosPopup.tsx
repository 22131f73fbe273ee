import { useIntl } from 'react-intl'
import { Button } from '../../kit/Button'
import { Dialog } from '../../kit/Dialog'
import { bind } from '../../store/bind'
import { finishHosPopupActions } from '../../ui/actions'
import { hasHelpersAtWork } from '../crew'
import { confirmEndOfDuty } from '../hosEvents'

/** At the end of the route. */
export const FinishHosPopup = bind(
  { hasHelpersAtWork },
  { confirm: confirmEndOfDuty, close: () => finishHosPopupActions.closePopUp() },
)(({ hasHelpersAtWork, confirm, close }) => {
  const { formatMessage } = useIntl()
  return (
    <Dialog
      title={formatMessage({ id: 'hos.sureEndWorkTime' })}
      positive={{ label: formatMessage({ id: 'general.button.confirm' }), onTap: () => confirm() }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: close }}
    >
      {/* A helper may have left without typing the password. */}
      {hasHelpersAtWork && (
        <Button
          label={formatMessage({ id: 'driver.hoscountdown.driver.neutralButton' })}
          onTap={() => confirm(false)}
        />
      )}
    </Dialog>
  )
})
