import IconX from '@tabler/icons-react/icons/IconX'
import { type IntlShape, useIntl } from 'react-intl'
import { getCurrency } from '../../i18n/selectors'
import { Badge } from '../../kit/Badge'
import { IconButton } from '../../kit/IconButton'
import { ListRow } from '../../kit/ListRow'
import { SearchList } from '../../kit/SearchList'
import { getShoppingCartItems, getSkuKey, type ShoppingCartItem } from '../../route/selectors'
import { bind } from '../../store/bind'
import { takeOutOfCart } from '../typeQuantity'
import { useQuantityText } from './UnitsField'

const FAULTS = { isTooMuch: 'driver.new.order.tooMuch', hasNoPrice: 'driver.new.order.noPrice' } as const

const CartRow = bind(
  { currency: getCurrency },
  { takeOutOfCart },
)<{ readonly item: ShoppingCartItem }>(({ item, currency, takeOutOfCart }) => {
  const { formatMessage, formatNumber }: IntlShape = useIntl()
  const toText = useQuantityText()
  const format = (amount: number) => formatNumber(amount, { style: 'currency', currency })
  return (
    <ListRow
      title={item.description ?? getSkuKey(item)}
      subtitle={`${getSkuKey(item)} · ${format(item.unitPrice)}`}
      details={
        <>
          {item.quantities.map(each => toText(each.quantity, each)).join(' + ')}
          {item.fault && <Badge tone="error">{formatMessage({ id: FAULTS[item.fault] })}</Badge>}
        </>
      }
      right={format(item.totalPrice)}
      control={
        <IconButton
          icon={<IconX />}
          label={formatMessage({ id: 'general.button.cancel' })}
          onTap={() => takeOutOfCart(item.id)}
        />
      }
    />
  )
})
const renderItem = (item: ShoppingCartItem) => <CartRow item={item} />

export const ShoppingCart = bind({ items: getShoppingCartItems })(({ items }) => (
  <SearchList
    rows={items}
    getKey={({ id }) => id}
    renderRow={renderItem}
    rowHeight={90}
    emptyText={useIntl().formatMessage({ id: 'list.noResults' })}
  />
))
