import { evaluateFormula, evaluateLineItemTaxFormula, getUnitTaxSize } from '../../route/rules/billingRules'
import { getPlannedPrice } from '../../route/rules/prices'
import { getFirstPlannedSize, getFirstPlannedSlot, hasDeliverySizes } from '../../route/rules/sizes'
import { getSizesText } from '../../route/rules/units'
import type { PricedLineItem } from '../../route/selectors/orders/priceStop'
import type { SkuPrice } from '../../route/skuPrices'
import { add, divide, multiply, subtract } from '../../util/decimal'
import type { OrderSources } from './sources'
import { toAmountText } from './totals'

/** What the lines before have come to. */
interface Before {
  readonly subTotal: number
  /** Of the first that has one. */
  readonly skuPrice?: SkuPrice
}

/** By the order itself, where the office's formula finds no price for the product: that's never 0. A gift is. */
function getUnitPrice(lineItem: PricedLineItem, planned: number): number {
  const plannedPrice = getPlannedPrice(lineItem)
  return plannedPrice === 0 ? 0 : lineItem.unitPrice || divide(plannedPrice, planned)
}

/** A line of the order as it stands on the document, and on which of its lists. */
function createRow(lineItem: PricedLineItem, sources: OrderSources, before: Before) {
  const { billingAppliedRule: rule, isNewOrder, skusPrices, getAllImplicitSkus } = sources
  const { sku } = lineItem
  const lineItemSize = getFirstPlannedSlot(lineItem)
  const { plannedSize: planned, actualSize: actual, sizeAlias } = lineItemSize
  const missing = subtract(planned, actual)
  const unid = isNewOrder ? getSizesText(lineItem, sku ?? {}) : missing
  const isDelivery = hasDeliverySizes(lineItem)
  const isImplicitSku = String(sku?.id) in getAllImplicitSkus

  const names = {
    ...sources,
    prevSubTotalItem: before.subTotal,
    skuPrice: before.skuPrice,
    lineItem,
    sku,
    unitTaxSize: getUnitTaxSize(lineItem),
  }
  const unitPrice = getUnitPrice(lineItem, planned)
  const price = evaluateFormula(rule, 'lineItemUnitPrice', names) ?? (rule.lineItemUnitPrice ? unitPrice : 0)
  const discount = evaluateFormula(rule, 'lineItemDiscountFormula', {
    ...names,
    price,
    lineItemSize,
    planned,
    actual,
    unid,
  })
  const skuPrice = skusPrices[sku?.key ?? '']
  const subTotal =
    evaluateLineItemTaxFormula({
      ...names,
      skuPrice,
      unid,
      isImplicitSku,
      isDelivery,
      isReturn: !isDelivery,
    }) ?? multiply(unitPrice, isNewOrder ? planned : missing)
  const after: Before = { subTotal: add(before.subTotal, subTotal), skuPrice: before.skuPrice ?? skuPrice }

  return {
    after,
    isListed: isNewOrder || missing > 0,
    isDelivery,
    quantity: isNewOrder ? getFirstPlannedSize(lineItem) : missing,
    row: {
      id: sku?.id,
      key: sku?.key,
      desc: sku?.description ?? '',
      sizeAliasKey: sizeAlias?.key,
      unid: typeof unid === 'number' ? Math.trunc(unid) : unid,
      price: toAmountText(price),
      subTotal: toAmountText(subTotal),
      subTotalItemAccumulated: toAmountText(after.subTotal),
      brute: isNewOrder ? '' : toAmountText(multiply(price, missing)),
      discount: discount ? toAmountText(discount) : '',
      isImplicitSku,
      totalPrice: lineItem.totalPrice ?? 0,
      sku,
      lineItem,
      firstActualSize: actual,
    },
  }
}

export function createRows(lineItems: readonly PricedLineItem[], sources: OrderSources) {
  const rows: ReturnType<typeof createRow>[] = []
  for (const lineItem of lineItems) {
    rows.push(createRow(lineItem, sources, rows.at(-1)?.after ?? { subTotal: 0 }))
  }
  return rows
}
