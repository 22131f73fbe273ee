import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { isOnDuty } from '../../driver/selectors'
import { ActionButton } from '../../frame/ActionButton'
import type { TextKey } from '../../i18n/messages'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { openBottomMenu } from '../../ui/actions'
import { NO_HOS_PAGES } from '../../ui/pages'
import { isOnPage } from '../../ui/selectors'

type Condition = (state: RootState) => boolean

interface MainButton {
  /** Names it on its page, where it isn't the page's usual one. */
  readonly id?: string
  readonly isOffered: Condition
  readonly label: TextKey
  readonly icon: ReactNode
  /** Otherwise that lies elsewhere on the page. Always, if not told. */
  readonly isNext?: Condition
  /** Always, if not told. */
  readonly isEnabled?: Condition
  readonly isBusy?: Condition
  readonly action: Sendable
  /** What a tap does as long as it isn't enabled: it says what is missing, or leads there. */
  readonly explain?: Sendable
}

export const always: Condition = () => true

/** By the time the tap acts something may be missing. The duty comes first: it begins in the menu, where there is one. */
const tap =
  ({ isEnabled = always, action, explain = [] }: MainButton): Sendable =>
  ({ state }) => {
    if (isEnabled(state)) return action
    return isOnDuty(state) || isOnPage(state, ...NO_HOS_PAGES) ? explain : openBottomMenu()
  }

/** The one thing to do next on a page: the first of the buttons that is offered, or none. */
export function createMainButton(id: string, buttons: readonly MainButton[]) {
  const find = (state: RootState) => buttons.find(({ isOffered }) => isOffered(state))
  return bind(
    {
      button: find,
      isNext: (state: RootState) => find(state)?.isNext?.(state) ?? true,
      isEnabled: (state: RootState) => find(state)?.isEnabled?.(state) ?? true,
      isBusy: (state: RootState) => find(state)?.isBusy?.(state) ?? false,
    },
    { tap },
  )(({ button, isNext, isEnabled, isBusy, tap }) => {
    const { formatMessage } = useIntl()
    return (
      button && (
        <ActionButton
          id={button.id ?? id}
          label={formatMessage({ id: button.label })}
          icon={button.icon}
          isNext={isNext}
          isDisabled={!isEnabled}
          otherProcessing={isBusy}
          action={() => tap(button)}
          explain={() => tap(button)}
        />
      )
    )
  })
}
