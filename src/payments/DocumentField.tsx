import { useLayoutEffect, useRef, useState } from 'react'
import { TextField, type TextFieldProps } from '../kit/TextField'
import { maskDocument } from '../route/paymentMethod/document'
import type { PaymentMethod } from '../route/paymentMethod/reducer'

interface DocumentFieldProps extends TextFieldProps {
  readonly method?: Pick<PaymentMethod, 'documentMask'>
}

/** The number of a payment's document. The driver sees it while it's typed; then the method may hide a part. */
export function DocumentField({ value, onChange, method = {}, ...field }: DocumentFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  const [isTyping, setIsTyping] = useState(false)
  useLayoutEffect(() => {
    if (isTyping) input.current?.select()
  }, [isTyping])
  return (
    <TextField
      {...field}
      ref={input}
      inputMode="numeric"
      autoComplete="off"
      value={isTyping ? value : maskDocument(value, method)}
      // What is hidden can't be corrected, only typed anew.
      onChange={text => onChange(text.includes('*') ? '' : text)}
      onFocus={() => setIsTyping(true)}
      onBlur={() => setIsTyping(false)}
    />
  )
}
