import { createSelector } from 'reselect'
import { getGlobalConfigSizeAliases, getReasonCodeReasons } from '../../configuration/selectors'
import { TYPE_SELF_BILLING_MISSING } from '../../route/actions/selfBilling'
import { applyConsolidationSign, findBillingAppliedRule, priceByRule } from '../../route/rules/billingRules'
import {
  getAllSkusForBilling,
  getDocumentBillingAppliedRules,
  getSkusPricesForAllSkus,
} from '../../route/selectors'
import type { SelfBilling } from '../../route/selfBilling/reducer'
import type { SelfBillingOrder } from '../../server/operations/orders'
import { groupBy } from '../../util/collections'
import { roundAmount, sum } from '../../util/decimal'
import { randomText } from '../../util/randomText'
import { getSelfBillings } from './entries'

const isMissing = ({ type }: SelfBilling) => type === TYPE_SELF_BILLING_MISSING

/** What was typed, in the fields of its slots. */
function toSizes(entries: readonly SelfBilling[]) {
  const typed = entries.flatMap(entry =>
    [entry.firstValue, entry.secondValue, entry.thirdValue].flatMap(quantity =>
      quantity?.preferredSize
        ? {
            field: `${isMissing(entry) ? 'actualSize' : 'actualPickupSize'}${quantity.preferredSize}`,
            value: quantity.value,
          }
        : [],
    ),
  )
  return Object.fromEntries(
    [...groupBy(typed, ({ field }) => field)].map(([field, same]) => [
      field,
      sum(same.map(({ value }) => value)),
    ]),
  )
}

/** What was recorded, as lines for the office; what it has no rule or no price for has none. */
const getLines = createSelector(
  [
    getSelfBillings,
    getDocumentBillingAppliedRules,
    getReasonCodeReasons,
    getAllSkusForBilling,
    getSkusPricesForAllSkus,
    getGlobalConfigSizeAliases,
  ],
  (billings, billingAppliedRules, reasons, skus, skusPrices, aliases) =>
    Object.values(billings).map(entry => {
      const sku = skus[entry.sku]
      const rule = findBillingAppliedRule({
        billingAppliedRules,
        reasonCode: reasons.find(({ id }) => id === entry.reasonCodeId),
        selfBillingType: isMissing(entry) ? 'bill' : 'credit',
      })
      if (!sku || !rule || !entry.type) return { entry }
      const lineItem = {
        lineItemID: randomText(8),
        size1AliasConfig: aliases[1],
        size2AliasConfig: aliases[2],
        size3AliasConfig: aliases[3],
        sku,
        ...toSizes([entry]),
        [isMissing(entry) ? 'shortReasonCode' : 'overReasonCode']: { id: entry.reasonCodeId },
      }
      const skuPrice = skusPrices[sku.key ?? '']
      const price = priceByRule(rule, { lineItem, sku, skusPrices, skuPrice })
      if (price === undefined) return { entry }
      const totalPrice = roundAmount(applyConsolidationSign(price, rule.consolidation))
      const group = [entry.type, entry.reasonCodeId, sku.skuType?.key ?? ''].join('-')
      return { entry, group, lineItem: { ...lineItem, totalPrice } }
    }),
)

/** The SKUs of what was recorded in vain. */
export const getNotBillableSkus = createSelector([getLines], lines =>
  lines.flatMap(({ entry, lineItem }) => (lineItem ? [] : entry.sku)),
)

/** One for each type, reason and kind of product. */
export const getOrdersToBill = createSelector([getLines], (lines): readonly SelfBillingOrder[] => {
  const billable = lines.flatMap(line => (line.lineItem ? line : []))
  return [...groupBy(billable, ({ group }) => group).values()].map(same => ({
    newOrder: true,
    number: randomText(10),
    selfBillingType: same[0]?.entry.type ?? '',
    ...toSizes(same.map(({ entry }) => entry)),
    lineItems: same.map(({ lineItem }) => lineItem),
  }))
})
