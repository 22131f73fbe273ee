import { getAllowRouteChildSku } from '../configuration/selectors'
import {
  cancelOrderDetails,
  cancelOrderDetailsWithMultipleUnits,
  changeOrderDetails,
  changeOrderDetailsWithMultipleUnits,
} from '../route/actions'
import type { Id } from '../route/records'
import { getRoom, type SaleUnit } from '../route/rules/saleUnits'
import { getStockForNewOrder, getTypedQuantities } from '../route/selectors'
import type { Now } from '../store/state'

/** No more than the truck has of the product, in all units together. */
export const typeSoldQuantity =
  (skuId: Id, name: SaleUnit['name'], typed: number) =>
  ({ state }: Now) => {
    const product = getStockForNewOrder(state).find(({ id }) => id === skuId)
    const unit = product?.units.find(each => each.name === name)
    if (!product || !unit) return
    const others = getTypedQuantities(state)(skuId, product.units).filter(each => each.name !== name)
    const quantity = Math.min(typed, getRoom(product, unit, others))
    return getAllowRouteChildSku(state)
      ? changeOrderDetailsWithMultipleUnits(skuId, name, quantity, unit.unit)
      : changeOrderDetails(skuId, quantity)
  }

export const takeOutOfCart = (skuId: Id) => [
  cancelOrderDetails(skuId),
  cancelOrderDetailsWithMultipleUnits(skuId),
]
