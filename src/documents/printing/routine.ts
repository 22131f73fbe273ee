import { pushItem, pushMultipleItems } from '../../calls/queue/actions'
import { services } from '../../calls/services'
import { FETCH_DRIVER, UPDATE_DRIVER_SEQUENCE } from '../../driver/actions'
import type { UsedSequences } from '../../driver/invoiceSequence'
import { getId, getLastSequenceFromDriverUdf } from '../../driver/selectors'
import type { TextKey } from '../../i18n/messages'
import { getMessages } from '../../i18n/selectors'
import {
  LAUNCHER_FAILURE_CODE,
  LAUNCHER_SUCCESS_CODE,
  VL_PRINTER_NOT_INSTALLED_ERROR_CODE,
} from '../../platform/phone/calls'
import {
  ADD_ORDER_INVOICES,
  completeRouteIfPossible,
  invoiceFailed,
  PRINT_DOCUMENT,
  PRINT_INVOICE,
  PRINT_STOCK_AT_ROUTE_END,
  sentInvoiceToPrinter,
  skippedInvoiceNumber,
} from '../../route/actions'
import { getInvoiceAtPrinter, getPrePrintedNumber } from '../../route/selectors'
import type { ArgsOf } from '../../server/callServer'
import type { ActionOf, PayloadOf } from '../../store/action'
import { call, read, send } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { every, leading, type Routine } from '../../store/watch'
import { documentInvoicePopupActions } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { pendingStockReportPopupSelectors } from '../../ui/selectors'
import { getInvoiceToPrint } from './invoiceToPrint'
import { getNumberIn, launchPrinter } from './launchPrinter'
import { isSameOrLater } from './numbers'

/** What comes after the driver has told what became of the invoice changes nothing. */
const ifAtPrinter =
  (number: string | undefined, step: Sendable): Sendable =>
  ({ state }) =>
    number !== undefined && number === getInvoiceAtPrinter(state)?.invoice.generatedFormId ? step : []

/**
 * The number is taken before the printer has it: if the app is closed meanwhile, it's not given to another invoice. As
 * long as nobody knows what became of one, there is no next.
 */
function* printInvoice() {
  if (yield* read(getInvoiceAtPrinter)) return
  if (!(yield* read(getPrePrintedNumber))) return
  const { name, document, numbers, atPrinter } = yield* read(getInvoiceToPrint)
  yield* send(sentInvoiceToPrinter(atPrinter))
  yield* call((yield* services()).saved)
  const launch = launchPrinter(name, document, PRINT_DOCUMENT, numbers)
  yield* send(ifAtPrinter(numbers.newActualOrderInvoice, launch))
}

/** Unless the driver's numbers have gone on since, on another phone. */
function queueSequence(state: RootState, { driverId, udf }: Partial<ArgsOf<'updateDriverSequence'>> = {}) {
  if (driverId === undefined || !udf) return []
  const known = getId(state) === driverId ? getLastSequenceFromDriverUdf(state)?.value : undefined
  return known && isSameOrLater(known, udf.value ?? '')
    ? []
    : [pushItem('updateDriverSequence', { driverId, udf }, UPDATE_DRIVER_SEQUENCE)]
}

/** It's on paper: the office hears of it, and the numbers go on. */
export const recordPrintedInvoice: Sendable = ({ state }) => {
  const { invoice, sequence } = getInvoiceAtPrinter(state) ?? {}
  return invoice
    ? [
        pushMultipleItems([
          pushItem('addOrderInvoices', invoice, ADD_ORDER_INVOICES),
          ...queueSequence(state, sequence),
        ]),
        documentInvoicePopupActions.resetReducerState(),
      ]
    : []
}

/** There's no paper, but there may be one yet: the next invoice gets another number. */
export const skipInvoiceNumber: Sendable = ({ state }) => {
  const items = queueSequence(state, getInvoiceAtPrinter(state)?.sequence)
  return [skippedInvoiceNumber(), items.length > 0 ? pushMultipleItems(items) : []]
}

type Printed = ActionOf<typeof PRINT_DOCUMENT.SUCCEEDED>

const onPrintDocumentFailed = ({ args }: Pick<PayloadOf<typeof PRINT_DOCUMENT.FAILED>, 'args'>): Sendable => [
  ifAtPrinter(getNumberIn(args), invoiceFailed()),
  notice('driver.error.printer.app.required', NOTIFICATION_TYPE_ERROR),
]

/** In the printer app's words, if they're among the texts. */
const tellFailure =
  (message = ''): Sendable =>
  ({ state }) =>
    notice(
      Object.hasOwn(getMessages(state), message) ? (message as TextKey) : 'driver.printer.notPrinted',
      NOTIFICATION_TYPE_ERROR,
    )

/** The driver may have closed the question meanwhile. */
const completeAfterStockReport: Sendable = ({ state }) =>
  pendingStockReportPopupSelectors.isVisible(state) ? completeRouteIfPossible() : []

function onPrintDocumentSucceeded({ type, payload: { args, data } }: Printed): Sendable {
  if (data === VL_PRINTER_NOT_INSTALLED_ERROR_CODE) return onPrintDocumentFailed({ args })
  switch (Number(data.extras?.code)) {
    case LAUNCHER_FAILURE_CODE:
      return [ifAtPrinter(getNumberIn(args), invoiceFailed()), tellFailure(data.extras?.message)]
    case LAUNCHER_SUCCESS_CODE:
      return type === PRINT_STOCK_AT_ROUTE_END.SUCCEEDED
        ? completeAfterStockReport
        : ifAtPrinter(getNumberIn(args), recordPrintedInvoice)
  }
  return []
}

/** What waits, or was given up, may be older than what another phone has told since. */
const confirmSequence =
  (unsent: UsedSequences = {}): Sendable =>
  ({ state }) => {
    const driverId = getId(state)
    const udf = getLastSequenceFromDriverUdf(state)
    return driverId !== undefined && udf && driverId in unsent
      ? pushItem('updateDriverSequence', { driverId, udf }, UPDATE_DRIVER_SEQUENCE)
      : []
  }

export const printingRoutine = [
  leading(PRINT_INVOICE, printInvoice),
  every([PRINT_DOCUMENT.SUCCEEDED, PRINT_STOCK_AT_ROUTE_END.SUCCEEDED], onPrintDocumentSucceeded),
  every([PRINT_DOCUMENT.FAILED, PRINT_STOCK_AT_ROUTE_END.FAILED], ({ payload }) =>
    onPrintDocumentFailed(payload),
  ),
  every(FETCH_DRIVER.SUCCEEDED, ({ payload: { args } }) => confirmSequence(args.unsentSequences)),
] satisfies Routine
