import { Textarea } from '@mantine/core'
import type { ComponentProps } from 'react'

interface TextAreaProps extends Omit<ComponentProps<typeof Textarea>, 'value' | 'onChange'> {
  readonly value: string
  readonly onChange: (text: string) => void
  /** With it the field counts. */
  readonly maxLength?: number
}

export const TextArea = ({ value, onChange, maxLength, ...input }: TextAreaProps) => (
  <Textarea
    rows={4}
    inputWrapperOrder={['label', 'input', 'error', 'description']}
    description={maxLength && `${value.length} / ${maxLength}`}
    {...input}
    value={value}
    maxLength={maxLength}
    onChange={event => onChange(event.currentTarget.value)}
  />
)
