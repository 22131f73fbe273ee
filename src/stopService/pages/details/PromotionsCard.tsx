import { useIntl } from 'react-intl'
import { Card } from '../../../kit/Card'
import { ListRow } from '../../../kit/ListRow'
import { SizeView } from '../../../kit/SizeView'
import { getSelectedStopPromotionalLineItems, getSkuTitleWithKey } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { Amount } from '../items/Amount'
import { getShownSizes } from '../items/shownSizes'

/** Goods on special terms. */
export const PromotionsCard = bind({ lineItems: getSelectedStopPromotionalLineItems })(({ lineItems }) => {
  const intl = useIntl()
  const { formatMessage } = intl
  if (lineItems.length === 0) return null
  return (
    <Card title={formatMessage({ id: 'driver.sku.promotions' })} isFlush>
      {lineItems.map(item => (
        <ListRow
          key={item.id}
          left={<SizeView isLarge sizes={getShownSizes(intl, item, true)} />}
          title={getSkuTitleWithKey(item.sku)}
          subtitle={`${formatMessage({ id: 'driver.sku.promotion' })} ${item.bonusKey}`}
          details={item.orderNumber}
          right={<Amount of={item} />}
        />
      ))}
    </Card>
  )
})
