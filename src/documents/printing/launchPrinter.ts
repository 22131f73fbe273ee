import { requestPluginCall } from '../../calls/phone/actions'
import { LAUNCH_FUNCTION, LAUNCHER, type PhoneCallArgs } from '../../platform/phone/calls'
import { PRINT_DOCUMENT } from '../../route/actions'

type Launch = PhoneCallArgs<typeof LAUNCHER, typeof LAUNCH_FUNCTION>

/** The numbers that an invoice takes. The printer app has them too. */
interface InvoiceNumbers {
  readonly newPrePrintedNumber?: string
  readonly newActualOrderInvoice: string
  readonly actualSequence: string
}

/** Opens the printer app over this one. It knows by the name of a document how to lay it out. */
export const launchPrinter = (name: string, data: object, set = PRINT_DOCUMENT, numbers?: InvoiceNumbers) =>
  requestPluginCall(
    LAUNCHER,
    LAUNCH_FUNCTION,
    {
      actionName: 'com.velmora.printer.MAIN',
      extras: [{ name, value: JSON.stringify(data), dataType: 'String', ...numbers }],
    },
    set,
  )

/** The invoice that was printed; none for other documents. */
export const getNumberIn = ({ extras: [extra] }: Launch): string | undefined =>
  (extra as Partial<InvoiceNumbers> | undefined)?.newActualOrderInvoice
