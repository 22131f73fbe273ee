import { createSelector } from 'reselect'
import { REASON_CODE_TYPE_SELF_BILLING } from '../../configuration/constants'
import { getReasonCodeReasons } from '../../configuration/selectors'
import { createItemsFilterSelectors } from '../../fragments/itemsFilter'
import { TYPE_SELF_BILLING_EXCEEDING, TYPE_SELF_BILLING_MISSING } from '../../route/actions/selfBilling'
import type { Sku } from '../../route/records'
import type { StockSizes } from '../../route/rules/sizes'
import { hasAnyUnit } from '../../route/rules/units'
import {
  getAllSkusForBilling,
  getNotPlannedSkus,
  getRawSkus,
  getSelfBillingStopType,
  getSkusPricesForAllSkus,
  getStockFromActiveLineItems,
} from '../../route/selectors'
import type { SelfBilling, SelfBillingState } from '../../route/selfBilling/reducer'
import type { Id } from '../../server/records'
import type { RootState } from '../../store/state'
import { groupBy, sortByKey } from '../../util/collections'

const field =
  <Field extends keyof SelfBillingState>(name: Field) =>
  ({ route }: RootState): SelfBillingState[Field] =>
    route.selfBilling[name]

export const getSelfBillings = field('selfBillings')
const getSelfBillingActive = field('selfBillingActive')
export const getTypeSelfBillingChanged = field('typeSelfBillingChanged')
export const getSelfBillingReasonCodeSelected = field('selfBillingReasonCodeSelected')
export const getUnansweredSelfBillingStop = field('unansweredStop')

export const hasCargoBillingInStopTypes = (state: RootState): boolean =>
  getSelfBillingStopType(state) !== undefined

/** By slot, as those that stand in the dialog. */
export const getQuantities = ({ firstValue, secondValue, thirdValue }: Partial<SelfBilling>) =>
  [firstValue, secondValue, thirdValue].map(typed => typed?.value ?? 0)
export const getEnteredQuantities = createSelector(
  [field('firstValueChanged'), field('secondValueChanged'), field('thirdValueChanged')],
  (firstValue, secondValue, thirdValue) => getQuantities({ firstValue, secondValue, thirdValue }),
)

/** A product with what the truck has of it, and what the driver says of it. */
export interface BillingRow {
  readonly skuId: Id
  readonly skuKey?: string
  readonly skuDescription?: string
  readonly isPlannedForRoute: boolean
  readonly sku: Sku
  readonly stock?: StockSizes
  readonly billing?: SelfBilling
}

/** The same as on the page of the stock: also the empties that came back for what was delivered. */
const getStockBySku = createSelector(
  [getStockFromActiveLineItems],
  stock => new Map(stock.map(entry => [entry.id, entry])),
)

const getAllBillings = createSelector(
  [getRawSkus, getNotPlannedSkus, getSelfBillings, getStockBySku],
  (planned, others, billings, stock): readonly BillingRow[] => {
    const toRow = (sku: Sku, isPlannedForRoute: boolean): BillingRow => ({
      skuId: sku.id,
      skuKey: sku.key,
      skuDescription: sku.description,
      isPlannedForRoute,
      sku,
      stock: stock.get(sku.id),
      billing: billings[sku.id],
    })
    const rows = [
      ...Object.values(planned).map(sku => toRow(sku, true)),
      // Of what was only to be sold, or came back, something may be missing, too.
      ...Object.values(others)
        .filter(hasAnyUnit)
        .map(sku => toRow(sku, stock.has(sku.id))),
    ]
    return sortByKey([...new Map(rows.map(row => [row.skuId, row])).values()], ({ skuKey }) => skuKey ?? '')
  },
)
export const getAllBillingsSelectors = createItemsFilterSelectors(field('allBillings'), {
  getAllItems: getAllBillings,
  fields: ['skuDescription', 'skuKey'],
})
export const getAllBillingsPlannedForRoute = createSelector(
  [getAllBillingsSelectors.getFilteredItems],
  rows => rows.filter(({ isPlannedForRoute }) => isPlannedForRoute),
)
/** What has no price can't be billed. */
export const getAllBillingsNotPlannedForRoute = createSelector(
  [getAllBillingsSelectors.getFilteredItems, getSkusPricesForAllSkus],
  (rows, prices) =>
    rows.filter(({ isPlannedForRoute, skuKey }) => !isPlannedForRoute && prices[skuKey ?? '']),
)

/** The row that the driver edits. */
export const getSelfBilling = (state: RootState): BillingRow | undefined =>
  getAllBillings(state).find(({ skuId }) => skuId === getSelfBillingActive(state)?.id)

export const getSelfBillingReasonCode = createSelector(
  [getReasonCodeReasons, getTypeSelfBillingChanged],
  (reasons, type) =>
    reasons
      .filter(
        ({ reasonCodeType, shorts, over }) =>
          reasonCodeType === REASON_CODE_TYPE_SELF_BILLING &&
          ((type === TYPE_SELF_BILLING_MISSING && shorts) || (type === TYPE_SELF_BILLING_EXCEEDING && over)),
      )
      .map(({ id, description = '' }) => ({ value: id, label: description })),
)

/** What was recorded, by its type. */
export const getSelfBillingSummary = createSelector(
  [getSelfBillings, getAllSkusForBilling],
  (billings, skus) =>
    [...groupBy(Object.values(billings), ({ type }) => type)].map(([type, entries]) => ({
      type,
      rows: sortByKey(entries, ({ sku }) => sku).map(entry => ({
        skuId: entry.sku,
        skuKey: skus[entry.sku]?.key,
        skuDescription: skus[entry.sku]?.description,
        amount: getQuantities(entry).join('/'),
      })),
    })),
)
