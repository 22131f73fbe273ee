import IconSearch from '@tabler/icons-react/icons/IconSearch'
import IconX from '@tabler/icons-react/icons/IconX'
import { useState } from 'react'
import { TextField } from './TextField'

export interface SearchFieldProps {
  /** What's searched for. A caller may keep the text without the blanks around it. */
  readonly value: string
  readonly placeholder: string
  readonly onChange: (text: string) => void
}

export function SearchField({ value, placeholder, onChange }: SearchFieldProps) {
  // With the blank that the next word follows.
  const [typed, setTyped] = useState(value)
  const change = (text: string) => {
    setTyped(text)
    onChange(text)
  }
  return (
    <TextField
      type="search"
      enterKeyHint="search"
      autoComplete="off"
      aria-label={placeholder}
      placeholder={placeholder}
      icon={<IconSearch />}
      value={typed.trim() === value.trim() ? typed : value}
      onChange={change}
      action={
        value
          ? // Screen readers say it in the driver's language.
            { icon: <IconX />, label: '❌', onTap: () => change('') }
          : undefined
      }
    />
  )
}
