import type { OrderPaymentRecord } from '../../../server/records'
import type { PaymentMethod } from '../../paymentMethod/reducer'
import type { Id, Table } from '../../records'

/** One way in which an order is paid, or will be. */
export interface PaymentLine {
  readonly description: string
  readonly amount: number
  /** How many documents the method asks for: "1" or "2". */
  readonly askPaymentDocument?: string
  /** It was registered, with its bank check if it has one. */
  readonly checkInfomation?: true
}

interface PaidOrder {
  readonly paymentMethod?: Id
  readonly orderPayments?: readonly OrderPaymentRecord[]
  readonly totalPrice: number
  readonly showPriceZero: boolean
}

/** What's registered for the order, or else its total with the method that it has. */
export function getPaymentLines(
  { paymentMethod, orderPayments = [], totalPrice, showPriceZero }: PaidOrder,
  methods: Table<PaymentMethod>,
): readonly PaymentLine[] {
  const toLine = (id: Id | undefined, amount: number): PaymentLine => {
    const { description = '', askPaymentDocument } = methods[id ?? ''] ?? {}
    return { description, amount, askPaymentDocument }
  }
  if (Object.keys(methods).length === 0) return []
  if (showPriceZero) return [toLine(paymentMethod, 0)]
  if (orderPayments.length === 0) return [toLine(paymentMethod, totalPrice)]
  return orderPayments.map(payment => ({
    ...toLine(payment.paymentMethod?.id, payment.amount ?? 0),
    checkInfomation: true,
  }))
}
