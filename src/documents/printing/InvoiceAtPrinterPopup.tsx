import { useEffect, useState } from 'react'
import { useIntl } from 'react-intl'
import { Dialog } from '../../kit/Dialog'
import { getInvoiceAtPrinter } from '../../route/selectors'
import { bind } from '../../store/bind'
import { recordPrintedInvoice, skipInvoiceNumber } from './routine'

/** Until then the printer app opens, or has just closed and is about to answer. */
const PATIENCE_MS = 3000

/** The printer app may never answer, and the phone may have closed this one: then the driver knows it best. */
export const InvoiceAtPrinterPopup = bind(
  { atPrinter: getInvoiceAtPrinter },
  { record: () => recordPrintedInvoice, skip: () => skipInvoiceNumber },
)(({ atPrinter, record, skip }) => {
  const { formatMessage } = useIntl()
  const [isLate, setIsLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])
  if (!isLate) return null
  return (
    <Dialog
      title={formatMessage({ id: 'driver.printer.isOnPaper' })}
      text={formatMessage(
        { id: 'driver.printer.lookAtPaper' },
        { number: atPrinter?.invoice.generatedFormId },
      )}
      positive={{ label: formatMessage({ id: 'general.yes' }), onTap: record }}
      negative={{ label: formatMessage({ id: 'general.no' }), onTap: skip }}
    />
  )
})
