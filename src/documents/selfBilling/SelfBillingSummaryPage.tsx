import IconAlertTriangle from '@tabler/icons-react/icons/IconAlertTriangle'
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
import { getNotBillableSkus } from './orders'

/** All that will be billed, before it is. */
export const SelfBillingSummaryPage = bind(
  { summary: getSelfBillingSummary, notBillable: getNotBillableSkus },
  { ask: () => requestBillingPopupActions.showPopUp() },
)(({ summary, notBillable, ask }) => {
  const { formatMessage } = useIntl()
  const leftOut = summary.flatMap(({ rows }) => rows.filter(({ skuId }) => notBillable.includes(skuId)))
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
        {leftOut.length > 0 && (
          <Card>
            <DataRow
              icon={<IconAlertTriangle />}
              tone="warning"
              label={formatMessage({ id: 'selfBilling.error.notBillable' })}
              value={false}
            />
            {leftOut.map(({ skuId, skuDescription, skuKey }) => (
              <DataRow key={skuId} label={skuDescription ?? skuKey} value={false} />
            ))}
          </Card>
        )}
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
