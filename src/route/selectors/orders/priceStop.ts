import type { BillingAppliedRule } from '../../../server/operations/documents'
import type { OrderClassRecord } from '../../../server/records'
import { sum } from '../../../util/decimal'
import type { OrderPaymentsChange, PaymentMethod } from '../../paymentMethod/reducer'
import type { DetailLevel } from '../../recordKinds'
import { LINE_ITEM, ORDER, STOP } from '../../recordKinds'
import type { Id, LineItem, Order, Ref, Table } from '../../records'
import { CONSOLIDATION_TYPE, findBillingAppliedRule, priceLineByRule } from '../../rules/billingRules'
import { isNotDelivered } from '../../rules/deliveryOutcome'
import { getPlannedPrice, getProportionalPrice, type PricedItem } from '../../rules/prices'
import { getCountedKinds, getFirstActualSize, mapSizes, SLOTS } from '../../rules/sizes'
import type { SkuPrice } from '../../skuPrices'
import { extend } from '../tables/extend'
import type { JoinedLineItem, JoinedLocation, JoinedOrder, SkuWithPrice } from '../tables/joined'
import type { ResolveUnits } from '../tables/resolveUnits'
import { getPaymentLines, type PaymentLine } from './paymentLines'

/** An order of an active stop, with what it costs by what was delivered. */
export interface PricedOrder extends JoinedOrder {
  /** Of the billing rule that applies; without one the order is a debit. */
  readonly consolidationType?: string
  /** The rule says that it's neither charged nor paid back. */
  readonly showPriceZero: boolean
  readonly totalPrice: number
  /** The total was computed anew after the delivery. */
  readonly priceCalculated: boolean
  /** Whatever is delivered of it counts as damaged. */
  readonly allDamaged: boolean
  readonly isFromSelfBilling: boolean
  readonly transport?: Id
  /** The driver split the payment. */
  readonly changedPaymentMethod: boolean
  readonly canChangePaymentMethod: boolean
  readonly paymentDescription: readonly PaymentLine[]
}

export interface PricedLineItem extends JoinedLineItem {
  readonly priceCalculated: boolean
  readonly consolidationType: string
  /** Whatever is delivered of it counts as damaged. */
  readonly allDamaged: boolean
  readonly isNew: boolean
  /** Nobody got it: it was missing on the truck, or left over there. */
  readonly isFromSelfBilling?: boolean
}

interface PricedStop {
  readonly orders: readonly PricedOrder[]
  readonly lineItems: readonly PricedLineItem[]
}

/** What the prices of all stops rest on. */
export interface PriceBasis {
  readonly billingAppliedRules: readonly BillingAppliedRule[]
  readonly paymentMethods: Table<PaymentMethod>
  readonly orderClasses: Table<OrderClassRecord>
  readonly skus: Table<SkuWithPrice>
  /** By the keys of the SKUs. */
  readonly skusPrices: Table<SkuPrice>
  readonly resolveUnits: ResolveUnits
  /** An order may be paid with several methods. Otherwise a change of the driver's is another method for all of it. */
  readonly allowsSplit?: boolean
  /** Of what the quantities are recorded. */
  readonly detailLevel: DetailLevel
}

export interface PricedStopParts {
  readonly id: Id
  readonly transport?: Id
  readonly location?: JoinedLocation
  readonly isFromSelfBilling: boolean
  /** Canceled, undeliverable, or to be brought later: only what was delivered before is charged. */
  readonly isClosed: boolean
  /** The driver has left: nothing more will change hands. */
  readonly isLeft: boolean
  readonly orders: readonly Order[]
  readonly lineItems: readonly LineItem[]
  /** For each order its total, where it was computed anew, and its payments, where the driver changed them. */
  readonly newOrderPrices: readonly (number | undefined)[]
  readonly paymentChanges: readonly (OrderPaymentsChange | undefined)[]
  /** For each line item the same. */
  readonly newLineItemPrices: readonly (number | undefined)[]
  readonly basis: PriceBasis
}

export const hasReason = (reason: Partial<Ref> | undefined): boolean => reason?.id !== undefined

/** Until quantities are recorded, an order costs what was planned. */
function getOrderPrice(
  order: PricedItem,
  lineItems: readonly PricedLineItem[],
  { isClosed, isLeft, basis: { detailLevel } }: PricedStopParts,
): number {
  /** Where whole stops are checked, what has no quantities was delivered as planned. */
  const isFinal = (item: PricedItem) =>
    isClosed || (isLeft && (detailLevel !== STOP || isNotDelivered(item))) || hasReason(order.shortReasonCode)
  const whole = {
    ...order,
    parts: lineItems,
    priceCalculated: lineItems.length > 0 && lineItems.every(({ priceCalculated }) => priceCalculated),
  }
  const items: readonly PricedItem[] = detailLevel === ORDER ? [whole] : lineItems
  return sum(items.map(item => getProportionalPrice(item, { isFinal: isFinal(item) })))
}

