import { useIntl } from 'react-intl'
import { icons } from '../../frame/icons'
import { ExpandingMenu } from '../../kit/ExpandingMenu'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import { closeBottomMenu, openBottomMenu } from '../../ui/actions'
import { isBottomMenuOpen } from '../../ui/selectors'
import { getMenuButtons } from './menuButtons'

/** The "More" menu: what else can be done here and now. */
export const BottomMenu = bind(
  { buttons: getMenuButtons, isOpen: isBottomMenuOpen },
  { openBottomMenu, closeBottomMenu, tap: (action: Sendable) => [closeBottomMenu(), action] },
)(({ buttons, isOpen, openBottomMenu, closeBottomMenu, tap }) => {
  const { formatMessage } = useIntl()
  if (buttons.length === 0) return null
  return (
    <ExpandingMenu
      moreLabel={formatMessage({ id: 'menu.more' })}
      lessLabel={formatMessage({ id: 'menu.less' })}
      isOpen={isOpen}
      onOpen={openBottomMenu}
      onClose={closeBottomMenu}
      buttons={buttons.map(({ key, icon, label, tap: action }) => {
        const Icon = icons[icon]
        return {
          key,
          icon: <Icon />,
          label: formatMessage({ id: label }),
          onTap: () => tap(action),
        }
      })}
    />
  )
})
