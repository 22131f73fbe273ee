import { useIntl } from 'react-intl'
import type { TextKey } from '../i18n/messages'
import { Dialog } from '../kit/Dialog'
import { SelectField } from '../kit/SelectField'
import { TextField } from '../kit/TextField'
import { setLocationLanguage } from '../route/actions'
import type { LanguageOption } from '../route/actions/documents'
import { bind } from '../store/bind'
import { getAvailableInvoiceLanguages, getDocumentLocale } from './languages'

interface DocumentFormProps {
  readonly title: TextKey
  readonly text?: TextKey
  readonly label: TextKey
  readonly value: string
  readonly onChange: (value: string) => void
  /** What's wrong with the value. As long as something is, confirming does nothing. */
  readonly error: TextKey | undefined
  readonly confirmLabel: TextKey
  readonly onConfirm: () => void
  readonly onCancel: () => void
}

const MAX_LENGTH = 45

/** Asks for what a document needs on its way to the customer, and for the language in which they want it. */
export const DocumentForm = bind(
  { languages: getAvailableInvoiceLanguages, locale: getDocumentLocale },
  { setLanguage: (language: LanguageOption) => setLocationLanguage(language) },
)<DocumentFormProps>(({ languages, locale, setLanguage, value, ...props }) => {
  const { formatMessage } = useIntl()
  const language = languages.find(({ value }) => value === locale)
  return (
    <Dialog
      title={formatMessage({ id: props.title })}
      text={props.text && formatMessage({ id: props.text })}
      positive={{
        label: formatMessage({ id: props.confirmLabel }),
        onTap: () => !props.error && props.onConfirm(),
      }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: props.onCancel }}
      onCancel={props.onCancel}
    >
      <TextField
        label={formatMessage({ id: props.label })}
        maxLength={MAX_LENGTH}
        value={value}
        onChange={props.onChange}
        error={props.error && formatMessage({ id: props.error })}
      />
      {languages.length > 1 && (
        <SelectField
          label={formatMessage({ id: 'locale.label' })}
          options={languages.map(({ value, label = value }) => ({ value, label }))}
          value={language?.value ?? ''}
          placeholder={language ? undefined : ''}
          onChange={chosen => {
            const option = languages.find(({ value }) => value === chosen)
            if (option) setLanguage(option)
          }}
        />
      )}
    </Dialog>
  )
})