/** Sold on the road it has its price before it has quantities. */
const isSold = (item: LineItem) =>
  Boolean(item.isNew) && SLOTS.every(slot => item[`actualSize${slot}`] === undefined)

/** The office may only know how much it was. */
function withAllDamaged(item: LineItem): LineItem {
  const { actual } = getCountedKinds(item)
  return { ...item, ...mapSizes(['damagedSize'], (_, slot) => item[`${actual}${slot}`]) }
}

/** Whatever was agreed on before a stop was given up is void. */
const NO_NEW_PRICES = { newOrderPrices: [], newLineItemPrices: [] }

export function priceStop(stop: PricedStopParts): PricedStop {
  const { billingAppliedRules, paymentMethods, orderClasses, skus, skusPrices, resolveUnits, detailLevel } =
    stop.basis
  const { newOrderPrices, newLineItemPrices } = stop.isClosed ? NO_NEW_PRICES : stop
  const allOrdersOfStop = stop.orders.map(
    (order): JoinedOrder =>
      extend(order, resolveUnits(order, 'Config'), {
        stopId: stop.id,
        orderClass: orderClasses[order.orderClass?.id ?? ''] ?? order.orderClass,
      }),
  )
  const linesById = new Map(
    stop.lineItems.map((item, index) => [item.id, { item, newPrice: newLineItemPrices[index] }]),
  )

  const priced = allOrdersOfStop.map((order, index) => {
    const lines = (order.lineItems ?? []).flatMap(id => linesById.get(id) ?? [])
    const paymentMethod = paymentMethods[order.paymentMethod ?? '']
    const rule = findBillingAppliedRule({
      billingAppliedRules,
      orderClass: order.orderClass,
      isNewOrder: order.newOrder ?? false,
      allOrdersOfStop,
      order,
      paymentMethod,
    })
    const { allDamaged = false } = order.orderClass ?? {}
    const pricedItems = lines.map(({ item, newPrice }): PricedLineItem => {
      const sku = skus[item.sku ?? '']
      const goods = allDamaged ? withAllDamaged(item) : item
      const lineItem: PricedLineItem = extend(goods, resolveUnits(item, 'Config'), {
        sku,
        totalPrice: newPrice ?? item.totalPrice ?? getPlannedPrice({ ...item, sku }),
        priceCalculated: newPrice !== undefined || (isSold(item) && !stop.isClosed),
        consolidationType: rule?.consolidation ?? CONSOLIDATION_TYPE.DEBIT,
        allDamaged,
        isNew: Boolean(item.isNew || order.newOrder),
        isFromSelfBilling: stop.isFromSelfBilling,
      })
      // Another phone has counted it, or another app: it costs the same as if it had been counted here.
      const isCountedElsewhere =
        !lineItem.priceCalculated &&
        !order.newOrder &&
        detailLevel === LINE_ITEM &&
        getFirstActualSize(item) > 0
      const totalPrice = isCountedElsewhere
        ? priceLineByRule(rule, { lineItem, order, skusPrices, location: stop.location, paymentMethod })
        : undefined
      return totalPrice === undefined ? lineItem : { ...lineItem, totalPrice, priceCalculated: true }
    })
    const newPrice = newOrderPrices[index]
    // Lines may change after one of them got a new price, and with them what they cost together.
    const isSumOfLines = detailLevel !== ORDER && lines.some(line => line.newPrice !== undefined)
    const totalPrice = (isSumOfLines ? undefined : newPrice) ?? getOrderPrice(order, pricedItems, stop)
    const showPriceZero = rule?.consolidation === CONSOLIDATION_TYPE.NOT_APPLICABLE
    const change = stop.paymentChanges[index]

    const [registered] = change?.orderPayments ?? order.orderPayments ?? []
    const registeredMethod = registered?.paymentMethod?.id
    const changedMethod =
      change && !stop.basis.allowsSplit
        ? { paymentMethod: registeredMethod, orderPayments: [] }
        : { paymentMethod: order.paymentMethod ?? registeredMethod }

    const pricedOrder: PricedOrder = extend(order, {
      ...changedMethod,
      consolidationType: rule?.consolidation,
      showPriceZero,
      totalPrice,
      priceCalculated: newPrice !== undefined,
      allDamaged,
      isFromSelfBilling: stop.isFromSelfBilling,
      transport: stop.transport,
      changedPaymentMethod: change !== undefined,
      canChangePaymentMethod: !change && (paymentMethod?.paymentMethodsTo ?? []).length > 0,
      // The parts of an order name their methods themselves. Where it has one method, that's for all of it.
      paymentDescription: getPaymentLines(
        {
          ...(change && stop.basis.allowsSplit ? change : { ...order, ...changedMethod }),
          totalPrice,
          showPriceZero,
        },
        paymentMethods,
      ),
    })
    return { order: pricedOrder, lineItems: pricedItems }
  })
  return {
    orders: priced.map(({ order }) => order),
    lineItems: priced.flatMap(({ lineItems }) => lineItems),
  }
}
