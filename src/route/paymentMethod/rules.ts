import type { Id, OrderPaymentRecord, Table } from '../../server/records'
import type { Entity } from '../../server/schemas'
import { add, roundAmount, subtract } from '../../util/decimal'
import { applyConsolidationSign } from '../rules/billingRules'

/** Longest text of a returned amount, with its two decimals. */
export const AMOUNT_RECEIVED_MAX_LENGTH = 15
/** Payment totals are kept by the method's key, or by its id. */
export const TYPE = 'type'
export const ID = 'Id'

type PaymentMethod = Entity<'paymentMethods'>

interface PaidOrder {
  readonly id: Id
  readonly paymentMethod?: Id
  readonly consolidationType?: string
  readonly totalPrice?: number
}

/** Totals that orders will have once an edit of theirs is accepted. */
type NewPrices = Table<{ readonly newOrderTotalPrice?: number }>

/** The most that each method may take, by its id. */
export type PaymentLimits = Table<number>

export interface PossibleMethodsOfOrder {
  readonly id: Id
  readonly consolidationType?: string
  /** Ids, the order's own method first. */
  readonly possiblePaymentMethods: readonly Id[]
  readonly totalPrice: number
}

/**
 * How each order may be paid: with its own method, and with those that the location accepts, or else those to which
 * its own may be changed. Orders that can't be paid at all are left out.
 */
export const possiblePaymentMethods = (
  orders: Iterable<PaidOrder>,
  methods: Table<PaymentMethod>,
  locationMethods: PaymentLimits,
  newPrices: NewPrices = {},
): readonly PossibleMethodsOfOrder[] => {
  const accepted = Object.keys(locationMethods).map(Number)
  return [...orders].flatMap(({ id, paymentMethod, consolidationType, totalPrice = 0 }) => {
    const own = paymentMethod === undefined ? [] : [paymentMethod]
    const others = accepted.length > 0 ? accepted : (methods[paymentMethod ?? '']?.paymentMethodsTo ?? [])
    const possible = [...new Set([...own, ...others])]
    if (possible.length === 0) return []
    return {
      id,
      consolidationType,
      possiblePaymentMethods: possible,
      totalPrice: newPrices[id]?.newOrderTotalPrice ?? totalPrice,
    }
  })
}

/** What the location allows for a method, or else the total of the orders that may be paid with it. */
export function maxAmountPerPaymentMethod(
  orders: readonly PossibleMethodsOfOrder[],
  locationMethods: PaymentLimits,
): PaymentLimits {
  const totals: Record<string, number> = {}
  for (const { possiblePaymentMethods, totalPrice } of orders) {
    for (const id of possiblePaymentMethods) totals[id] = locationMethods[id] ?? add(totals[id], totalPrice)
  }
  return totals
}

interface InitialPayments {
  readonly totalAmount: number
  readonly orderPayments: readonly OrderPaymentRecord[]
}

/**
 * One payment for each method of the orders. What the customer gets back, by method in `credits`, is taken off the
 * payment with the same method, or else off the first that's large enough.
 */
export function getPaymentsOfOrders(
  orders: Iterable<PaidOrder>,
  methods: Table<PaymentMethod>,
  credits: Table<number>,
  newPrices: NewPrices = {},
): InitialPayments {
  const amounts = new Map<Id, number>()
  const openCredits = { ...credits }
  let total = 0
  for (const { id, paymentMethod, consolidationType, totalPrice = 0 } of orders) {
    let amount = applyConsolidationSign(totalPrice, consolidationType)
    if (paymentMethod !== undefined) {
      const newPrice = newPrices[id]?.newOrderTotalPrice
      if (newPrice !== undefined) amount = newPrice
      else if (!amounts.has(paymentMethod)) {
        amount = subtract(amount, openCredits[paymentMethod])
        delete openCredits[paymentMethod]
      }
      amounts.set(paymentMethod, add(amounts.get(paymentMethod), amount))
    }
    total = add(total, amount)
  }
  const [first] = amounts.keys()
  for (const credit of Object.values(openCredits)) {
    if (credit >= total) continue
    total = subtract(total, credit)
    const firstAmount = first === undefined ? 0 : (amounts.get(first) ?? 0)
    if (first !== undefined && firstAmount > credit) amounts.set(first, subtract(firstAmount, credit))
  }
  return {
    totalAmount: roundAmount(total),
    orderPayments: [...amounts]
      .map(([id, amount], index) => ({ sequence: index + 1, amount, paymentMethod: methods[id] ?? { id } }))
      .filter(({ amount }) => amount > 0),
  }
}

