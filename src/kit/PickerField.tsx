import { InputBase } from '@mantine/core'
import IconChevronDown from '@tabler/icons-react/icons/IconChevronDown'
import { type ReactNode, useState } from 'react'
import { PickerDialog, type PickerDialogProps } from './PickerDialog'

interface PickerFieldProps extends Omit<PickerDialogProps, 'title' | 'onPick' | 'onCancel'> {
  readonly id?: string
  readonly label: string
  readonly onChange: (value: string) => void
  readonly placeholder?: string
  readonly error?: ReactNode
  readonly disabled?: boolean
}

/** One of many, chosen from a list that can be searched. */
export function PickerField({
  id,
  label,
  onChange,
  placeholder,
  error,
  disabled,
  ...picker
}: PickerFieldProps) {
  const [isOpen, setIsOpen] = useState(false)
  const chosen = picker.options.find(({ value }) => value === picker.value)
  return (
    <>
      <InputBase
        id={id}
        component="button"
        type="button"
        multiline
        pointer
        label={label}
        error={error}
        disabled={disabled}
        rightSection={<IconChevronDown />}
        rightSectionPointerEvents="none"
        onClick={() => setIsOpen(true)}
      >
        {chosen?.label ?? placeholder}
      </InputBase>
      {isOpen && (
        <PickerDialog
          {...picker}
          title={label}
          onPick={value => {
            setIsOpen(false)
            onChange(value)
          }}
          onCancel={() => setIsOpen(false)}
        />
      )}
    </>
  )
}
