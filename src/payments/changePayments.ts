import { getLocaleDateFormat } from '../i18n/selectors'
import {
  resetDataToChangePayments,
  setDataToShowMultiplePaymentMethodPage,
  updatePaymentDocumentToOrder,
} from '../route/actions'
import { maskDocument } from '../route/paymentMethod/document'
import { formatDay } from '../route/paymentMethod/dueDate'
import { findPaidWith, putPayment, removePayment } from '../route/paymentMethod/pageRows'
import { isBankCheck, PAYMENT_DOCUMENT_CHECK } from '../route/paymentMethod/rules'
import { getAllPaymentMethods } from '../route/paymentMethod/selectors'
import type { Id } from '../route/records'
import {
  getAmountRemaining,
  getDataToChangePaymentMethods,
  getOrderPayments,
  getOrderPaymentsByOrder,
  getPayablePart,
} from '../route/selectors'
import type { OrderPaymentRecord } from '../server/records'
import { getBillingRulesEnabled } from '../session/featureToggle/selectors'
import { setPayments } from '../stopService/items/registeredPayments'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { bankCheckPopup, popNavigation } from '../ui/actions'
import { add } from '../util/decimal'

// What the driver does on the page where payments are split. Each change is kept at once.

type Payment = OrderPaymentRecord
type Change = (now: Now) => Sendable | undefined

const save =
  (change: (payments: readonly Payment[]) => readonly Payment[]): Change =>
  ({ state }) =>
    setDataToShowMultiplePaymentMethodPage({
      ...getDataToChangePaymentMethods(state),
      orderPayments: change(getOrderPayments(state)),
    })
export const savePayment = (payment: Payment): Change => save(payments => putPayment(payments, payment))
export const dropPayment = (payment: Payment): Change => save(payments => removePayment(payments, payment))

export const asksForCheck = (state: RootState, { paymentMethod }: Payment): boolean =>
  getBillingRulesEnabled(state) && isBankCheck(getAllPaymentMethods(state)[paymentMethod?.id ?? ''] ?? {})

/** The documents were for another amount. An amount that isn't possible changes nothing; less always is. */
export const changeAmount =
  (payment: Payment, amount: number): Change =>
  ({ state }) => {
    const { sequence, paymentMethod } = payment
    return amount <= (payment.amount ?? 0) ||
      amount === getPayablePart(state)({ sequence, amount }, paymentMethod?.id ?? 0)
      ? savePayment({ sequence, amount, paymentMethod })
      : undefined
  }

/** Of a bank check the driver first says which one it is. */
export const openCheck =
  (payment: Payment): Change =>
  ({ state }) =>
    bankCheckPopup.savePopUpData({
      isVisible: true,
      orderPaymentInfo: payment,
      checkNumber: payment.documentKey ?? '',
      dueDate: formatDay(payment.dueDate, getLocaleDateFormat(state)),
      dueDateErrors: '',
      bank: payment.bank && {
        value: payment.bank.id,
        key: payment.bank.key,
        label: payment.bank.description ?? '',
      },
    })
/** Where another payment has the method already, the two become one. The documents were for another amount. */
export const changeMethod =
  (payment: Payment, methodId: Id): Change =>
  ({ state }) => {
    const paymentMethod = getAllPaymentMethods(state)[methodId] ?? { id: methodId }
    const amount = getPayablePart(state)(payment, methodId)
    const same = findPaidWith(getOrderPayments(state), methodId)
    if (same && same.sequence !== payment.sequence) {
      const joined = { sequence: same.sequence, amount: add(same.amount, amount), paymentMethod }
      return save(payments => removePayment(putPayment(payments, joined), payment))
    }
    const next = { sequence: payment.sequence, amount, paymentMethod }
    if (!asksForCheck(state, next)) return savePayment(next)
    // One check takes the place of another.
    const { documentKey, bank, dueDate } = payment
    return documentKey && asksForCheck(state, payment)
      ? savePayment({ ...next, documentKey, bank, dueDate })
      : openCheck(next)
  }
export const addMethod =
  (methodId: Id): Change =>
  ({ state }) =>
    changeMethod({ amount: getAmountRemaining(state) }, methodId)

export const typeDocument =
  ({ sequence = 0 }: Payment, number: string): Change =>
  ({ state }) => [
    getDataToChangePaymentMethods(state).orderPayments ? [] : save(payments => payments),
    updatePaymentDocumentToOrder(sequence, number),
  ]

/** All that's to be paid has a method, and each check a number. */
export const isComplete = (state: RootState): boolean =>
  getAmountRemaining(state) === 0 &&
  getOrderPayments(state).every(payment => payment.documentKey || !asksForCheck(state, payment))

export const canRegister = (state: RootState): boolean =>
  isComplete(state) ||
  (getOrderPaymentsByOrder(state).isAmountValid && getOrderPayments(state).some(({ amount }) => amount))

function withMaskedDocument(state: RootState, payment: Payment): Payment {
  const method = getAllPaymentMethods(state)[payment.paymentMethod?.id ?? '']
  const isTyped = Number(method?.askPaymentDocument) === PAYMENT_DOCUMENT_CHECK.ONLY_ONE
  return method && isTyped && payment.documentKey
    ? { ...payment, documentKey: maskDocument(payment.documentKey, method) }
    : payment
}

export const registerPayments: Change = ({ state }) => {
  const { orders } = getOrderPaymentsByOrder(state)
  const paid = Object.entries(orders).map(([id, order]) => [
    id,
    { ...order, orderPayments: order.orderPayments.map(payment => withMaskedDocument(state, payment)) },
  ])
  return [setPayments(Object.fromEntries(paid)), resetDataToChangePayments(), popNavigation()]
}
