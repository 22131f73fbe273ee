import { byId } from '../../../server/answers'
import type { BillingAppliedRule } from '../../../server/operations/documents'
import { groupBy, pickByIds } from '../../../util/collections'
import { sum } from '../../../util/decimal'
import type { OrderPaymentsChange, PaymentMethod } from '../../paymentMethod/reducer'
import { toWholeCents } from '../../paymentMethod/rules'
import { LINE_ITEM } from '../../recordKinds'
import type { Id, Table } from '../../records'
import { applyConsolidationSign, CONSOLIDATION_TYPE, findBillingAppliedRule } from '../../rules/billingRules'
import { hasDeliverySizes, hasPickupSizes } from '../../rules/sizes'
import type { PricedLineItem, PricedOrder } from '../orders/priceStop'

/** What is paid with one method. */
export interface PaymentMethodTotal {
  /** The method's key, or its id as long as the method isn't known. */
  readonly key: string
  readonly description?: string
  readonly totalPrice: number
}

/** The orders of each that tell how it's paid. */
type Visits = readonly (readonly PricedOrder[])[]

interface Payments {
  /** What was delivered or picked up. */
  readonly lineItems: readonly PricedLineItem[]
  readonly paymentMethods: Table<PaymentMethod>
  /** By order: how the driver split it. */
  readonly paymentChanges: Table<OrderPaymentsChange>
  readonly detailLevel: string
}

const getAmount = ({ totalPrice = 0, consolidationType }: PricedLineItem): number =>
  applyConsolidationSign(totalPrice, consolidationType)

/** An order's registered payments count, or else its goods with the method that it has. */
export function calculatePaymentMethodAmountFromOrders(
  visits: Visits,
  { lineItems, paymentMethods, paymentChanges, detailLevel }: Payments,
): readonly PaymentMethodTotal[] {
  const itemsById = byId(lineItems)
  const keyOf = (id: Id | undefined) => String(paymentMethods[id ?? '']?.key ?? id ?? '')

  const getParts = (order: PricedOrder): readonly PaymentMethodTotal[] => {
    if (!order.paymentMethod) return []
    // What the driver registered comes after all that the office knew.
    const known = order.orderPayments?.length ? order.orderPayments : undefined
    const registered = paymentChanges[order.id]?.orderPayments ?? known
    if (registered) {
      return registered.map(({ paymentMethod, amount = 0 }) => ({
        key: keyOf(paymentMethod?.id),
        description: paymentMethods[paymentMethod?.id ?? '']?.description ?? paymentMethod?.description,
        totalPrice: amount,
      }))
    }
    const hasGoods = hasDeliverySizes(order) || hasPickupSizes(order)
    const orderPrice = hasGoods ? applyConsolidationSign(order.totalPrice, order.consolidationType) : 0
    return [
      {
        key: keyOf(order.paymentMethod),
        description: paymentMethods[order.paymentMethod]?.description,
        totalPrice:
          detailLevel === LINE_ITEM ? sum(pickByIds(itemsById, order.lineItems).map(getAmount)) : orderPrice,
      },
    ]
  }
  // Each customer pays whole cents, also where the office's totals aren't.
  const parts = visits.flatMap(orders => toWholeCents(orders.flatMap(getParts)))
  return [...groupBy(parts, ({ key }) => key).values()].flatMap(same =>
    same.slice(0, 1).map(first => ({
      ...first,
      totalPrice: sum(same.map(({ totalPrice }) => totalPrice)),
    })),
  )
}

/** What customers pay, and what they get back, as the billing rules have it. */
export function paymentMethodsFromActiveOrdersByType(
  visits: Visits,
  payments: Payments,
  billingAppliedRules: readonly BillingAppliedRule[],
) {
  const itemsOf = groupBy(payments.lineItems, ({ orderId }) => orderId)
  const sideOf = (order: PricedOrder) =>
    findBillingAppliedRule({
      billingAppliedRules,
      order,
      orderClass: order.orderClass,
      items: itemsOf.get(order.id),
    })?.consolidation
  const sides = visits.map(orders => groupBy(orders, sideOf))
  const totalsOf = (consolidation: string) =>
    calculatePaymentMethodAmountFromOrders(
      sides.map(ofVisit => ofVisit.get(consolidation) ?? []),
      payments,
    )
  return { debit: totalsOf(CONSOLIDATION_TYPE.DEBIT), credit: totalsOf(CONSOLIDATION_TYPE.CREDIT) }
}
