import IconCircle from '@tabler/icons-react/icons/IconCircle'
import IconCircleCheckFilled from '@tabler/icons-react/icons/IconCircleCheckFilled'
import { useIntl } from 'react-intl'
import type { TextKey } from '../../../i18n/messages'
import { Card } from '../../../kit/Card'
import { ListRow } from '../../../kit/ListRow'
import { getPendingActions, shouldShowDepartStopButton } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import { openBottomMenu, pushNavigation } from '../../../ui/actions'

type PendingAction = keyof ReturnType<typeof getPendingActions>

/** What each is called, and where it's done. */
const ACTIONS: {
  readonly [Name in PendingAction]-?: { readonly label: TextKey; readonly open: Sendable<RootState> }
} = {
  registerCheck: { label: 'bankCheckPopup.title', open: pushNavigation('StopArrivalItemDetailsPage') },
  amountRemaining: {
    label: 'driver.registerPendingPayment',
    open: pushNavigation('MultiplePaymentMethodsPage'),
  },
  onDuty: { label: 'hosSummary.startWorkTime', open: openBottomMenu() },
  signature: { label: 'stop.signature', open: pushNavigation('FeedbackPage') },
  destailAllItems: { label: 'driver.deliveredproducts', open: pushNavigation('StopArrivalItemDetailsPage') },
}

/** What the driver has still to do before the stop can be left. */
export const PendingActionsCard = bind(
  { actions: getPendingActions, isShown: shouldShowDepartStopButton },
  { open: (action: PendingAction) => ACTIONS[action].open },
)(({ actions, isShown, open }) => {
  const { formatMessage } = useIntl()
  const entries = Object.entries(actions) as [PendingAction, boolean][]
  if (!isShown || entries.length === 0) return null
  return (
    <Card title={formatMessage({ id: 'driver.pending.actions.title' })} isFlush>
      {entries.map(([action, isDone]) => (
        <ListRow
          key={action}
          icon={isDone ? <IconCircleCheckFilled /> : <IconCircle />}
          title={formatMessage({ id: ACTIONS[action].label })}
          isDimmed={isDone}
          hasChevron={!isDone}
          onTap={isDone ? undefined : () => open(action)}
        />
      ))}
    </Card>
  )
})
