import { type FieldValues, type Path, type UseFormReturn, useController } from 'react-hook-form'
import { useIntl } from 'react-intl'
import type { TextKey } from '../../i18n/messages'
import { buildInfo } from '../../platform/buildInfo'
import type { FieldError } from '../form/actions'

const errorTexts: Readonly<Record<FieldError, TextKey>> = {
  required: 'loader.validation.required',
  url: 'loader.validation.url',
  serverNotFound: 'loader.server.version.failed',
  equipmentNotFound: 'equipment.not.found',
  unreachable: 'loader.server.unreachable',
}

/** Under the phone's keyboard a page is low: with the field its label and what follows come into view. */
const styles = { input: { scrollMarginBlock: '40px 110px' } }

/** Connects a field of the kit with its form: gives the props for it. */
export function useField<Values extends FieldValues>(
  { control, clearErrors }: UseFormReturn<Values>,
  name: Path<Values>,
  validate: (value: string) => FieldError | undefined = () => undefined,
) {
  const { formatMessage } = useIntl()
  const {
    field,
    fieldState: { error },
  } = useController({ control, name, rules: { validate: (value: string) => validate(value) } })
  // Our own checks give the error as a message; who sets it through the form's handle, as a type.
  const found = (error?.message || error?.type) as FieldError | undefined
  return {
    ...field,
    styles,
    error: found && formatMessage({ id: errorTexts[found] }, { domain: buildInfo.makerDomain }),
    onChange: (value: string) => {
      clearErrors(name)
      field.onChange(value)
    },
  }
}
