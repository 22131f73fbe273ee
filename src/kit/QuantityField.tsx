import { Input } from '@mantine/core'
import IconMinus from '@tabler/icons-react/icons/IconMinus'
import IconPlus from '@tabler/icons-react/icons/IconPlus'
import { type ReactNode, useId } from 'react'
import { add } from '../util/decimal'
import { DigitInput } from './DigitInput'
import styles from './QuantityField.module.css'

interface Quantity<Key extends string | number> {
  /** Goes back to the handler, such as a slot. */
  readonly key: Key
  /** The unit's name. Shown, unless there's an icon. */
  readonly unit: string
  readonly icon?: ReactNode
  /** In its place, where the unit can be chosen. */
  readonly choice?: ReactNode
  /** Below it, such as what was planned or what is left. */
  readonly aside?: ReactNode
  readonly value: number
  readonly decimals?: number
  /** Ends the plus button. Typing may leave it: the caller cuts or says what's wrong. */
  readonly max?: number
}

interface QuantityFieldProps<Key extends string | number> {
  readonly label: string
  /** One for each unit, in the order shown. */
  readonly quantities: readonly Quantity<Key>[]
  /** A number from 0 on, with no more decimals than the unit has. */
  readonly onChange: (key: Key, value: number) => void
  readonly locale: string
  readonly error?: ReactNode
  readonly disabled?: boolean
}

/** How much, in one unit or in several: 3 cases and 5 bottles. */
export function QuantityField<Key extends string | number>({
  label,
  quantities,
  onChange,
  locale,
  error,
  disabled,
}: QuantityFieldProps<Key>) {
  const id = useId()
  return (
    <Input.Wrapper label={label} labelElement="div" labelProps={{ id }} error={error}>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would draw its legend apart from the other labels */}
      <div role="group" aria-labelledby={id} className={styles.units}>
        {quantities.map(
          ({ key, unit, icon, choice, aside, value, decimals, max = Number.POSITIVE_INFINITY }) => (
            <div key={key} className={styles.unit} data-error={Boolean(error) || undefined}>
              <span className={styles.name}>
                {choice ?? <span aria-hidden>{icon ?? unit}</span>}
                {aside && <span className={styles.aside}>{aside}</span>}
              </span>
              <span className={styles.number}>
                <button
                  type="button"
                  aria-label={`${unit} −1`}
                  disabled={disabled || value <= 0}
                  onClick={() => onChange(key, Math.max(0, add(value, -1)))}
                >
                  <IconMinus />
                </button>
                <DigitInput
                  aria-label={unit}
                  aria-invalid={Boolean(error)}
                  disabled={disabled}
                  startsAnew
                  value={value}
                  onChange={typed => onChange(key, typed)}
                  locale={locale}
                  decimals={decimals}
                />
                <button
                  type="button"
                  aria-label={`${unit} +1`}
                  disabled={disabled || value >= max}
                  onClick={() => onChange(key, Math.min(max, add(value, 1)))}
                >
                  <IconPlus />
                </button>
              </span>
            </div>
          ),
        )}
      </div>
    </Input.Wrapper>
  )
}
