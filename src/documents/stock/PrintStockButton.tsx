import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import { useIntl } from 'react-intl'
import { getAllowDocumentsByDriver } from '../../configuration/selectors'
import { ActionButton } from '../../frame/ActionButton'
import { bind } from '../../store/bind'
import { pushNavigation } from '../../ui/actions'

/** Leads from the stock to how it's printed. */
export const PrintStockButton = bind(
  { isOffered: getAllowDocumentsByDriver },
  { open: () => pushNavigation('PrintStockPreviewPage') },
)(({ isOffered, open }) => {
  const { formatMessage } = useIntl()
  return (
    isOffered && (
      <ActionButton
        id="print"
        label={formatMessage({ id: 'driver.stock.print' })}
        icon={<IconPrinter />}
        action={open}
      />
    )
  )
})
