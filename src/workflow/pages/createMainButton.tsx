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
  /** Otherwise that lies elsewhere on the page. Always, if not told. */
  readonly isNext?: Condition
  /** Always, if not told. */
  readonly isEnabled?: Condition
  readonly isBusy?: Condition
  readonly action: Sendable
  /** What a tap does as long as it isn't enabled. */
  readonly explain?: Sendable
}

export const always: Condition = () => true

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
    { send: (action: Sendable) => action },
  )(({ button, isNext, isEnabled, isBusy, send }) => {
    const { formatMessage } = useIntl()
    return (
      button && (
        <ActionButton
          id={button.id ?? id}
          label={formatMessage({ id: button.label })}
          icon={button.icon}
          isNext={isNext}
          isDisabled={!isEnabled && !button.explain}
          isUnready={!isEnabled}
          otherProcessing={isBusy}
          action={() => send((!isEnabled && button.explain) || button.action)}
        />
      )
    )
  })
}
