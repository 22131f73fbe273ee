import IconPackages from '@tabler/icons-react/icons/IconPackages'
import { useIntl } from 'react-intl'
import { BarButton } from '../../../frame/BarButton'
import { usePageEntry } from '../../../frame/PageEntry'
import { bind } from '../../../store/bind'
import { pushNavigation } from '../../../ui/actions'

/** To the goods of all chosen stops, which are taken off the truck in one go. */
export const UnloadButton = bind(
  {},
  { open: () => pushNavigation('ProductUnloadPage') },
)(({ open }) => (
  <BarButton
    id={`${usePageEntry()?.component}-productUnload`}
    icon={<IconPackages />}
    label={useIntl().formatMessage({ id: 'driver.product.unload' })}
    onTap={open}
  />
))
