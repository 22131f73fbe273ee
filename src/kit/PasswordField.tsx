import IconEye from '@tabler/icons-react/icons/IconEye'
import IconEyeOff from '@tabler/icons-react/icons/IconEyeOff'
import { useState } from 'react'
import { TextField, type TextFieldProps } from './TextField'

export function PasswordField(props: Omit<TextFieldProps, 'type' | 'action'>) {
  const [isShown, setIsShown] = useState(false)
  return (
    <TextField
      autoCapitalize="off"
      autoComplete="current-password"
      spellCheck={false}
      {...props}
      type={isShown ? 'text' : 'password'}
      action={{
        icon: isShown ? <IconEyeOff /> : <IconEye />,
        // Screen readers say it in the driver's language.
        label: '👁',
        isOn: isShown,
        onTap: () => setIsShown(!isShown),
      }}
    />
  )
}
