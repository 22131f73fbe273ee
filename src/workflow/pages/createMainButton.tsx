import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import type { TextKey } from '../../i18n/messages'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'

type Condition = (state: RootState) => boolean

interface MainButton {
  /** Names it on its page, where it isn't the page's usual one. */
  readonly id?: string
  readonly isOffered: Condition
  readonly label: TextKey
  readonly icon: ReactNode
  /** Whether what comes next lies elsewhere on the page. */
  readonly isQuiet?: boolean
  /** Always, if not told. */
  readonly isEnabled?: Condition
  readonly isBusy?: Condition
  readonly action: Sendable
}

export const always: Condition = () => true

/** The one thing to do next on a page: the first of the buttons that is offered, or none. */
export function createMainButton(id: string, buttons: readonly MainButton[]) {
  const find = (state: RootState) => buttons.find(({ isOffered }) => isOffered(state))
  return bind(
    {
      button: find,
      isEnabled: (state: RootState) => find(state)?.isEnabled?.(state) ?? true,
      isBusy: (state: RootState) => find(state)?.isBusy?.(state) ?? false,
    },
    { send: (action: Sendable) => action },
  )(({ button, isEnabled, isBusy, send }) => {
    const { formatMessage } = useIntl()
    return (
      button && (
        <ActionButton
          id={button.id ?? id}
          label={formatMessage({ id: button.label })}
          icon={button.icon}
          variant={button.isQuiet ? 'quiet' : 'main'}
          isDisabled={!isEnabled}
          otherProcessing={isBusy}
          action={() => send(button.action)}
        />
      )
    )
  })
}
