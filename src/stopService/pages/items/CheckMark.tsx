import { StatusMark } from '../../../kit/StatusMark'
import type { ShownGroup } from '../../../route/itemChecking/itemCheckingSelectors'
import { calculateItemStatus, type ItemStatus } from '../../../route/itemChecking/itemStatus'
import type { ItemValidation } from '../../../route/itemChecking/rows'
import type { Table } from '../../../server/records'

const LOOKS = {
  OK: 'ok',
  INTEGRATION: 'ok',
  EDITED: 'edited',
  REMOVED: 'removed',
  UNTOUCHED: 'open',
} as const satisfies Record<ItemStatus, string>

interface CheckMarkProps {
  readonly status: ItemStatus
  readonly label: string
  readonly onTap?: () => void
}

export const CheckMark = ({ status, ...mark }: CheckMarkProps) => (
  <StatusMark status={LOOKS[status]} {...mark} />
)

/** What the mark of a group tells. One that is half checked is still open, as long as nothing in it is changed. */
export function getGroupMark({ status, items }: ShownGroup, validations: Table<ItemValidation>): ItemStatus {
  const isChanged = () =>
    Object.values(items).some(item => ['EDITED', 'REMOVED'].includes(calculateItemStatus(item, validations)))
  return status === 'EDITED' && !isChanged() ? 'UNTOUCHED' : status
}
