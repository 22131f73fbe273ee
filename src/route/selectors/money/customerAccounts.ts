import { createSelector } from 'reselect'
import * as driver from '../../../driver/selectors'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { RootState } from '../../../store/state'
import { getToday } from '../../../ui/today'
import { groupBy, sortByKey } from '../../../util/collections'
import { sum } from '../../../util/decimal'
import type { Id, Location, Table } from '../../records'
import { getSkuKey, getSkuTitle } from '../orders/titles'
import { getAllPlannedConsignedSkus } from '../tables/goods'
import type { JoinedConsignedSku } from '../tables/joined'
import { routeField } from '../tables/read'
import { getAllDriverPendingBalances, getAllLocationPendingPayments, getRawLocations } from '../tables/tables'
import { type Invoice, toInvoice } from './invoices'

/** Whoever they belong to: of several drivers one may owe something. */
export const hasPendingBalances = (state: RootState): boolean =>
  Object.keys(getAllDriverPendingBalances(state)).length > 0
/** One summary, also when the driver owes nothing. */
export const getDriverBalanceData = createSelector(
  [getAllDriverPendingBalances, driver.getId],
  (balances, driverId) => {
    const own = Object.values(balances).filter(({ driver }) => driver && driver === driverId)
    return [
      {
        id: 1,
        financialTransactions: own.map(({ id, description, amount }) => ({ id, description, amount })),
        totalAmount: sum(own.map(({ amount }) => amount)),
      },
    ]
  },
)

/** What one customer owes, or has borrowed. */
interface TransactionListGroup<Detail> {
  readonly mainInfo: string
  readonly secondaryInfo: string
  readonly locationId?: Id
  readonly transactionDetailList: readonly Detail[]
  readonly totalAmount: number
}

interface Transaction {
  readonly location?: Id
  readonly amount?: number
}

function groupByLocation<Item extends Transaction, Detail>(
  items: Table<Item>,
  locations: Table<Location>,
  toDetail: (item: Item) => Detail,
): readonly TransactionListGroup<Detail>[] {
  const groups = [...groupBy(Object.values(items), ({ location }) => location)]
  return sortByKey(groups, ([locationId]) => locationId ?? 0).map(([locationId, group]) => {
    const { description, key = '', addressLine1, zipCode } = locations[locationId ?? ''] ?? {}
    return {
      mainInfo: description ?? key,
      secondaryInfo: [key, addressLine1, zipCode].filter(Boolean).join(' - '),
      locationId,
      transactionDetailList: group.map(toDetail),
      totalAmount: sum(group.map(({ amount }) => amount)),
    }
  })
}

export const hasPendingPayments = (state: RootState): boolean =>
  Object.keys(getAllLocationPendingPayments(state)).length > 0
export const getPendingPaymentsData = createSelector(
  [getAllLocationPendingPayments, getRawLocations, getToday],
  (payments, locations, today): readonly TransactionListGroup<Invoice>[] =>
    groupByLocation(payments, locations, payment => toInvoice(payment, today)),
)
export const pendingPaymentsTabSelectors = createItemsFilterSelectors(routeField('pendingPaymentsTab'), {
  getAllItems: getPendingPaymentsData,
  fields: ['mainInfo', 'secondaryInfo'],
})

const toLoanRow = (loan: JoinedConsignedSku) => ({
  id: loan.id,
  entity: loan,
  normalTitle: getSkuKey(loan.sku),
  description: getSkuTitle(loan.sku),
  dateConsigned: loan.dateConsigned ?? '',
  amount: loan.amount,
})
export const hasConsignedSku = (state: RootState): boolean =>
  Object.keys(getAllPlannedConsignedSkus(state)).length > 0
const getConsignedSkuData = createSelector(
  [getAllPlannedConsignedSkus, getRawLocations],
  (loans, locations): readonly TransactionListGroup<ReturnType<typeof toLoanRow>>[] =>
    groupByLocation(loans, locations, toLoanRow),
)
export const loanManagementTabSelectors = createItemsFilterSelectors(routeField('loanManagementTab'), {
  getAllItems: getConsignedSkuData,
  fields: ['mainInfo', 'secondaryInfo'],
})
