import IconCopyPlus from '@tabler/icons-react/icons/IconCopyPlus'
import IconDoorExit from '@tabler/icons-react/icons/IconDoorExit'
import IconMapPinCheck from '@tabler/icons-react/icons/IconMapPinCheck'
import IconPlayerPlay from '@tabler/icons-react/icons/IconPlayerPlay'
import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { checkDocumentsBeforeDepart } from '../../../documents/invoices/selectors'
import { isOnDuty } from '../../../driver/selectors'
import { ActionButton } from '../../../frame/ActionButton'
import type { TextKey } from '../../../i18n/messages'
import { isGivenUp } from '../../../route/rules/stopStatus'
import {
  getSelectedStop,
  isSelectedStopDone,
  isSelfBillingForwarded,
  shouldEnableArriveStopButton,
  shouldShowDepartStopButton,
  shouldShowStartServiceButton,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import { pushNavigation, setStopArrivalDetailsView } from '../../../ui/actions'
import { shouldEnableDepartStopButton } from '../../beforeLeaving/pendingActions'
import { arrive, askToClone, leave, startService } from '../arriveAndLeave'

type Condition = (state: RootState) => boolean

interface StopAction {
  readonly isNext: Condition
  readonly isEnabled: Condition
  readonly label: TextKey
  readonly icon: ReactNode
  readonly send: Sendable
  /** What a tap does as long as it isn't enabled. */
  readonly explain?: Sendable
}

const always = () => true

/** What comes next at a stop: the first that applies. */
const stopActions: readonly StopAction[] = [
  {
    isNext: shouldShowDepartStopButton,
    isEnabled: shouldEnableDepartStopButton,
    label: 'driver.leave',
    icon: <IconDoorExit />,
    send: leave,
    // There stands what is still to be done.
    explain: setStopArrivalDetailsView(0),
  },
  {
    isNext: shouldShowStartServiceButton,
    isEnabled: always,
    label: 'stop.start.service',
    icon: <IconPlayerPlay />,
    send: startService,
  },
  {
    isNext: always,
    isEnabled: shouldEnableArriveStopButton,
    label: 'stop.detail.arrive',
    icon: <IconMapPinCheck />,
    send: arrive,
  },
]

/** When it's over. */
const afterwards: readonly StopAction[] = [
  {
    isNext: state => isGivenUp(getSelectedStop(state)) && !checkDocumentsBeforeDepart(state),
    isEnabled: always,
    label: 'driver.printer.viewDocuments',
    icon: <IconPrinter />,
    send: pushNavigation('PrintPreviewPage'),
  },
  {
    // A redelivered stop has its second visit.
    isNext: state => !getSelectedStop(state).redeliveryStop,
    isEnabled: isOnDuty,
    label: 'stop.clone',
    icon: <IconCopyPlus />,
    send: askToClone,
  },
]

function getNextAction(state: RootState): StopAction | undefined {
  if (isSelfBillingForwarded(state)) return
  return (isSelectedStopDone(state) ? afterwards : stopActions).find(({ isNext }) => isNext(state))
}

/** The one thing to do next at the stop. */
export const StopMainActionButton = bind(
  {
    action: getNextAction,
    isEnabled: (state: RootState) => getNextAction(state)?.isEnabled(state) ?? false,
  },
  {
    tap:
      ({ isEnabled, send, explain = [] }: StopAction): Sendable =>
      ({ state }) =>
        isEnabled(state) ? send : explain,
  },
)(({ action, isEnabled, tap }) => {
  const { formatMessage } = useIntl()
  return (
    action && (
      <ActionButton
        key={action.label}
        id="stopArriveDepart"
        label={formatMessage({ id: action.label })}
        icon={action.icon}
        isDisabled={!isEnabled && !action.explain}
        isUnready={!isEnabled}
        action={() => tap(action)}
      />
    )
  )
})
