import type { OrderPaymentsChange } from '../../route/paymentMethod/reducer'
import { isBankCheck } from '../../route/paymentMethod/rules'
import type { GroupedStop } from '../../route/selectors'
import type { Id, OrderPaymentRecord, Table } from '../../server/records'
import { groupBy } from '../../util/collections'
import { getDaysUntil } from '../../util/dates'
import { sum } from '../../util/decimal'
import { toAmountText } from '../invoices/totals'

type VisitedStop = Pick<GroupedStop, 'id' | 'location'>

function toCheck(
  { documentKey = '', bank, dueDate, amount = 0 }: OrderPaymentRecord,
  { location }: Partial<VisitedStop>,
  now: number,
) {
  const day = dueDate && getDaysUntil(dueDate, now)
  return {
    amount,
    isDueToday: day === 0,
    locationKey: location?.key,
    locationDescription: location?.description,
    documentKey,
    bankKey: bank?.key,
    dueDate,
  }
}
type Check = ReturnType<typeof toCheck>

const sumAmounts = (checks: readonly Check[]) => sum(checks.map(({ amount }) => amount))
const toSumText = (checks: readonly Check[]) => (checks.length > 0 ? toAmountText(sumAmounts(checks)) : '')

/** "12/31/26" */
const toDayText = (date = ''): string => {
  const [, year = '', month, day] = date.match(/^\d\d(\d\d)-(\d\d)-(\d\d)/) ?? []
  return day ? `${month}/${day}/${year}` : ''
}

/** One check may pay several orders of a customer. */
const toRow = (parts: readonly [Check, ...Check[]]) => {
  const [{ amount: _, dueDate, ...first }] = parts
  return {
    ...first,
    dueDate: toDayText(dueDate),
    orderPaymentsDueDate: dueDate,
    orderPaymentsAmount: toSumText(parts.filter(({ isDueToday }) => isDueToday)),
    orderPaymentsDif: toSumText(parts.filter(({ isDueToday }) => !isDueToday)),
  }
}

/** The bank checks of the day, by their numbers, and what they come to: those that are due today count as cash. */
export function sumUpBankChecks(
  payments: Table<OrderPaymentsChange>,
  stops: ReadonlyMap<Id | undefined, VisitedStop>,
  now: number,
) {
  const checks = Object.values(payments).flatMap(({ orderPayments, stopId }) =>
    orderPayments
      .filter(({ paymentMethod = {} }) => isBankCheck(paymentMethod))
      .map(payment => toCheck(payment, stops.get(stopId) ?? {}, now)),
  )
  const ofOneCheck = groupBy(checks, check =>
    JSON.stringify([check.documentKey, check.bankKey, check.locationKey]),
  )
  const rows = [...ofOneCheck.values()].map(parts => toRow(parts as [Check, ...Check[]]))
  // A record lists whole numbers first, in their order, and then all other keys as they came.
  const byNumber = Object.fromEntries(groupBy(rows, ({ documentKey }) => documentKey))
  return {
    totalChecksDay: toAmountText(sumAmounts(checks.filter(({ isDueToday }) => isDueToday))),
    totalChecksDif: toAmountText(sumAmounts(checks.filter(({ isDueToday }) => !isDueToday))),
    reportedChecks: Object.values(byNumber).flat(),
  }
}
