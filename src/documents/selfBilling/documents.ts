import { createSelector } from 'reselect'
import { getReasonCodeReasons } from '../../configuration/selectors'
import { getLocation } from '../../driver/selectors'
import {
  evaluateFormula,
  evaluateLineItemTaxFormula,
  findBillingAppliedRule,
  withTax,
} from '../../route/rules/billingRules'
import { getFirstPlannedSize } from '../../route/rules/sizes'
import { getSizesText } from '../../route/rules/units'
import {
  getDocumentBillingAppliedRules,
  getSelfBillingLineItems,
  getSelfBillingOrders,
  getSkusPricesForAllSkus,
} from '../../route/selectors'
import type { RootState } from '../../store/state'
import { groupBy } from '../../util/collections'
import { sum } from '../../util/decimal'
import { getTotals, toAmountText } from '../invoices/totals'
import type { ListedDocument } from '../printing/DocumentListPage'

const getSelfBillingOrdersForDocuments = createSelector(
  [getSelfBillingOrders, getSelfBillingLineItems],
  (orders, allLineItems) => {
    const byOrder = groupBy(allLineItems, ({ orderId }) => orderId)
    return orders.map(order => {
      const lineItems = byOrder.get(order.id) ?? []
      const overId = lineItems[0]?.overReasonCode?.id
      return {
        order,
        lineItems,
        reasonCodeId: overId ?? lineItems[0]?.shortReasonCode?.id,
        selfBillingType: overId === undefined ? 'bill' : 'credit',
      }
    })
  },
)

/** What is missing on the truck, or left over, as bills and credits to print. */
export const generateSelfBillingDocuments = createSelector(
  [
    getSelfBillingOrdersForDocuments,
    getDocumentBillingAppliedRules,
    getReasonCodeReasons,
    getSkusPricesForAllSkus,
    getLocation,
  ],
  (orders, billingAppliedRules, reasons, skusPrices, location): readonly ListedDocument[] =>
    orders.flatMap(({ order, lineItems, reasonCodeId, selfBillingType }) => {
      const rule = findBillingAppliedRule({
        billingAppliedRules,
        reasonCode: reasons.find(reason => reason.id === reasonCodeId),
        selfBillingType,
      })
      const template = rule?.template?.value ? rule.template : rule?.templates?.[0]
      if (!template?.value) return []

      const rows = lineItems.map(lineItem => {
        const { sku } = lineItem
        const skuPrice = skusPrices[sku?.key ?? '']
        const names = { lineItem, sku, skusPrices, skuPrice }
        const subTotal = evaluateLineItemTaxFormula({ ...names, billingAppliedRule: rule })
        return {
          skuPrice,
          subTotal,
          row: {
            id: sku?.id,
            key: sku?.key,
            desc: sku?.description ?? '',
            unid: getSizesText(lineItem, sku ?? {}, 'actual'),
            price: toAmountText(evaluateFormula(rule, 'lineItemUnitPrice', names)),
            subTotal: toAmountText(subTotal),
            brute: toAmountText(subTotal),
            discount: '',
          },
        }
      })
      // Paper with a wrong total is worse than none.
      if (rows.some(({ subTotal }) => subTotal === undefined)) return []

      const subTotalOrder = sum(rows.map(({ subTotal }) => subTotal))
      const data = {
        id: order.id,
        key: order.key,
        order,
        reasonCodeId,
        formId: '',
        locationAddress: location.addressLine1 ?? '',
        locationKey: location.key ?? '',
        locationDescription: location.description ?? '',
        taxId: location.taxID ?? '',
        taxType: location.taxType ?? '',
        skuList: rows.map(({ row }) => row),
        orderClassId: selfBillingType === 'bill' ? 'DEBIT' : 'CREDIT',
        totalProduct: sum(lineItems.map(lineItem => getFirstPlannedSize(lineItem))),
        type: 'cargoBilling',
        name: selfBillingType,
        documentName: template.description ?? '',
      }
      const skuPrice = rows.find(each => each.skuPrice)?.skuPrice
      const price = withTax(rule, subTotalOrder, { result: data, skuPrice })
      if (!price) return []
      const totals = getTotals(price.subTotal, price.tax)
      return { template: template.value, data: { ...data, ...totals, appliedTax: 22 } }
    }),
)
export const hasSelfBillingDocuments = (state: RootState): boolean =>
  generateSelfBillingDocuments(state).length > 0
