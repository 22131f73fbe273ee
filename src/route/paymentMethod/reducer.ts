import type { Id, OrderPaymentRecord, Table } from '../../server/records'
import type { Entity } from '../../server/schemas'
import { createReducer, on, replaceOn } from '../../store/reducer'
import { COMPLETE_ROUTE, RESET_ROUTE_REDUCER_STATE } from '../actions'
import {
  CHANGED_PAYMENT_METHOD_TO_ORDERS,
  FETCH_PAYMENT_METHOD,
  RESET_CHANGED_PAYMENT_METHOD_BY_ORDER,
} from './actions'

export type PaymentMethod = Entity<'paymentMethods'>

/** How the driver split an order between payment methods. */
export interface OrderPaymentsChange {
  readonly orderPayments: readonly OrderPaymentRecord[]
  readonly stopId?: Id
}

interface PaymentMethodState {
  /** Those of the company. */
  readonly paymentMethods: Table<PaymentMethod>
  /** By order. */
  readonly paymentMethodsChangedToOrder: Table<OrderPaymentsChange>
}

const initialState: PaymentMethodState = { paymentMethods: {}, paymentMethodsChangedToOrder: {} }

export const reducer = createReducer<PaymentMethodState>(
  initialState,
  replaceOn(FETCH_PAYMENT_METHOD.SUCCEEDED, (state, { data }) => ({
    ...state,
    paymentMethods: data.entities.paymentMethods ?? {},
  })),
  on(CHANGED_PAYMENT_METHOD_TO_ORDERS, ({ paymentMethodsChangedToOrder: changes }, { stopId, orders }) => {
    for (const { id, orderPayments } of Object.values(orders)) {
      changes[id] = { ...changes[id], orderPayments: [...orderPayments], stopId }
    }
  }),
  on(RESET_CHANGED_PAYMENT_METHOD_BY_ORDER, ({ paymentMethodsChangedToOrder: changes }, { orderId }) => {
    const { orderPayments = [], stopId } = changes[orderId] ?? {}
    delete changes[orderId]
    // A check is for one amount: the orders that it paid too need another one.
    for (const other of Object.values(changes).filter(change => change.stopId === stopId)) {
      for (const payment of other.orderPayments) {
        const isVoid = orderPayments.some(({ documentKey }) => documentKey === payment.documentKey)
        if (payment.documentKey && isVoid) {
          Object.assign(payment, { documentKey: undefined, bank: undefined, dueDate: undefined })
        }
      }
    }
  }),
  // The phone may give the same ids to orders of the next route.
  on([COMPLETE_ROUTE.SUCCEEDED, RESET_ROUTE_REDUCER_STATE], state => {
    state.paymentMethodsChangedToOrder = {}
  }),
)

declare module '../../store/state' {
  interface RootState {
    readonly paymentMethod: ReturnType<typeof reducer>
  }
}
