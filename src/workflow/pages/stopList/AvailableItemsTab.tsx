import { useIntl } from 'react-intl'
import { ListHeader } from '../../../kit/ListHeader'
import { ListRow } from '../../../kit/ListRow'
import { SearchList } from '../../../kit/SearchList'
import { SizeView } from '../../../kit/SizeView'
import { mapSizes } from '../../../route/rules/sizes'
import { getShortDeliveredLineItemsGroupedBySku, getSkuKey } from '../../../route/selectors'
import { getShownSizes } from '../../../stopService/pages/items/shownSizes'
import { bind } from '../../../store/bind'

type AvailableItem = ReturnType<typeof getShortDeliveredLineItemsGroupedBySku>[number]

function AvailableItemRow({ item }: { readonly item: AvailableItem }) {
  const available = { ...item, ...mapSizes(['plannedSize'], (_, slot) => item[`stockSize${slot}`]) }
  return (
    <ListRow
      left={<SizeView isLarge sizes={getShownSizes(useIntl(), available, true)} />}
      title={item.description}
      subtitle={getSkuKey(item)}
    />
  )
}
const renderItem = (item: AvailableItem) => <AvailableItemRow item={item} />

/** What is left on the truck and may be sold. */
export const AvailableItemsTab = bind({ items: getShortDeliveredLineItemsGroupedBySku })(({ items }) => {
  const { formatMessage } = useIntl()
  return (
    <SearchList
      header={
        <ListHeader
          title={formatMessage({ id: 'stopList.stockSales' })}
          columns={[
            formatMessage({ id: 'driver.list.header.available' }),
            formatMessage({ id: 'loader.sku' }),
          ]}
        />
      }
      rows={items}
      getKey={({ id }) => id}
      renderRow={renderItem}
      rowHeight={65}
      emptyText={formatMessage({ id: 'loader.nothing.found' })}
    />
  )
})
