import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import type { TextKey } from '../../../i18n/messages'
import { getCurrency } from '../../../i18n/selectors'
import { ListHeader } from '../../../kit/ListHeader'
import { ListRow } from '../../../kit/ListRow'
import { SearchList } from '../../../kit/SearchList'
import type { pendingPaymentsTabActions } from '../../../route/actions'
import type { Id } from '../../../route/records'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'

/** What concerns one customer. */
interface TransactionGroup<Detail> {
  readonly mainInfo: string
  readonly secondaryInfo: string
  readonly locationId?: Id
  readonly transactionDetailList: readonly Detail[]
  readonly totalAmount: number
}

interface TransactionListConfig<Detail> {
  readonly actions: Pick<typeof pendingPaymentsTabActions, 'filter'>
  readonly selectors: {
    readonly getFilter: (state: RootState) => string
    readonly getFilteredItems: (state: RootState) => readonly TransactionGroup<Detail>[]
  }
  readonly columns: readonly TextKey[]
  readonly renderDetail: (detail: Detail, formatAmount: (amount: number) => string) => ReactNode
}

/** Makes a list of what customers along the route owe or have borrowed. */
export const createTransactionList = <Detail,>({
  actions,
  selectors,
  columns,
  renderDetail,
}: TransactionListConfig<Detail>) =>
  bind(
    { filter: selectors.getFilter, groups: selectors.getFilteredItems, currency: getCurrency },
    { search: actions.filter },
  )(({ filter, groups, currency, search }) => {
    const { formatMessage, formatNumber } = useIntl()
    const formatAmount = (amount: number) => formatNumber(amount, { style: 'currency', currency })
    return (
      <SearchList
        search={{
          value: filter,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: search,
        }}
        header={<ListHeader columns={columns.map(id => formatMessage({ id }))} />}
        rows={groups}
        getKey={({ locationId = 0 }) => locationId}
        rowHeight={200}
        gap={8}
        emptyText={formatMessage({ id: filter ? 'list.noResults' : 'loader.nothing.found' })}
        renderRow={({ mainInfo, secondaryInfo, totalAmount, transactionDetailList }) => (
          <ListRow title={mainInfo} subtitle={secondaryInfo} right={formatAmount(totalAmount)}>
            {transactionDetailList.map(detail => renderDetail(detail, formatAmount))}
          </ListRow>
        )}
      />
    )
  })
