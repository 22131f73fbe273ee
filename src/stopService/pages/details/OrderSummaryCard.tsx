import IconPackageExport from '@tabler/icons-react/icons/IconPackageExport'
import IconPackageImport from '@tabler/icons-react/icons/IconPackageImport'
import { useEffect, useRef } from 'react'
import { useIntl } from 'react-intl'
import { isOnDuty } from '../../../driver/selectors'
import { getCurrency } from '../../../i18n/selectors'
import { Card } from '../../../kit/Card'
import { ListRow } from '../../../kit/ListRow'
import { Placeholder } from '../../../kit/Placeholder'
import { STOP } from '../../../route/recordKinds'
import { hasPickupSizes } from '../../../route/rules/sizes'
import {
  getActiveDetailLevel,
  getOrderTitle,
  getSelectedStopOrders,
  hasDeliveredItemsFromSelectedStop,
  isDetails,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { pushNavigation } from '../../../ui/actions'
import { pendingPrintStopPopupSelectors } from '../../../ui/selectors'
import { shouldEnableDepartStopButton } from '../../beforeLeaving/pendingActions'
import { hasGoodsSinceDelivery } from '../../selectors'
import { Amount } from '../items/Amount'
import { Lines } from '../items/Lines'
import { getOrderNote } from '../items/orderNote'
import { getOrderClassText } from '../items/rowEntity'

/** The stop could be left as if all had been delivered as planned. Who is asked for papers has to see whose they are. */
const mayPassGoodsBy = (state: RootState) =>
  !pendingPrintStopPopupSelectors.isVisible(state) &&
  shouldEnableDepartStopButton(state) &&
  getSelectedStopOrders(state).length > 0 &&
  (!hasDeliveredItemsFromSelectedStop(state) || hasGoodsSinceDelivery(state))

/** The orders of the stop. It leads to their items, so it's in sight before the driver leaves without a look at them. */
export const OrderSummaryCard = bind(
  {
    orders: getSelectedStopOrders,
    detailLevel: getActiveDetailLevel,
    currency: getCurrency,
    isDetails,
    isOnDuty,
    mayPassGoodsBy,
  },
  { openItems: () => pushNavigation('StopArrivalItemDetailsPage') },
)(({ orders, detailLevel, currency, isDetails, isOnDuty, mayPassGoodsBy, openItems }) => {
  const intl = useIntl()
  const card = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (mayPassGoodsBy) card.current?.scrollIntoView()
  }, [mayPassGoodsBy])
  if (detailLevel === STOP) return null
  return (
    <div ref={card}>
      <Card
        title={intl.formatMessage({ id: 'driver.order.summary' })}
        onTap={isOnDuty ? openItems : undefined}
        isFlush
      >
        {orders.map(order => (
          <ListRow
            key={order.id}
            icon={hasPickupSizes(order) ? <IconPackageImport /> : <IconPackageExport />}
            title={getOrderTitle(order)}
            subtitle={getOrderClassText(order)}
            details={<Lines text={getOrderNote(order, currency, intl)} />}
            right={<Amount of={order} />}
            onTap={isOnDuty && !isDetails ? openItems : undefined}
          />
        ))}
        {orders.length === 0 && <Placeholder text={intl.formatMessage({ id: 'loader.nothing.found' })} />}
      </Card>
    </div>
  )
})
