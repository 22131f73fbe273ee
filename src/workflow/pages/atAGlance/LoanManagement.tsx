import { FormattedDate, FormattedMessage, useIntl } from 'react-intl'
import { DATE_FULL_CONFIG } from '../../../i18n/formats'
import { SizeView } from '../../../kit/SizeView'
import { loanManagementTabActions } from '../../../route/actions'
import type { SizeAlias, Sizes } from '../../../route/records'
import type { SlotUnits } from '../../../route/rules/sizes'
import { loanManagementTabSelectors } from '../../../route/selectors'
import { ItemListRow } from '../../../stopService/pages/items/ItemListRow'
import { getShownSizes } from '../../../stopService/pages/items/shownSizes'
import { toLocalDate } from '../../../util/dates'
import { createTransactionList } from './TransactionList'

const LoanSizes = ({ loan }: { readonly loan: Sizes & SlotUnits<SizeAlias> }) => (
  <SizeView isLarge sizes={getShownSizes(useIntl(), loan, true)} />
)

/** Packaging that customers along the route have borrowed. */
export const LoanManagement = createTransactionList({
  actions: loanManagementTabActions,
  selectors: loanManagementTabSelectors,
  columns: ['driver.list.header.quantity', 'loader.sku', 'driver.amount'],
  renderDetail: ({ id, entity, normalTitle, description, dateConsigned, amount = 0 }, formatAmount) => (
    <ItemListRow
      key={id}
      left={<LoanSizes loan={entity} />}
      title={[normalTitle, description].filter(Boolean).join(' ')}
      subtitle={
        <>
          <FormattedMessage id="driver.loan" />
          {dateConsigned && (
            <>
              : <FormattedDate value={toLocalDate(dateConsigned)} {...DATE_FULL_CONFIG} />
            </>
          )}
        </>
      }
      right={formatAmount(amount)}
    />
  ),
})
