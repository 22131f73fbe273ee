import IconFlag from '@tabler/icons-react/icons/IconFlag'
import { useIntl } from 'react-intl'
import { getAllowDocumentsByDriver, getDriverCanViewAndReceivePayment } from '../../configuration/selectors'
import { getName, isOnDuty } from '../../driver/selectors'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { Card, Cards } from '../../kit/Card'
import { ListRow } from '../../kit/ListRow'
import { PullToRefresh } from '../../kit/PullToRefresh'
import { SizeView } from '../../kit/SizeView'
import { ConnectedPendingCreditsList } from '../../payments/ConnectedPendingCreditsList'
import { ReturnedValueCard } from '../../payments/ReturnedValueCard'
import { completeRouteIfPossible, syncRoute } from '../../route/actions'
import { getItemsRemainingOnEquipmentBySku, getSkuKey, isFetchingRouteDetails } from '../../route/selectors'
import { always, createMainButton } from '../../stopService/pages/createMainButton'
import { getShownSizes } from '../../stopService/pages/items/shownSizes'
import { bind } from '../../store/bind'
import { pendingStockReportPopupActions } from '../../ui/actions'
import styles from './FinancialSummaryPage.module.css'
import { CanceledProductsSummaryCard, DeliveredProductsSummaryCard } from './ProductsSummaryCard'
import { RoutePerformanceCard } from './RoutePerformanceCard'

const completeRoute = { label: 'status.complete', icon: <IconFlag />, isEnabled: isOnDuty } as const
const CompleteRouteButton = createMainButton('completeRoute', [
  {
    ...completeRoute,
    isOffered: getAllowDocumentsByDriver,
    action: pendingStockReportPopupActions.showPopUp(),
  },
  { ...completeRoute, isOffered: always, action: completeRouteIfPossible() },
])

/** What the driver brings back. */
const RemainingItemsList = bind({ items: getItemsRemainingOnEquipmentBySku })(({ items }) => {
  const intl = useIntl()
  if (items.length === 0) return null
  return (
    <Card isFlush title={intl.formatMessage({ id: 'driver.remaining.items' })}>
      {items.map(item => (
        <ListRow
          key={item.id}
          left={<SizeView isLarge sizes={getShownSizes(intl, item, true)} />}
          title={item.description}
          subtitle={getSkuKey(item)}
        />
      ))}
    </Card>
  )
})

/** The end of the day, before the route is completed. */
export const FinancialSummaryPage = bind(
  { driverName: getName, isFetchingRouteDetails, receivesPayments: getDriverCanViewAndReceivePayment },
  { refresh: () => syncRoute() },
)(({ driverName = '', isFetchingRouteDetails, receivesPayments, refresh }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.financial.summary' })}
      bottomBarItemsRight={<CompleteRouteButton />}
    >
      <PullToRefresh isRefreshing={isFetchingRouteDetails} onRefresh={refresh}>
        <Cards>
          <p className={styles.greeting}>
            {formatMessage({ id: 'driver.goodjob.beforevocative' })}
            {driverName}
          </p>
          <RoutePerformanceCard isSummary titleResource="driver.todaysummary" />
          <DeliveredProductsSummaryCard />
          <CanceledProductsSummaryCard />
          <RemainingItemsList />
          {receivesPayments && (
            <>
              <ReturnedValueCard />
              <ConnectedPendingCreditsList showAllCreditsRecovered canDoAuditActions={false} />
            </>
          )}
        </Cards>
      </PullToRefresh>
    </PageWithToolbars>
  )
})
