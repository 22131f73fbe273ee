import IconFileInvoice from '@tabler/icons-react/icons/IconFileInvoice'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { Card, Cards } from '../../kit/Card'
import { DataRow } from '../../kit/DataRow'
import { TYPE_SELF_BILLING_MISSING } from '../../route/actions/selfBilling'
import { bind } from '../../store/bind'
import { requestBillingPopupActions } from '../../ui/actions'
import { getSelfBillingSummary } from './entries'

/** All that will be billed, before it is. */
export const SelfBillingSummaryPage = bind(
  { summary: getSelfBillingSummary },
  { ask: () => requestBillingPopupActions.showPopUp() },
)(({ summary, ask }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'selfBilling.summary' })}
      bottomBarItemsRight={
        <ActionButton
          id="generate"
          label={formatMessage({ id: 'selfBilling.generateBilling' })}
          icon={<IconFileInvoice />}
          isDisabled={summary.length === 0}
          action={ask}
        />
      }
    >
      <Cards>
        {summary.map(({ type, rows }) => (
          <Card
            key={type}
            title={formatMessage({
              id:
                type === TYPE_SELF_BILLING_MISSING
                  ? 'selfBilling.type.missing'
                  : 'selfBilling.type.exceeding',
            })}
          >
            <DataRow
              isStrong
              label={formatMessage({ id: 'selfBilling.article' })}
              value={formatMessage({ id: 'selfBilling.quantity' })}
            />
            {rows.map(({ skuId, skuDescription, skuKey, amount }) => (
              <DataRow key={skuId} label={skuDescription ?? skuKey} value={amount} />
            ))}
          </Card>
        ))}
      </Cards>
    </PageWithToolbars>
  )
})
