import { Checkbox } from '@mantine/core'
import type { ComponentProps } from 'react'
import styles from './toggles.module.css'

interface CheckboxFieldProps extends Omit<ComponentProps<typeof Checkbox>, 'value' | 'checked' | 'onChange'> {
  readonly value: boolean
  readonly onChange: (isChecked: boolean) => void
}

/** A row that's ticked by a tap anywhere on it. */
export const CheckboxField = ({ value, onChange, ...input }: CheckboxFieldProps) => (
  <Checkbox
    size="lg"
    classNames={styles}
    {...input}
    checked={value}
    onChange={event => onChange(event.currentTarget.checked)}
  />
)
