import { createItemsFilterActions } from '../../fragments/itemsFilter'
import { createPlainActions } from '../../fragments/plainActions'
import type { SizeAliases, Sizes, SkuRecord } from '../../server/records'
import type { Id, Ref, SizeAlias, Table } from '../records'

// New orders, pickups and additional materials, before they're confirmed.

const define = createPlainActions('stop')

export type QuantityName = 'firstQuantity' | 'secondQuantity' | 'thirdQuantity'

/** A product that can be picked up at the stop. */
export interface PickupItem extends Ref, Sizes, SizeAliases {
  readonly sku?: SkuRecord
}

/** What was counted of a pickup: packages, or pieces of what doesn't come in packages, and loose pieces. */
export interface CountedPickup {
  readonly firstQuantity: number
  readonly secondQuantity: number
}
export interface ConfirmedPickup extends CountedPickup {
  /** What was expected then, in loose pieces: the count holds as long as that's the same. */
  readonly expected?: number
}

export const [CHANGE_ORDER_DETAILS, changeOrderDetails] = define(
  'CHANGE_ORDER_DETAILS',
  (productId: Id, quantity: number) => ({ productId, quantity }),
)
export const [CANCEL_ORDER_DETAILS, cancelOrderDetails] = define(
  'CANCEL_ORDER_DETAILS',
  (productId: Id) => productId,
)
export const [CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS, changeOrderDetailsWithMultipleUnits] = define(
  'CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS',
  (productId: Id, key: QuantityName, quantity: number, sizeAlias: SizeAlias) => ({
    productId,
    key,
    quantity,
    sizeAlias,
  }),
)
export const [CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS, cancelOrderDetailsWithMultipleUnits] = define(
  'CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS',
  (productId: Id) => productId,
)

export const [CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, changePickupOrderDetailsWithMultipleUnits] =
  define(
    'CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS',
    (productId: Id, key: keyof CountedPickup, quantity: number) => ({ productId, key, quantity }),
  )
/** All rows in which something was typed, by product, as they're seen at that moment. */
export const [CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, confirmPickupOrderDetailsWithMultipleUnits] =
  define('CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS', (counted: Table<ConfirmedPickup>) => counted)
const nothing = () => ({})
/** Forgets what isn't confirmed. */
export const [CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, cleanPickupOrderDetailsWithMultipleUnits] =
  define('CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS', nothing)

export const [CHANGE_SELECTED_ADDITIONAL_MATERIAL, changeSelectedAdditionalMaterial] = define(
  'CHANGE_SELECTED_ADDITIONAL_MATERIAL',
  (material: Ref, picked: boolean) => ({ material, picked }),
)
export const [CONFIRM_ADDITIONAL_MATERIAL_LIST, confirmAdditionalMaterialList] = define(
  'CONFIRM_ADDITIONAL_MATERIAL_LIST',
  nothing,
)
export const [CLEAN_ADDITIONAL_MATERIAL_LIST, cleanAdditionalMaterialList] = define(
  'CLEAN_ADDITIONAL_MATERIAL_LIST',
  nothing,
)

export const getAllSkusWithPricesActions = createItemsFilterActions('stop', 'getAllSkusWithPricesActions')
export const pickupProductsPageActions = createItemsFilterActions('stop', 'pickupProductsPage')
export const addAdditionalMaterialsPageActions = createItemsFilterActions('stop', 'addAdditionalMaterials')
export const addOrderItemsTabActions = createItemsFilterActions('stop', 'addOrderItemsTab')
