import { FormattedDate, FormattedMessage } from 'react-intl'
import { DATE_FULL_CONFIG } from '../i18n/formats'
import type { TextKey } from '../i18n/messages'
import { toLocalDate } from '../util/dates'

interface InvoiceDateProps {
  readonly label: TextKey
  readonly date?: string
}

export const InvoiceDate = ({ label, date }: InvoiceDateProps) => (
  <span>
    <FormattedMessage id={label} />{' '}
    {date && <FormattedDate value={toLocalDate(date)} {...DATE_FULL_CONFIG} />}
  </span>
)
