import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react'
import { findCaret, formatTyped, readPasted, readTyped } from './typedNumber'

interface DigitInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  readonly value: number
  readonly onChange: (value: number) => void
  readonly locale: string
  readonly decimals?: number
  /** The first tap selects the number, so that the next digit begins a new one. Without it digits go on at its end. */
  readonly startsAnew?: boolean
}

/**
 * A number that's typed digit by digit, and always one: separators come by themselves, and signs do nothing. What the
 * caller doesn't take is gone from the field at once. Pasted numbers replace the old one.
 */
export function DigitInput({
  value,
  onChange,
  locale,
  decimals = 0,
  startsAnew = false,
  ...input
}: DigitInputProps) {
  const element = useRef<HTMLInputElement>(null)
  const hasJustGotFocus = useRef(false)
  const [caret, setCaret] = useState({ digitsBehind: 0, isRight: false })
  const text = formatTyped(value, decimals, locale)

  useLayoutEffect(() => {
    if (document.activeElement !== element.current) return
    const place = findCaret(text, caret.digitsBehind, caret.isRight)
    element.current?.setSelectionRange(place, place)
  }, [text, caret])

  return (
    <input
      inputMode="numeric"
      autoComplete="off"
      {...input}
      ref={element}
      value={text}
      onChange={({ currentTarget, nativeEvent }) => {
        const place = currentTarget.selectionStart ?? currentTarget.value.length
        // The zeros of an empty field are no digits that were typed.
        const typed = readTyped(
          value === 0 ? currentTarget.value.slice(0, place) : currentTarget.value,
          place,
          decimals,
        )
        const isRight = nativeEvent instanceof InputEvent && nativeEvent.inputType === 'deleteContentForward'
        setCaret({ digitsBehind: typed?.digitsBehind ?? 0, isRight })
        if (typed && typed.value !== value) onChange(typed.value)
      }}
      onPaste={event => {
        event.preventDefault()
        const pasted = readPasted(event.clipboardData.getData('text'), decimals, locale)
        setCaret({ digitsBehind: 0, isRight: false })
        if (pasted !== undefined) onChange(pasted)
      }}
      onFocus={event => {
        hasJustGotFocus.current = true
        input.onFocus?.(event)
      }}
      // By then the browser has put the caret where the finger was.
      onClick={({ currentTarget }) => {
        if (!hasJustGotFocus.current) return
        hasJustGotFocus.current = false
        const end = currentTarget.value.length
        currentTarget.setSelectionRange(startsAnew ? 0 : end, end)
      }}
    />
  )
}
