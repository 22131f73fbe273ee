import type { Id, LocationRecord, OrderPaymentRecord, Table } from '../../server/records'
import type { Entity } from '../../server/schemas'
import { groupBy, sortByKey } from '../../util/collections'
import { add, roundAmount, subtract, sum } from '../../util/decimal'

/** Longest text of a returned amount, with its two decimals. */
export const AMOUNT_RECEIVED_MAX_LENGTH = 15
/** How many documents a payment asks for: a bank check has a number, a bank and a due date. */
export const PAYMENT_DOCUMENT_CHECK = { ONLY_ONE: 1, DOUBLE: 2 } as const
/** Of a document's number, where the payment method doesn't say how long it is. */
export const DOCUMENT_MAX_LENGTH = 45

export const isBankCheck = ({ askPaymentDocument }: Pick<PaymentMethod, 'askPaymentDocument'>): boolean =>
  Number(askPaymentDocument) === PAYMENT_DOCUMENT_CHECK.DOUBLE

type PaymentMethod = Entity<'paymentMethods'>

interface PaidOrder {
  readonly id: Id
  readonly paymentMethod?: Id
  readonly totalPrice?: number
  /** Sold on the road. */
  readonly newOrder?: boolean
  /** The driver said how it's paid: the office may know nothing of it. */
  readonly changedPaymentMethod?: boolean
}

/** The most that each method may take, by its id. */
type PaymentLimits = Table<number>

/** By method, what the customer may pay with it: all, unless the office set a limit. */
export const getLimits = (
  { locationPaymentMethods = [] }: Pick<LocationRecord, 'locationPaymentMethods'>,
  total: number,
): PaymentLimits =>
  Object.fromEntries(
    locationPaymentMethods.flatMap(({ paymentMethod, limit }) =>
      paymentMethod ? [[paymentMethod.id, limit ?? total]] : [],
    ),
  )

export const sumPayments = (payments: readonly OrderPaymentRecord[]): number =>
  sum(payments.map(({ amount }) => amount))

/** What the customer may still pay with each method beside these payments. */
export const subtractPaid = (limits: PaymentLimits, payments: readonly OrderPaymentRecord[]): PaymentLimits =>
  Object.fromEntries(
    Object.entries(limits).map(([id, limit]) => {
      const paid = payments.filter(({ paymentMethod }) => paymentMethod?.id === Number(id))
      return [id, Math.max(0, subtract(limit, sumPayments(paid)))]
    }),
  )

interface PossibleMethodsOfOrder {
  readonly id: Id
  /** Ids, the order's own method first. */
  readonly possiblePaymentMethods: readonly Id[]
  readonly totalPrice: number
  /** It was sold on the road, perhaps without a method of its own. */
  readonly isPaidFirst?: boolean
}

/**
 * How each order may be paid: with its own method, and with those that the location accepts, or else those to which
 * its own may be changed. Orders that can't be paid at all are left out.
 */