export interface RegisteredPayment {
  readonly paymentId: Id
  readonly paymentDescription?: string
  readonly askPaymentDocument?: string
  readonly amount: number
  readonly bank?: OrderPaymentRecord['bank']
  readonly dueDate?: string
  readonly documentKey?: string
  /** How far the amount is from the most that the method may take. */
  readonly amountEnabled: number
}

/** The payments of all orders of a stop, one for each method; those with a method that nobody may use are left out. */
export function mergeRegisteredPayments(
  payments: Iterable<OrderPaymentRecord>,
  methods: Table<PaymentMethod>,
  limits: PaymentLimits,
): readonly RegisteredPayment[] {
  const merged = new Map<Id, RegisteredPayment>()
  for (const { amount, paymentMethod, bank, dueDate, documentKey } of payments) {
    const limit = limits[paymentMethod?.id ?? '']
    if (!paymentMethod || limit === undefined) continue
    const { description, askPaymentDocument } = methods[paymentMethod.id] ?? paymentMethod
    const total = roundAmount(add(merged.get(paymentMethod.id)?.amount, amount))
    merged.set(paymentMethod.id, {
      paymentId: paymentMethod.id,
      paymentDescription: description,
      askPaymentDocument,
      amount: total,
      bank,
      dueDate,
      documentKey,
      amountEnabled: Math.abs(subtract(limit, total)),
    })
  }
  return [...merged.values()]
}

export const toOrderPayments = (
  registered: readonly RegisteredPayment[],
  methods: Table<PaymentMethod>,
): readonly OrderPaymentRecord[] =>
  registered.map(({ paymentId, amount, bank, dueDate, documentKey }, index) => ({
    sequence: index + 1,
    amount,
    paymentMethod: methods[paymentId] ?? { id: paymentId },
    bank,
    dueDate,
    documentKey,
  }))

export interface OrderPaymentDistribution {
  /** False when there's more money than the orders can take. */
  readonly isAmountValid: boolean
  readonly orders: Table<{
    readonly id: Id
    readonly totalPrice: number
    readonly totalPaid: number
    readonly orderPayments: readonly OrderPaymentRecord[]
  }>
}

/** Orders with the least choice are paid first, then the largest ones. */
const byUrgency = (first: PossibleMethodsOfOrder, second: PossibleMethodsOfOrder): number =>
  first.possiblePaymentMethods.length - second.possiblePaymentMethods.length ||
  second.totalPrice - first.totalPrice

/** Spreads the payments over the orders. One without an amount pays all that it may pay. */
export function distributePayments(
  payments: readonly OrderPaymentRecord[],
  possibleMethods: readonly PossibleMethodsOfOrder[],
): OrderPaymentDistribution {
  const orders: Record<string, OrderPaymentDistribution['orders'][string]> = {}
  let isAmountValid = true
  for (const payment of payments) {
    const methodId = payment.paymentMethod?.id
    const candidates = possibleMethods
      .filter(({ id, possiblePaymentMethods, totalPrice }) => {
        const paid = orders[id]
        return (
          possiblePaymentMethods.some(possible => possible === methodId) &&
          !(paid && paid.totalPaid >= totalPrice)
        )
      })
      .sort(byUrgency)
    if (!payment.amount) {
      for (const { id, totalPrice } of candidates) {
        orders[id] = {
          id,
          totalPrice,
          totalPaid: totalPrice,
          orderPayments: [{ ...payment, amount: totalPrice }],
        }
      }
      continue
    }
    let left = payment.amount
    for (const { id, totalPrice } of candidates) {
      if (left <= 0) break
      const paid = orders[id]
      const share = Math.min(left, subtract(totalPrice, paid?.totalPaid))
      orders[id] = {
        id,
        totalPrice,
        totalPaid: add(paid?.totalPaid, share),
        orderPayments: [...(paid?.orderPayments ?? []), { ...payment, amount: share }],
      }
      left = subtract(left, share)
    }
    if (left > 0) isAmountValid = false
  }
  return { isAmountValid, orders }
}
