import IconCircle from '@tabler/icons-react/icons/IconCircle'
import IconCircleCheckFilled from '@tabler/icons-react/icons/IconCircleCheckFilled'
import { useIntl } from 'react-intl'
import { Card } from '../../../kit/Card'
import { ListRow } from '../../../kit/ListRow'
import { shouldShowDepartStopButton } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { PendingAction } from '../../beforeLeaving/pendingAction'
import { getPendingActions, pendingActions } from '../../beforeLeaving/pendingActions'

/** What the driver has still to do before the stop can be left. */
export const PendingActionsCard = bind(
  { done: getPendingActions, isShown: shouldShowDepartStopButton },
  { open: ({ open }: PendingAction) => open },
)(({ done, isShown, open }) => {
  const { formatMessage } = useIntl()
  const actions = pendingActions.filter(({ name }) => name in done)
  if (!isShown || actions.length === 0) return null
  return (
    <Card title={formatMessage({ id: 'driver.pending.actions.title' })} isFlush>
      {actions.map(action => {
        const isDone = done[action.name]
        return (
          <ListRow
            key={action.name}
            icon={isDone ? <IconCircleCheckFilled /> : <IconCircle />}
            title={formatMessage({ id: action.label })}
            isDimmed={isDone}
            hasChevron={!isDone}
            onTap={isDone ? undefined : () => open(action)}
          />
        )
      })}
    </Card>
  )
})
