import IconBox from '@tabler/icons-react/dist/esm/icons/IconBox.mjs'
import IconClipboardList from '@tabler/icons-react/dist/esm/icons/IconClipboardList.mjs'
import IconMapPin from '@tabler/icons-react/dist/esm/icons/IconMapPin.mjs'
import { useIntl } from 'react-intl'
import type { RootState } from '../../app/modules'
import { NUMBER_CONFIG } from '../../app/ui/constants'
import { detailLevelIsLineItem } from '../../configuration/selectors'
import type { TextKey } from '../../i18n/messages'
import { Card } from '../../kit/Card'
import { Figure, Figures } from '../../kit/Figure'
import {
  getFullyDeliveredOrders,
  getFullyDeliveredSize,
  getFullyDeliveredStops,
  getShortDeliveredLineItemsSize,
  getShortDeliveredOrdersCount,
  getShortDeliveredStopsCount,
} from '../../route/selectors'
import { bind } from '../../store/bind'

interface ProductsSummary {
  readonly title: TextKey
  readonly products: (state: RootState) => number
  readonly orders: (state: RootState) => number
  readonly stops: (state: RootState) => number
}

/** Counts what became of the goods. There's no card when there's nothing to count. */
const createProductsSummaryCard = ({ title, ...counts }: ProductsSummary) =>
  bind({ ...counts, hasProducts: detailLevelIsLineItem })(({ products, orders, stops, hasProducts }) => {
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
            />
          )}
          <Figure
            icon={<IconClipboardList />}
            value={orders}
            label={formatMessage({ id: 'driver.orders' })}
          />
          <Figure icon={<IconMapPin />} value={stops} label={formatMessage({ id: 'stopList.title' })} />
        </Figures>
      </Card>
    )
  })

export const DeliveredProductsSummaryCard = createProductsSummaryCard({
  title: 'driver.deliveredproducts',
  products: getFullyDeliveredSize,
  orders: state => getFullyDeliveredOrders(state).length,
  stops: state => getFullyDeliveredStops(state).length,
})

export const CanceledProductsSummaryCard = createProductsSummaryCard({
  title: 'driver.canceledproducts',
  products: getShortDeliveredLineItemsSize,
  orders: getShortDeliveredOrdersCount,
  stops: getShortDeliveredStopsCount,
})
