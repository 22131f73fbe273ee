import { useIntl } from 'react-intl'
import { getCurrency } from '../../../i18n/selectors'
import { applyConsolidationSign, CONSOLIDATION_TYPE } from '../../../route/rules/billingRules'
import { bind } from '../../../store/bind'
import styles from './Amount.module.css'
import type { RowEntity } from './rowEntity'

interface AmountProps {
  /** Sets it apart from the text before it. */
  readonly isAfterText?: boolean
  readonly of: Pick<RowEntity, 'totalPrice' | 'consolidationType' | 'showPriceZero'>
}

/** What an order or item costs. What the customer gets back is negative, and green. */
export const Amount = bind({ currency: getCurrency })<AmountProps>(({ of, isAfterText, currency }) => {
  const { formatNumber } = useIntl()
  const { totalPrice, consolidationType, showPriceZero } = of
  if (totalPrice === undefined) return null
  const amount = showPriceZero ? 0 : applyConsolidationSign(totalPrice, consolidationType)
  return (
    <>
      {isAfterText && ' | '}
      <span
        className={styles.amount}
        data-tone={consolidationType === CONSOLIDATION_TYPE.CREDIT ? 'positive' : undefined}
      >
        {formatNumber(amount, { style: 'currency', currency })}
      </span>
    </>
  )
})
