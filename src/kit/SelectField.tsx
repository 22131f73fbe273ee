import { InputBase } from '@mantine/core'
import IconChevronDown from '@tabler/icons-react/icons/IconChevronDown'
import type { ReactNode, Ref } from 'react'

export interface Option {
  readonly value: string
  readonly label: string
}

interface SelectFieldProps {
  readonly id?: string
  readonly name?: string
  readonly label: string
  /** Only screen readers get the label, where the place says enough. */
  readonly hidesLabel?: boolean
  readonly options: readonly Option[]
  /** Empty when nothing is chosen. */
  readonly value: string
  readonly onChange: (value: string) => void
  readonly onBlur?: () => void
  /** Shown while nothing is chosen, and there to choose nothing again. */
  readonly placeholder?: string
  readonly icon?: ReactNode
  readonly error?: ReactNode
  readonly disabled?: boolean
  readonly ref?: Ref<HTMLSelectElement>
}

/** One of a few. It opens the phone's own list; for many use a `PickerField`. */
export const SelectField = ({
  label,
  hidesLabel,
  options,
  onChange,
  placeholder,
  icon,
  ...select
}: SelectFieldProps) => (
  <InputBase
    {...select}
    {...(hidesLabel ? { 'aria-label': label } : { label })}
    component="select"
    pointer
    leftSection={icon}
    rightSection={<IconChevronDown />}
    rightSectionPointerEvents="none"
    onChange={event => onChange(event.currentTarget.value)}
  >
    {placeholder !== undefined && <option value="">{placeholder}</option>}
    {options.map(({ value, label }) => (
      <option key={value} value={value}>
        {label}
      </option>
    ))}
  </InputBase>
)
