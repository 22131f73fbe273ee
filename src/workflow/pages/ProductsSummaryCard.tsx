import IconBox from '@tabler/icons-react/icons/IconBox'
import IconClipboardList from '@tabler/icons-react/icons/IconClipboardList'
import IconMapPin from '@tabler/icons-react/icons/IconMapPin'
import { useIntl } from 'react-intl'
import { detailLevelIsLineItem } from '../../configuration/selectors'
import { NUMBER_CONFIG } from '../../i18n/formats'
import type { TextKey } from '../../i18n/messages'
import { Card } from '../../kit/Card'
import { Figure, Figures } from '../../kit/Figure'
import { canceledProductsActions, deliveredProductsActions } from '../../route/actions'
import type { ItemCheckingActions } from '../../route/itemChecking/itemChecking'
import { ORDER, SKU, STOP } from '../../route/recordKinds'
import {
  getFullyDeliveredOrders,
  getFullyDeliveredSize,
  getFullyDeliveredStops,
  getShortDeliveredLineItemsSize,
  getShortDeliveredOrdersCount,
  getShortDeliveredStopsCount,
} from '../../route/selectors'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { pushNavigation } from '../../ui/actions'
import type { PageName } from '../../ui/pages'

interface ProductsSummary {
  readonly title: TextKey
  /** Lists what was counted. */
  readonly page: PageName
  readonly actions: Pick<ItemCheckingActions, 'changeGroupBy'>
  readonly products: (state: RootState) => number
  readonly orders: (state: RootState) => number
  readonly stops: (state: RootState) => number
}

/** Counts what became of the goods. There's no card when there's nothing to count. */
const createProductsSummaryCard = ({ title, page, actions, ...counts }: ProductsSummary) =>
  bind(
    { ...counts, hasProducts: detailLevelIsLineItem },
    { open: (groupBy: string) => [actions.changeGroupBy(groupBy), pushNavigation(page)] },
  )(({ products, orders, stops, hasProducts, open }) => {
    const { formatMessage, formatNumber } = useIntl()
    if (products <= 0) return null
    return (
      <Card title={formatMessage({ id: title })}>
        <Figures>
          {hasProducts && (
            <Figure
              icon={<IconBox />}
              value={formatNumber(products, NUMBER_CONFIG)}
              label={formatMessage({ id: 'driver.products' })}
              onTap={() => open(SKU)}
            />
          )}
          <Figure
            icon={<IconClipboardList />}
            value={orders}
            label={formatMessage({ id: 'driver.orders' })}
            onTap={() => open(ORDER)}
          />
          <Figure
            icon={<IconMapPin />}
            value={stops}
            label={formatMessage({ id: 'stopList.title' })}
            onTap={() => open(STOP)}
          />
        </Figures>
      </Card>
    )
  })

export const DeliveredProductsSummaryCard = createProductsSummaryCard({
  title: 'driver.deliveredproducts',
  page: 'DeliveredProductsPage',
  actions: deliveredProductsActions,
  products: getFullyDeliveredSize,
  orders: state => getFullyDeliveredOrders(state).length,
  stops: state => getFullyDeliveredStops(state).length,
})

export const CanceledProductsSummaryCard = createProductsSummaryCard({
  title: 'driver.canceledproducts',
  page: 'CanceledProductsPage',
  actions: canceledProductsActions,
  products: getShortDeliveredLineItemsSize,
  orders: getShortDeliveredOrdersCount,
  stops: getShortDeliveredStopsCount,
})
