import { printInvoice, setPrePrintedNumber } from '../../route/actions'
import { getPrePrintedNumber } from '../../route/selectors'
import { bind } from '../../store/bind'
import { documentInvoicePopupActions } from '../../ui/actions'
import { DocumentForm } from '../DocumentForm'

/** The number of the form that lies in the printer. The dialog stays until the document is on paper. */
export const DocumentInvoicePopup = bind(
  { number: getPrePrintedNumber },
  {
    setNumber: (number: string) => setPrePrintedNumber(number.toUpperCase()),
    print: printInvoice,
    close: documentInvoicePopupActions.resetReducerState,
  },
)(({ number, setNumber, print, close }) => (
  <DocumentForm
    title="orderInvoice.title"
    text="orderInvoice.message"
    label="orderInvoice.number"
    value={number}
    onChange={setNumber}
    error={number.trim() ? undefined : 'driver.documentInvoice.noNumber'}
    confirmLabel="general.button.confirm"
    onConfirm={print}
    onCancel={close}
  />
))
