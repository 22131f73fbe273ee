import { Input } from '@mantine/core'
import IconMinus from '@tabler/icons-react/icons/IconMinus'
import IconPlus from '@tabler/icons-react/icons/IconPlus'
import { type ReactNode, useId } from 'react'
import styles from './NumberField.module.css'

interface NumberFieldProps {
  readonly label: string
  readonly value: number
  readonly onChange: (value: number) => void
  readonly min?: number
  readonly max?: number
  /** How the field shows a number, and reads what's typed. Whole numbers without them. */
  readonly format?: (value: number) => string
  readonly parse?: (text: string) => number
  /** What's counted, after the number. */
  readonly unit?: ReactNode
  readonly error?: ReactNode
  readonly isDisabled?: boolean
}

const parseDigits = (text: string): number => Number(text.replace(/\D/g, ''))

/** A quantity, typed or counted up and down. Typing may leave the limits: the caller says what's wrong. */
export function NumberField({
  label,
  value,
  onChange,
  min = 0,
  max = Number.POSITIVE_INFINITY,
  format = String,
  parse = parseDigits,
  unit,
  error,
  isDisabled = false,
}: NumberFieldProps) {
  const id = useId()
  // Without the tail that binary fractions leave: 0.57 and 1 are 1.57.
  const step = (by: number) => onChange(Math.min(max, Math.max(min, Number((value + by).toFixed(6)))))
  return (
    <Input.Wrapper id={id} label={label} error={error}>
      <div className={styles.field} data-error={Boolean(error) || undefined}>
        <button
          type="button"
          aria-label={`${label} −1`}
          disabled={isDisabled || value <= min}
          onClick={() => step(-1)}
        >
          <IconMinus />
        </button>
        <input
          id={id}
          inputMode="numeric"
          autoComplete="off"
          aria-invalid={Boolean(error)}
          disabled={isDisabled}
          value={format(value)}
          onChange={event => onChange(parse(event.currentTarget.value))}
          onFocus={event => event.currentTarget.select()}
        />
        {unit && <span className={styles.unit}>{unit}</span>}
        <button
          type="button"
          aria-label={`${label} +1`}
          disabled={isDisabled || value >= max}
          onClick={() => step(1)}
        >
          <IconPlus />
        </button>
      </div>
    </Input.Wrapper>
  )
}
