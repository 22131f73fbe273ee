import { useState } from 'react'
import { prepareInvoiceEmailToSend, setActualLocationEmail } from '../../route/actions'
import { getActualLocationEmailToSendDocument } from '../../route/selectors'
import { bind } from '../../store/bind'
import { sendEmailPopupActions } from '../../ui/actions'
import { DocumentForm } from '../DocumentForm'

const close = sendEmailPopupActions.closePopUp()

/** What can't be an address would count as sent all the same. */
function findError(address: string) {
  if (!address.trim()) return 'loader.validation.required'
  return /^\S+@\S+$/.test(address.trim()) ? undefined : 'loader.validation.invalid.value'
}

/** To the customer's own address, or to another one. */
export const SendEmailPopup = bind(
  { address: getActualLocationEmailToSendDocument },
  {
    setAddress: (address: string) => setActualLocationEmail(address),
    send: () => [prepareInvoiceEmailToSend(), close],
    close: () => close,
  },
)(({ address, setAddress, send, close }) => {
  // An emptied field stays empty, though the customer's own address counts again.
  const [text, setText] = useState(address)
  return (
    <DocumentForm
      title="document.email.title"
      label="driver.email.title"
      value={text}
      onChange={value => {
        setText(value)
        setAddress(value)
      }}
      error={findError(text)}
      confirmLabel="message.submit"
      onConfirm={send}
      onCancel={close}
    />
  )
})
