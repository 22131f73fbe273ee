import type { BillingAppliedRule } from '../../../server/operations/documents'
import type { OrderClassRecord } from '../../../server/records'
import { sum } from '../../../util/decimal'
import type { OrderPaymentsChange, PaymentMethod } from '../../paymentMethod/reducer'
import { toWholeCents } from '../../paymentMethod/rules'
import type { DetailLevel } from '../../recordKinds'
import { LINE_ITEM, ORDER, STOP } from '../../recordKinds'
import type { Id, LineItem, Order, Sizes, Table } from '../../records'
import { CONSOLIDATION_TYPE, findBillingAppliedRule, priceLineByRule } from '../../rules/billingRules'
import { isCounted, isCountedOtherwise, isNotDelivered } from '../../rules/deliveryOutcome'
import { getPlannedPrice, getPriceOfPart, getProportionalPrice } from '../../rules/prices'
import { hasReason } from '../../rules/reasonCodes'
import { getCountedKinds, getFirstActualSize, isUnplanned, mapSizes, SLOTS } from '../../rules/sizes'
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
  /** What it costs by what was delivered. Undefined isn't known. */
  readonly totalPrice?: number
  readonly plannedPrice?: number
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

/** What was sold on the road has its price before it has quantities. */
const isSold = (item: Sizes & { readonly isNew?: boolean }) =>
  Boolean(item.isNew) && SLOTS.every(slot => item[`actualSize${slot}`] === undefined)

/** Nothing more will change hands, of a line item or of the order itself. */
function isFinal(
  item: Sizes,
  order: JoinedOrder,
  { isClosed, isLeft, basis: { detailLevel } }: PricedStopParts,
): boolean {
  if (isClosed) return true
  if (isSold(item)) return false
  if (detailLevel === ORDER ? isCounted(order) : hasReason(order.shortReasonCode)) return true
  // Where whole stops are checked, what has no quantities was delivered as planned.
  return isLeft && (detailLevel !== STOP || isNotDelivered(item))
}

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
    /** Whoever has counted a line, the office's rule says what it costs, if there is one. */
    const calculateLineItemTotalPrice = (lineItem: PricedLineItem) => {
      const isByRule = detailLevel === LINE_ITEM && getFirstActualSize(lineItem) > 0
      const price = isByRule
        ? priceLineByRule(rule, { lineItem, order, skusPrices, location: stop.location, paymentMethod })
        : undefined
      return price ?? getProportionalPrice(lineItem, isFinal(lineItem, order, stop))
    }
    const pricedItems = lines.map(({ item, newPrice }): PricedLineItem => {
      const ordered = extend(allDamaged ? withAllDamaged(item) : item, resolveUnits(item, 'Config'), {
        sku: skus[item.sku ?? ''],
        consolidationType: rule?.consolidation ?? CONSOLIDATION_TYPE.DEBIT,
        allDamaged,
        isNew: Boolean(item.isNew || order.newOrder),
        isFromSelfBilling: stop.isFromSelfBilling,
      })
      const lineItem = Object.assign(ordered, { plannedPrice: getPlannedPrice(ordered) })
      return Object.assign(lineItem, { totalPrice: newPrice ?? calculateLineItemTotalPrice(lineItem) })
    })
    const getPriceOfWhole = () => {
      const plannedPrice = sum(pricedItems.map(item => item.plannedPrice))
      return getProportionalPrice({ ...order, plannedPrice, parts: pricedItems }, isFinal(order, order, stop))
    }
    const totalPrice =
      detailLevel === ORDER
        ? (newOrderPrices[index] ?? getPriceOfWhole() ?? 0)
        : sum(pricedItems.map(item => item.totalPrice))
    // On paper, the lines add up to what is asked for the order.
    const lineItems: readonly PricedLineItem[] =
      detailLevel === ORDER && isCountedOtherwise(order) && !isUnplanned(order)
        ? toWholeCents(pricedItems.map(item => extend(item, { totalPrice: getPriceOfPart(item, order) })))
        : pricedItems
    const showPriceZero = rule?.consolidation === CONSOLIDATION_TYPE.NOT_APPLICABLE

    const change = stop.paymentChanges[index]
    const { orderPayments = [] } = change ?? order
    const registeredMethod = orderPayments[0]?.paymentMethod?.id
    // The parts of an order name their methods themselves. Where it has one method, that's for all of it.
    const paid =
      change && !stop.basis.allowsSplit
        ? { paymentMethod: registeredMethod, orderPayments: [] }
        : { paymentMethod: order.paymentMethod ?? registeredMethod }

    const pricedOrder: PricedOrder = extend(order, {
      ...paid,
      consolidationType: rule?.consolidation,
      showPriceZero,
      totalPrice,
      allDamaged,
      isFromSelfBilling: stop.isFromSelfBilling,
      transport: stop.transport,
      changedPaymentMethod: change !== undefined,
      canChangePaymentMethod: !change && (paymentMethod?.paymentMethodsTo ?? []).length > 0,
      paymentDescription: getPaymentLines(
        { orderPayments, ...paid, totalPrice, showPriceZero },
        paymentMethods,
      ),
    })
    return { order: pricedOrder, lineItems }
  })
  return {
    orders: priced.map(({ order }) => order),
    lineItems: priced.flatMap(({ lineItems }) => lineItems),
  }
}
