import {
  CONSOLIDATION_TYPE,
  evaluateFormula,
  evaluateLineItemTaxFormula,
  getUnitTaxSize,
  withTax,
} from '../../route/rules/billingRules'
import { isNotDelivered } from '../../route/rules/deliveryOutcome'
import { getQuantityInFirstUnit } from '../../route/rules/prices'
import {
  getEntitySizes,
  getFirstActualSize,
  getFirstPlannedSize,
  getFirstPlannedSlot,
  hasDeliverySizes,
  mapSizes,
  SLOTS,
} from '../../route/rules/sizes'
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
const getUnitPrice = ({ plannedPrice, unitPrice }: PricedLineItem, planned: number): number =>
  plannedPrice === 0 ? 0 : unitPrice || divide(plannedPrice, planned)

/**
 * The share of a credit that is asked less: of a discounted line the customer may have to pay as much as before. What came
 * on top is a credit below zero. Where nothing is asked less, the credit is for what came broken, and was paid for.
 */
function getShareAskedLess({ plannedPrice, totalPrice }: PricedLineItem, credit: number, isBroken: boolean) {
  const share = divide(subtract(plannedPrice, totalPrice), credit)
  return Math.min(Math.max(0, isBroken && share <= 0 ? divide(totalPrice, credit) : share), 1)
}

/** Of what's planned in several units each is named, as on bills. */
function getMissingText(lineItem: PricedLineItem, missing: number): string | number {
  const sizes = getEntitySizes(lineItem)
  const isInSeveral = SLOTS.filter(slot => sizes[`plannedSize${slot}`] > 0).length > 1
  const missingSizes = mapSizes(['plannedSize'], (_, slot) =>
    subtract(sizes[`plannedSize${slot}`], sizes[`actualSize${slot}`]),
  )
  return (isInSeveral && getSizesText(missingSizes, lineItem.sku ?? {})) || Math.trunc(missing)
}

const asKept = (item: PricedLineItem): PricedLineItem => ({
  ...item,
  ...mapSizes(['plannedSize'], (_, slot) => item[`actualSize${slot}`]),
  ...mapSizes(['plannedPickupSize'], (_, slot) => item[`actualPickupSize${slot}`]),
  plannedPrice: item.totalPrice,
})

/** What the customer keeps of a sale, and pays for: all of it, unless somebody has counted it once more. */
export const getKept = (sold: readonly PricedLineItem[]): readonly PricedLineItem[] =>
  sold.filter(item => !isNotDelivered(item)).map(item => (getFirstActualSize(item) > 0 ? asKept(item) : item))

/** A line of the order as it stands on the document, and on which of its lists. */
function createRow(lineItem: PricedLineItem, sources: OrderSources, before: Before) {
  const { billingAppliedRule: rule, isNewOrder, order, skusPrices, getAllImplicitSkus } = sources
  const { sku } = lineItem
  const lineItemSize = getFirstPlannedSlot(lineItem)
  const { plannedSize: planned, actualSize: actual, sizeAlias } = lineItemSize
  const quantity = getQuantityInFirstUnit(lineItem)
  const missing = subtract(quantity.planned, quantity.actual)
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
  const unitPrice = getUnitPrice(lineItem, quantity.planned)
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
  // It gives back what is missing. Any other paper says what changed hands, as a delivery note or one for empties does.
  const isCredit = isDelivery && !isNewOrder && rule.consolidation === CONSOLIDATION_TYPE.CREDIT
  const fullPrice = isCredit ? multiply(unitPrice, missing) : (lineItem.totalPrice ?? 0)
  const formulaPrice =
    evaluateLineItemTaxFormula({
      ...names,
      skuPrice,
      unid,
      isImplicitSku,
      isDelivery,
      isReturn: !isDelivery,
    }) ?? fullPrice
  const taxed = withTax(rule, formulaPrice, { ...names, skuPrice: before.skuPrice ?? skuPrice })
  const credit = taxed ? add(taxed.subTotal, taxed.tax) : fullPrice
  // Of an order that was counted as a whole nobody knows the lines.
  const isBroken =
    missing <= 0 && [order, lineItem].some(item => SLOTS.some(slot => item[`damagedSize${slot}`]))
  const share = isCredit ? getShareAskedLess(lineItem, credit, isBroken) : 1
  const [subTotal, ownPrice] = [multiply(formulaPrice, share), multiply(fullPrice, share)]
  const after: Before = { subTotal: add(before.subTotal, subTotal), skuPrice: before.skuPrice ?? skuPrice }

  return {
    after,
    ownPrice,
    isCredit,
    credit,
    isListed: isNewOrder || missing > 0,
    isDelivery,
    quantity: isNewOrder ? getFirstPlannedSize(lineItem) : missing,
    row: {
      id: sku?.id,
      key: sku?.key,
      desc: sku?.description ?? '',
      sizeAliasKey: sizeAlias?.key,
      unid: isNewOrder ? unid : getMissingText(lineItem, missing),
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
