import IconPackageImport from '@tabler/icons-react/icons/IconPackageImport'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import { useIntl } from 'react-intl'
import { Button } from '../../kit/Button'
import { IconButton } from '../../kit/IconButton'
import { ListHeader } from '../../kit/ListHeader'
import { RowFields } from '../../kit/RowFields'
import { SearchList } from '../../kit/SearchList'
import { changeOrderDetailsWithMultipleUnits, rmSkuToPickup } from '../../route/actions'
import type { Id } from '../../route/records'
import {
  getCollectedUnits,
  getProductsToCollect,
  getTypedQuantities,
  type PricedSku,
} from '../../route/selectors'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { pushNavigation } from '../../ui/actions'
import { takeOutOfCart } from '../typeQuantity'
import { ProductRow } from './ProductRow'
import { UnitsField } from './UnitsField'

const ProductToCollectRow = bind(
  {
    getTypedQuantities,
    getCollectedUnits,
    isChecked: (state: RootState) => state.route.entities.isQuantityProductsIsZero,
  },
  {
    type: changeOrderDetailsWithMultipleUnits,
    remove: (id: Id) => [rmSkuToPickup(id), takeOutOfCart(id)],
  },
)<{ readonly product: PricedSku }>(({ product: { id, sku, price }, isChecked, type, remove, ...props }) => {
  const { formatMessage } = useIntl()
  const units = props.getCollectedUnits(sku)
  const typed = props.getTypedQuantities(id, units)
  return (
    <ProductRow
      sku={sku}
      price={price}
      control={
        <IconButton
          icon={<IconTrash />}
          label={formatMessage({ id: 'permission.order.remove' })}
          onTap={() => remove(id)}
        />
      }
    >
      <UnitsField
        units={units.map(unit => ({
          ...unit,
          value: typed.find(({ name }) => name === unit.name)?.quantity ?? 0,
        }))}
        onChange={(name, quantity) => {
          const unit = units.find(each => each.name === name)
          if (unit) type(id, name, quantity, unit.unit)
        }}
        error={isChecked && typed.length === 0 && formatMessage({ id: 'selfBilling.error.quantity' })}
      />
    </ProductRow>
  )
})
const renderProduct = (product: PricedSku) => <ProductToCollectRow product={product} />

/** What the driver takes back from the customer. */
export const ProductsToCollect = bind(
  { products: getProductsToCollect },
  { choose: () => pushNavigation('ProductListToCollectPage') },
)(({ products, choose }) => {
  const { formatMessage } = useIntl()
  return (
    <>
      <SearchList
        header={<ListHeader title={formatMessage({ id: 'driver.products.to.collect' })} />}
        rows={products}
        getKey={({ id }) => id}
        renderRow={renderProduct}
        rowHeight={260}
        emptyText={formatMessage({ id: 'driver.no.products.selected' })}
      />
      <RowFields>
        <Button
          isBlock
          icon={<IconPackageImport />}
          label={formatMessage({ id: 'order.add.itemsToCollect' })}
          onTap={choose}
        />
      </RowFields>
    </>
  )
})
