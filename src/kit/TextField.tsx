import { TextInput } from '@mantine/core'
import type { ComponentProps, ReactNode } from 'react'
import { IconButton, type IconButtonProps } from './IconButton'

/** Also takes what an input element takes, and spreads of react-hook-form's `field`. */
export interface TextFieldProps
  extends Omit<ComponentProps<typeof TextInput>, 'value' | 'onChange' | 'leftSection' | 'rightSection'> {
  readonly value: string
  readonly onChange: (text: string) => void
  readonly icon?: ReactNode
  /** At the field's end, for example to scan what belongs into it. */
  readonly action?: IconButtonProps
}

export const TextField = ({ onChange, icon, action, ...input }: TextFieldProps) => (
  <TextInput
    {...input}
    onChange={event => onChange(event.currentTarget.value)}
    leftSection={icon}
    rightSection={action && <IconButton {...action} />}
  />
)