export const possiblePaymentMethods = (
  orders: Iterable<PaidOrder>,
  methods: Table<PaymentMethod>,
  locationMethods: PaymentLimits,
): readonly PossibleMethodsOfOrder[] => {
  const accepted = Object.keys(locationMethods).map(Number)
  return [...orders].flatMap(order => {
    const { id, paymentMethod, totalPrice = 0 } = order
    const own = paymentMethod === undefined ? [] : [paymentMethod]
    const others = accepted.length > 0 ? accepted : (methods[paymentMethod ?? '']?.paymentMethodsTo ?? [])
    const possible = [...new Set([...own, ...others])]
    if (possible.length === 0) return []
    const isPaidFirst = order.newOrder && (!paymentMethod || order.changedPaymentMethod)
    return { id, possiblePaymentMethods: possible, totalPrice, isPaidFirst }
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

/**
 * Prices in whole cents that together are what all orders cost: of two orders for 10.005 one costs 10.01 and the other
 * 10.00.
 */
export function toWholeCents<Priced extends { readonly totalPrice?: number }>(
  orders: readonly Priced[],
): readonly (Priced & { readonly totalPrice: number })[] {
  let exact = 0
  return orders.map(order => {
    const before = roundAmount(exact)
    exact = add(exact, order.totalPrice)
    return { ...order, totalPrice: subtract(roundAmount(exact), before) }
  })
}

interface ToPay {
  readonly totalAmount: number
  /** What the customer gets back, by method. */
  readonly credits: Table<number>
  readonly limits: PaymentLimits
}

/**
 * One payment for each method of the orders, which are debits. What the customer gets back is taken off the payment
 * with the same method, and the rest off the others, the first one first. No payment is larger than its method allows.
 */
export function getPaymentsOfOrders(
  orders: readonly PaidOrder[],
  methods: Table<PaymentMethod>,
  { totalAmount, credits, limits }: ToPay,
): readonly OrderPaymentRecord[] {
  const amounts = new Map<Id, number>()
  for (const { paymentMethod, totalPrice } of orders) {
    if (paymentMethod) amounts.set(paymentMethod, add(amounts.get(paymentMethod), totalPrice))
  }
  let open = subtract(sum(orders.map(({ totalPrice }) => totalPrice)), totalAmount)
  const takeOff = (id: Id, atMost: number) => {
    const amount = amounts.get(id) ?? 0
    const part = Math.min(amount, open, atMost)
    amounts.set(id, subtract(amount, part))
    open = subtract(open, part)
  }
  for (const id of amounts.keys()) takeOff(id, roundAmount(credits[id] ?? 0))
  for (const id of amounts.keys()) takeOff(id, open)
  return [...amounts]
    .map(([id, amount]) => ({ id, amount: Math.min(amount, limits[id] ?? amount) }))
    .filter(({ amount }) => amount > 0)
    .map(({ id, amount }, index) => ({ sequence: index + 1, amount, paymentMethod: methods[id] ?? { id } }))
}

/** The payments of several orders as the driver has typed them: one for each method, or for each check. */
export const mergePayments = (
  payments: Iterable<OrderPaymentRecord>,
  methods: Table<PaymentMethod>,
): readonly OrderPaymentRecord[] =>
  [...groupBy(payments, ({ paymentMethod }) => paymentMethod?.id).values()]
    .flatMap(ofMethod => [...groupBy(ofMethod, ({ documentKey }) => documentKey).values()])
    .flatMap((same, index) =>
      same.slice(-1).map(({ paymentMethod, ...payment }) => ({
        ...payment,
        sequence: index + 1,
        amount: roundAmount(sumPayments(same)),
        paymentMethod: methods[paymentMethod?.id ?? ''] ?? paymentMethod,
      })),
    )

interface OrderPaymentDistribution {
  /** False when there's more money than the orders can take. */
  readonly isAmountValid: boolean
  readonly orders: Table<{
    readonly id: Id
    readonly totalPrice: number
    readonly totalPaid: number
    readonly orderPayments: readonly OrderPaymentRecord[]
  }>
}

/** Orders with the least choice are paid first, then the one that costs just that, then the largest ones. */
const byUrgency = (first: PossibleMethodsOfOrder, second: PossibleMethodsOfOrder, amount?: number): number =>
  first.possiblePaymentMethods.length - second.possiblePaymentMethods.length ||
  Number(second.totalPrice === amount) - Number(first.totalPrice === amount) ||
  second.totalPrice - first.totalPrice

/** Who is paid first, before it depends on how much choice they have. */
type Rank = (order: PossibleMethodsOfOrder, hasPayment: boolean, methodId?: Id) => number

/** What was sold, and isn't paid with a method, counts as cash beside the payments: money for it would count twice. */
const bySale: Rank = ({ isPaidFirst }) => (isPaidFirst ? 0 : 1)

function spread(
  payments: readonly OrderPaymentRecord[],
  possibleMethods: readonly PossibleMethodsOfOrder[],
  rank: Rank,
): OrderPaymentDistribution {
  const orders: Record<string, OrderPaymentDistribution['orders'][string]> = {}
  let isAmountValid = true
  for (const payment of payments) {
    const methodId = payment.paymentMethod?.id
    const rankOf = (order: PossibleMethodsOfOrder) => rank(order, order.id in orders, methodId)
    const candidates = possibleMethods
      .filter(({ id, possiblePaymentMethods, totalPrice }) => {
        const paid = orders[id]
        return (
          possiblePaymentMethods.some(possible => possible === methodId) &&
          !(paid && paid.totalPaid >= totalPrice)
        )
      })
      .sort((first, second) => rankOf(first) - rankOf(second) || byUrgency(first, second, payment.amount))
    let left = payment.amount ?? 0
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

/**
 * Spreads the payments over the orders. Where the first payments take the orders from under others that could pay nothing
 * else, those come first. Once all is paid nothing can count twice, so each order keeps the payment that is just for it.
 */
export function distributePayments(
  payments: readonly OrderPaymentRecord[],
  possibleMethods: readonly PossibleMethodsOfOrder[],
): OrderPaymentDistribution {
  const isAllPaid = sumPayments(payments) >= sum(possibleMethods.map(({ totalPrice }) => totalPrice))
  const rank = isAllPaid ? () => 0 : bySale
  const distribution = spread(payments, possibleMethods, rank)
  if (distribution.isAmountValid) return distribution
  const countOrders = ({ paymentMethod }: OrderPaymentRecord) =>
    possibleMethods.filter(({ possiblePaymentMethods: ids }) => ids.some(id => id === paymentMethod?.id))
      .length
  const second = spread(sortByKey(payments, countOrders), possibleMethods, rank)
  return second.isAmountValid ? second : distribution
}

/**
 * Where each order has one method: it keeps its own, and is only split where that can't be helped. Those whose own method
 * isn't used any more come first, or else they would keep it where the customer also gets something back.
 */
export function assignPayments(
  payments: readonly OrderPaymentRecord[],
  possibleMethods: readonly PossibleMethodsOfOrder[],
): OrderPaymentDistribution {
  const isOwn = ({ possiblePaymentMethods }: PossibleMethodsOfOrder, methodId?: Id) =>
    possiblePaymentMethods[0] === methodId
  const hasLostOwn = (order: PossibleMethodsOfOrder) =>
    !payments.some(({ paymentMethod }) => isOwn(order, paymentMethod?.id))
  const rank: Rank = (order, hasPayment, methodId) => {
    if (!hasPayment && hasLostOwn(order)) return 0
    if (isOwn(order, methodId)) return bySale(order, hasPayment)
    return hasPayment ? 3 : 2
  }
  const isNobodysOwn = ({ paymentMethod }: OrderPaymentRecord) =>
    possibleMethods.some(order => isOwn(order, paymentMethod?.id)) ? 1 : 0
  const assigned = spread(sortByKey(payments, isNobodysOwn), possibleMethods, rank)
  if (!assigned.isAmountValid) return distributePayments(payments, possibleMethods)
  // What the customer gets back may pay for a whole order: that has the same method as the others all the same.
  const paidOtherwise = possibleMethods.filter(order => !(order.id in assigned.orders) && hasLostOwn(order))
  const withMethod = paidOtherwise.flatMap(({ id, totalPrice, possiblePaymentMethods }) => {
    const payment = payments.find(({ paymentMethod }) =>
      possiblePaymentMethods.some(own => own === paymentMethod?.id),
    )
    return payment ? [[id, { id, totalPrice, totalPaid: 0, orderPayments: [{ ...payment, amount: 0 }] }]] : []
  })
  return { isAmountValid: true, orders: { ...assigned.orders, ...Object.fromEntries(withMethod) } }
}
