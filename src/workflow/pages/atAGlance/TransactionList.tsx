import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { createSearchList } from '../../../frame/createSearchList'
import type { TextKey } from '../../../i18n/messages'
import { getCurrency } from '../../../i18n/selectors'
import { ListHeader } from '../../../kit/ListHeader'
import { ListRow } from '../../../kit/ListRow'
import type { Id } from '../../../route/records'
import { bind } from '../../../store/bind'

/** What concerns one customer. */
interface TransactionGroup<Detail> {
  readonly mainInfo: string
  readonly secondaryInfo: string
  readonly locationId?: Id
  readonly transactionDetailList: readonly Detail[]
  readonly totalAmount: number
}

interface TransactionListConfig<Detail>
  extends Pick<Parameters<typeof createSearchList<TransactionGroup<Detail>>>[0], 'selectors' | 'actions'> {
  readonly columns: readonly TextKey[]
  /** Over the details of each customer. */
  readonly caption?: TextKey
  readonly renderDetail: (detail: Detail, formatAmount: (amount: number) => string) => ReactNode
}

function Columns({ columns }: { readonly columns: readonly TextKey[] }) {
  const { formatMessage } = useIntl()
  return <ListHeader columns={columns.map(id => formatMessage({ id }))} />
}

/** Makes a list of what customers along the route owe or have borrowed. */
export function createTransactionList<Detail>(config: TransactionListConfig<Detail>) {
  const { selectors, actions, columns, caption, renderDetail } = config
  const Row = bind({ currency: getCurrency })<{ readonly group: TransactionGroup<Detail> }>(
    ({ group, currency }) => {
      const { formatNumber } = useIntl()
      const formatAmount = (amount: number) => formatNumber(amount, { style: 'currency', currency })
      return (
        <ListRow
          title={group.mainInfo}
          subtitle={group.secondaryInfo}
          right={formatAmount(group.totalAmount)}
        >
          {caption && <Columns columns={[caption]} />}
          {group.transactionDetailList.map(detail => renderDetail(detail, formatAmount))}
        </ListRow>
      )
    },
  )
  return createSearchList<TransactionGroup<Detail>>({
    selectors,
    actions,
    header: <Columns columns={columns} />,
    getKey: ({ locationId = 0 }) => locationId,
    renderRow: group => <Row group={group} />,
    rowHeight: 200,
    gap: 8,
  })
}
