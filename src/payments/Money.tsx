import { FormattedNumber } from 'react-intl'
import { getCurrency } from '../i18n/selectors'
import { bind } from '../store/bind'

/** An amount in the driver's currency. */
export const Money = bind({ currency: getCurrency })<{ readonly amount: number }>(({ amount, currency }) => (
  <FormattedNumber value={amount} style="currency" currency={currency} />
))
