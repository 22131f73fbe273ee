import type { PayloadOf } from '../../store/action'
import { type Case, on } from '../../store/reducer'
import type { PickupItem, QuantityName } from '../actions'
import {
  ADD_ORDER,
  CANCEL_ORDER_DETAILS,
  CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CHANGE_ORDER_DETAILS,
  CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CHANGE_SELECTED_ADDITIONAL_MATERIAL,
  CLEAN_ADDITIONAL_MATERIAL_LIST,
  CLEAN_ORDER_DETAILS,
  CLEAN_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CLEAN_PICKUP_DETAILS,
  CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CONFIRM_ADDITIONAL_MATERIAL_LIST,
  CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  INIT_ADDITIONAL_MATERIAL_LIST,
  INIT_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
} from '../actions'
import { orderTakesEffect } from '../orderTakesEffect'
import type { PickupRow, Quantities, StopState } from './state'

const QUANTITIES: readonly QuantityName[] = ['firstQuantity', 'secondQuantity', 'thirdQuantity']

/** The typed quantity, less what it would take the product over its limit. */
function withinLimit(
  typed: Quantities,
  { key, quantity, limit, conversionQty }: PayloadOf<typeof CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS>,
): number {
  if (limit === null) return quantity
  const inUnitOfTyped = (other: number) =>
    key === 'firstQuantity' ? other * conversionQty : other / conversionQty
  const total = QUANTITIES.filter(name => name !== key).reduce(
    (sum, name) => sum + inUnitOfTyped(typed[name]?.quantity ?? 0),
    quantity,
  )
  return Math.max(0, quantity - Math.max(0, Math.floor(total) - limit))
}

const toPickupRow = (item: PickupItem): PickupRow => ({
  currentItem: item,
  isAdditional: false,
  firstQuantity: { quantity: item.plannedSize1 ?? 0, sizeAlias: item.size1Alias },
  secondQuantity: { quantity: item.plannedSize2 ?? 0, sizeAlias: item.size2Alias },
})

/** Quantities that the driver types for new orders and for pickups. */
export const quantityCases: readonly Case<StopState>[] = [
  on(CHANGE_ORDER_DETAILS, ({ newOrderDetails }, { productId, quantity }) => {
    if (quantity === 0) delete newOrderDetails[productId]
    else newOrderDetails[productId] = quantity
  }),
  on(CANCEL_ORDER_DETAILS, ({ newOrderDetails }, productId) => {
    delete newOrderDetails[productId]
  }),
  on(CLEAN_ORDER_DETAILS, stop => {
    stop.newOrderDetails = {}
  }),
  on(
    CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
    ({ newOrderDetailsWithMultipleUnits: typedByProduct }, change) => {
      const { productId, key, sizeAlias } = change
      const typed = typedByProduct[productId] ?? {}
      const quantity = Number(withinLimit(typed, change).toFixed(sizeAlias.sizeDecimalPlaces ?? 0))
      typedByProduct[productId] = { ...typed, [key]: { quantity, sizeAlias } }
    },
  ),
  on(CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS, (stop, productId) => {
    delete stop.newOrderDetailsWithMultipleUnits[productId]
  }),
  on(CLEAN_ORDER_DETAILS_WITH_MULTIPLE_UNITS, stop => {
    stop.newOrderDetailsWithMultipleUnits = {}
  }),
  on([ADD_ORDER.QUEUED, ADD_ORDER.SUCCEEDED], (stop, { args }, action) => {
    // Orders that come from elsewhere leave alone what the driver is typing.
    if (args.keepInPage || !orderTakesEffect(action)) return
    stop.newOrderDetails = {}
    stop.newOrderDetailsWithMultipleUnits = {}
  }),

  on(INIT_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, ({ pickupProductsPage: page }, { items }) => {
    page.newPickupOrderDetailsWithMultipleUnits = Object.fromEntries(
      Object.entries(items).map(([id, item]) => [id, toPickupRow(item)]),
    )
  }),
  on(
    CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
    ({ pickupProductsPage: page }, { productId, key, quantity, sizeAlias, isAdditional, currentItem }) => {
      page.newPickupOrderDetailsWithMultipleUnits ??= {}
      const row = page.newPickupOrderDetailsWithMultipleUnits[productId]
      page.newPickupOrderDetailsWithMultipleUnits[productId] = {
        ...row,
        isAdditional,
        currentItem,
        [key]: { quantity: row?.[key]?.quantity ?? 0, dirtyQuantity: quantity, sizeAlias, isDirty: true },
      }
    },
  ),
  on(CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, ({ pickupProductsPage: page }) => {
    for (const row of Object.values(page.newPickupOrderDetailsWithMultipleUnits ?? {})) {
      row.isDirty = false
      for (const typed of [row.firstQuantity, row.secondQuantity]) {
        if (typed?.isDirty) typed.quantity = typed.dirtyQuantity ?? 0
      }
    }
  }),
  on(CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, ({ pickupProductsPage: page }) => {
    for (const row of Object.values(page.newPickupOrderDetailsWithMultipleUnits ?? {})) {
      for (const typed of [row.firstQuantity, row.secondQuantity]) if (typed) typed.isDirty = false
    }
  }),
  on(CLEAN_PICKUP_DETAILS, ({ pickupProductsPage: page }) => {
    delete page.newPickupOrderDetailsWithMultipleUnits
    delete page.additionalMaterialsList
  }),

  on(INIT_ADDITIONAL_MATERIAL_LIST, ({ pickupProductsPage: page }, materials) => {
    page.additionalMaterialsList = Object.fromEntries(
      Object.entries(materials).map(([id, material]) => [id, { ...material, picked: false }]),
    )
  }),
  on(CHANGE_SELECTED_ADDITIONAL_MATERIAL, ({ pickupProductsPage: page }, { material: { id }, picked }) => {
    const material = page.additionalMaterialsList?.[id]
    if (material) Object.assign(material, { pickedDirtyValue: picked, isDirty: true })
    if (!picked) delete page.newPickupOrderDetailsWithMultipleUnits?.[id]
  }),
  on(CONFIRM_ADDITIONAL_MATERIAL_LIST, ({ pickupProductsPage: page }) => {
    for (const material of Object.values(page.additionalMaterialsList ?? {})) {
      if (material.isDirty) Object.assign(material, { picked: material.pickedDirtyValue, isDirty: false })
    }
  }),
  on(CLEAN_ADDITIONAL_MATERIAL_LIST, ({ pickupProductsPage: page }) => {
    for (const material of Object.values(page.additionalMaterialsList ?? {})) material.isDirty = false
  }),
]
