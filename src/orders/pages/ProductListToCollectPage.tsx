import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { createSearchList } from '../../frame/createSearchList'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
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

const ProductList = createSearchList<Product>({
  selectors: getAllProductsWithPricesFilter,
  actions: getAllSkusWithPricesActions,
  getKey: ({ id }) => id,
  renderRow: product => <SelectableProduct product={product} />,
  rowHeight: 66,
  emptyText: 'list.noResults',
})

/** Adds products to those that the driver collects. */
export const ProductListToCollectPage = bind(
  { tickedCount: getQuantitySkusSelected },
  { addTickedProducts },
)(({ tickedCount, addTickedProducts }) => {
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
      <ProductList />
    </PageWithToolbars>
  )
})
