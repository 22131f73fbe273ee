import { Switch } from '@mantine/core'
import type { ComponentProps } from 'react'
import styles from './toggles.module.css'

interface SwitchFieldProps extends Omit<ComponentProps<typeof Switch>, 'value' | 'checked' | 'onChange'> {
  readonly value: boolean
  readonly onChange: (isOn: boolean) => void
}

/** A row that's turned on and off by a tap anywhere on it. */
export const SwitchField = ({ value, onChange, ...input }: SwitchFieldProps) => (
  <Switch
    size="lg"
    labelPosition="left"
    withThumbIndicator={false}
    classNames={styles}
    {...input}
    checked={value}
    onChange={event => onChange(event.currentTarget.checked)}
  />
)
