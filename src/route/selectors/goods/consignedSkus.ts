import { createSelector } from 'reselect'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import { byId } from '../../../server/answers'
import type { SizeAliasConfigs, SkuRecord } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { divide, multiply } from '../../../util/decimal'
import type { ConsignedSkuInWork, Id, LentPackaging, Sizes, Table } from '../../records'
import { getDeliveryStatusLabel } from '../../rules/deliveryOutcome'
import { sumLineItemsBySku } from '../../rules/sizeSums'
import { getFirstPlannedSlot, mapSizes } from '../../rules/sizes'
import { getLocationIdBySelectedStop } from '../places/selectedLocation'
import { getSelectedStopId } from '../stops/selectedStop'
import { extend } from '../tables/extend'
import { getAllPlannedConsignedSkus, getSkusWithPrice } from '../tables/goods'
import type { JoinedConsignedSku } from '../tables/joined'
import { routeField, stopField } from '../tables/read'
import { getResolveUnits } from '../tables/resolveUnits'
import { toSkuRecord } from '../tables/skuRecord'
import { getConsignedSkuCart, getSelectedConsignedSku, isNewSkuLoanConfirmed } from '../tables/stopFields'
import { getRawNewConsignedSkus } from '../tables/tables'
import { getActiveHolderMaterials } from './activeGoods'

/** Packaging that the customer borrows today ("NEW"), or has borrowed before, with what came back of it. */
export interface LoanRow extends JoinedConsignedSku {
  readonly status: 'NEW' | 'EDITED' | 'OK' | ''
  /** The driver has said what came back, if only that nothing did. */
  readonly isRecorded?: boolean
}

const NO_LOANS: Table<LentPackaging> = {}
const getNewConsignedSkusFromSelectedStop = createSelector(
  [
    (state: RootState) => getRawNewConsignedSkus(state)[getSelectedStopId(state)] ?? NO_LOANS,
    getSkusWithPrice,
    getResolveUnits,
  ],
  (loans, skus, resolveUnits): readonly LoanRow[] =>
    Object.values(loans).map(loan =>
      extend(loan, resolveUnits(loan), {
        sku: skus[loan.sku ?? ''],
        status: 'NEW' as const,
        amountReceived: 0,
      }),
    ),
)

function toReturnedLoan(loan: JoinedConsignedSku, recorded: ConsignedSkuInWork | undefined): LoanRow {
  const returned = recorded
    ? { ...loan, ...mapSizes(['actualSize'], (_, slot) => recorded[`actualSize${slot}`]) }
    : loan
  const { plannedSize, actualSize } = getFirstPlannedSlot(returned)
  return {
    ...returned,
    isRecorded: recorded !== undefined,
    status: getDeliveryStatusLabel(returned),
    amountReceived:
      plannedSize > 0 ? divide(multiply(actualSize, loan.amount), plannedSize) : loan.amountReceived,
  }
}

/** New loans have the ids of their SKUs, so an earlier one may have the same: only the status tells them apart. */
export const getSelectedStopConsignedSkus = createSelector(
  [
    getNewConsignedSkusFromSelectedStop,
    getAllPlannedConsignedSkus,
    getLocationIdBySelectedStop,
    stopField('loanConsignedSKUStatusById'),
  ],
  (newLoans, plannedLoans, locationId, recorded): readonly LoanRow[] => {
    // A reload brings back what was lent today.
    const isShownAsNew = ({ newRouteConsignedSku, sku }: JoinedConsignedSku) =>
      newRouteConsignedSku && newLoans.some(loan => loan.sku?.id === sku?.id)
    return [
      ...newLoans,
      ...Object.values(plannedLoans)
        .filter(loan => locationId && loan.location === locationId && !isShownAsNew(loan))
        .map(loan => toReturnedLoan(loan, recorded[loan.id])),
    ]
  },
)
export const hasConsignedSkusInSelectedStop = (state: RootState): boolean =>
  getSelectedStopConsignedSkus(state).length > 0

/** What the driver chose so far, and what is lent already. */
export const getSkusBeingConsignedCart = createSelector(
  [getConsignedSkuCart, getNewConsignedSkusFromSelectedStop],
  (cart, newLoans): Table<ConsignedSkuInWork> => ({
    ...cart,
    ...byId(newLoans.map(loan => extend(loan, { sku: loan.sku && toSkuRecord(loan.sku) }))),
  }),
)

const NOT_IN_CART: Partial<ConsignedSkuInWork> = {}
/** What the cart has of the SKU that is being edited. */
export const getNewSelectedConsignedSku = createSelector(
  [getConsignedSkuCart, getSelectedConsignedSku],
  (cart, { sku, location }): Partial<ConsignedSkuInWork> =>
    Object.values(cart).find(loan => sku && loan.sku?.id === sku.id && loan.location === location) ??
    NOT_IN_CART,
)

/** A row of the page on which packaging is lent: a product, with what the customer gets of it. */
export interface LendingRow {
  readonly id: Id
  readonly sku: SkuRecord & Sizes & SizeAliasConfigs
  readonly inCart?: ConsignedSkuInWork
}
const getLendingRows = createSelector(
  [getActiveHolderMaterials, getConsignedSkuCart, isNewSkuLoanConfirmed],
  (onTruck, cart, isConfirming): readonly LendingRow[] =>
    isConfirming
      ? Object.values(cart).flatMap(inCart => (inCart.sku ? { id: inCart.id, sku: inCart.sku, inCart } : []))
      : sumLineItemsBySku(onTruck).map(sku => ({ id: sku.id, sku: toSkuRecord(sku), inCart: cart[sku.id] })),
)
/** All packaging on the truck, and then, to be confirmed, what was chosen. */
export const loanPackagingPageSelectors = createItemsFilterSelectors(routeField('loanPackagingPage'), {
  getAllItems: getLendingRows,
  fields: [['sku', 'description']],
})
