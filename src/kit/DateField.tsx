import { fillDateFormat } from './fillDateFormat'
import { TextField, type TextFieldProps } from './TextField'

interface DateFieldProps extends Omit<TextFieldProps, 'type' | 'placeholder'> {
  /** Such as "MM/dd/yyyy": a digit for each letter. */
  readonly format: string
}

/** A date typed digit by digit. To choose one from a calendar, use a `TextField` of the type "date". */
export const DateField = ({ format, onChange, ...field }: DateFieldProps) => (
  <TextField
    {...field}
    inputMode="numeric"
    autoComplete="off"
    // Blanks as wide as digits.
    placeholder={format.replace(/[a-z]/gi, '\u2007')}
    onChange={text => onChange(fillDateFormat(format, text))}
  />
)
