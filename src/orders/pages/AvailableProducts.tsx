import { useIntl } from 'react-intl'
import { getAllowRouteChildSku } from '../../configuration/selectors'
import { ListHeader } from '../../kit/ListHeader'
import { SearchList } from '../../kit/SearchList'
import { addOrderItemsTabActions } from '../../route/actions'
import {
  getPriceByPackage,
  getRoom,
  isTooMuch,
  type SaleQuantity,
  type SaleUnit,
} from '../../route/rules/saleUnits'
import { addOrderItemsTabSelectors, getTypedQuantities, type OfferedSku } from '../../route/selectors'
import { bind } from '../../store/bind'
import { typeSoldQuantity } from '../typeQuantity'
import { ProductRow } from './ProductRow'
import { UnitsField, useQuantityText } from './UnitsField'

const isIn =
  ({ name }: SaleUnit) =>
  (quantity: SaleQuantity) =>
    quantity.name === name

const AvailableProductRow = bind(
  { getTypedQuantities, inAllUnits: getAllowRouteChildSku },
  { type: typeSoldQuantity },
)<{ readonly product: OfferedSku }>(({ product, getTypedQuantities, inAllUnits, type }) => {
  const { formatMessage } = useIntl()
  const toText = useQuantityText()
  const typed = getTypedQuantities(product.id, product.units)
  const units = product.units.filter(unit => getRoom(product, unit) > 0 || typed.some(isIn(unit)))
  const onePiece = units.map(unit => ({ ...unit, quantity: 1 }))
  return (
    <ProductRow sku={product} price={product.price}>
      <UnitsField
        units={units.map(unit => {
          const others = typed.filter(each => !isIn(unit)(each))
          const max = getRoom(product, unit, others)
          // Sold in one unit alone, 2 cases and 6 bottles are 30 bottles.
          const left = inAllUnits ? product[`stockSize${unit.slot}`] : max
          return {
            ...unit,
            value: typed.find(isIn(unit))?.quantity ?? 0,
            aside: left ? `${formatMessage({ id: 'route.tab.available' })} ${toText(left, unit)}` : undefined,
            max,
          }
        })}
        onChange={(name, quantity) => type(product.id, name, quantity)}
        error={isTooMuch(product, typed) && formatMessage({ id: 'driver.new.order.tooMuch' })}
        // In one unit it's sold by its price alone.
        disabled={!inAllUnits && !getPriceByPackage(product, product.price, onePiece)}
      />
    </ProductRow>
  )
})
const renderProduct = (product: OfferedSku) => <AvailableProductRow product={product} />

/** What is left on the truck, to sell of it. */
export const AvailableProducts = bind(
  { products: addOrderItemsTabSelectors.getFilteredItems, search: addOrderItemsTabSelectors.getFilter },
  { changeSearch: addOrderItemsTabActions.filter },
)(({ products, search, changeSearch }) => {
  const { formatMessage } = useIntl()
  return (
    <SearchList
      search={{
        value: search,
        placeholder: formatMessage({ id: 'DetailListForm.Search' }),
        onChange: changeSearch,
      }}
      header={<ListHeader title={formatMessage({ id: 'driver.available.products' })} />}
      rows={products}
      getKey={({ id }) => id}
      renderRow={renderProduct}
      rowHeight={165}
      emptyText={formatMessage({ id: search ? 'loader.nothing.found' : 'list.noResults' })}
    />
  )
})
