import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { SearchList } from '../../kit/SearchList'
import { getAllSkusWithPricesActions } from '../../route/actions'
import {
  getAllProductsWithPricesFilter,
  getQuantitySkusSelected,
  type PricedSku,
} from '../../route/selectors'
import { bind } from '../../store/bind'
import { selectSkuToPickup } from '../../ui/actions'
import { addTickedProducts } from '../chooseProducts'
import { ProductRow } from './ProductRow'

interface Product extends PricedSku {
  readonly selected: boolean
}
const SelectableProduct = bind(
  {},
  { selectSkuToPickup },
)<{ readonly product: Product }>(({ product: { id, sku, price, selected }, selectSkuToPickup }) => (
  <ProductRow sku={sku} price={price} isSelected={selected} onTap={() => selectSkuToPickup(id)} />
))
const renderProduct = (product: Product) => <SelectableProduct product={product} />

/** Adds products to those that the driver collects. */
export const ProductListToCollectPage = bind(
  {
    products: getAllProductsWithPricesFilter.getFilteredItems,
    search: getAllProductsWithPricesFilter.getFilter,
    tickedCount: getQuantitySkusSelected,
  },
  { changeSearch: getAllSkusWithPricesActions.filter, addTickedProducts },
)(({ products, search, tickedCount, changeSearch, addTickedProducts }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.title.add.product' })}
      bottomBarItemsRight={
        <ActionButton
          id="add"
          label={formatMessage({ id: 'driver.button.add' })}
          icon={<IconCheck />}
          isDisabled={tickedCount === 0}
          explain="driver.no.products.selected"
          action={addTickedProducts}
        />
      }
    >
      <SearchList
        search={{
          value: search,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: changeSearch,
        }}
        rows={products}
        getKey={({ id }) => id}
        renderRow={renderProduct}
        rowHeight={66}
        emptyText={formatMessage({ id: 'list.noResults' })}
      />
    </PageWithToolbars>
  )
})
