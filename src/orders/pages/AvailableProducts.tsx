import { useIntl } from 'react-intl'
import { ListHeader } from '../../kit/ListHeader'
import { SearchList } from '../../kit/SearchList'
import { addOrderItemsTabActions } from '../../route/actions'
import { getPriceByPackage, getRoom, isTooMuch } from '../../route/rules/saleUnits'
import { addOrderItemsTabSelectors, getTypedQuantities, type OfferedSku } from '../../route/selectors'
import { bind } from '../../store/bind'
import { typeSoldQuantity } from '../typeQuantity'
import { ProductRow } from './ProductRow'
import { UnitsField, useQuantityText } from './UnitsField'

const AvailableProductRow = bind(
  { getTypedQuantities },
  { type: typeSoldQuantity },
)<{
  readonly product: OfferedSku
}>(({ product, getTypedQuantities, type }) => {
  const { formatMessage } = useIntl()
  const toText = useQuantityText()
  const typed = getTypedQuantities(product.id, product.units)
  const [onlyUnit, ...otherUnits] = product.units
  /** In its one unit it's sold by its price alone. */
  const isUnpriced =
    onlyUnit &&
    otherUnits.length === 0 &&
    !getPriceByPackage(product, product.price, [{ ...onlyUnit, quantity: 1 }])
  return (
    <ProductRow sku={product} price={product.price}>
      <UnitsField
        units={product.units.map(unit => {
          const others = typed.filter(({ name }) => name !== unit.name)
          const stock = product[`stockSize${unit.slot}`] ?? 0
          return {
            ...unit,
            value: typed.find(({ name }) => name === unit.name)?.quantity ?? 0,
            aside: stock
              ? `${formatMessage({ id: 'route.tab.available' })} ${toText(stock, unit)}`
              : undefined,
            max: getRoom(product, unit, others),
          }
        })}
        onChange={(name, quantity) => type(product.id, name, quantity)}
        error={isTooMuch(product, typed) && formatMessage({ id: 'driver.new.order.tooMuch' })}
        disabled={isUnpriced}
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
