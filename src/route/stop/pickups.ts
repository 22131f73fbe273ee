import { type Case, on } from '../../store/reducer'
import {
  CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CHANGE_SELECTED_ADDITIONAL_MATERIAL,
  CLEAN_ADDITIONAL_MATERIAL_LIST,
  CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CONFIRM_ADDITIONAL_MATERIAL_LIST,
  CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
} from '../actions'
import type { StopState } from './state'

/** What the driver counts of the pickups, and chooses beside them. */
export const pickupCases: readonly Case<StopState>[] = [
  on(
    CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
    ({ pickupProductsPage: page }, { productId, key, quantity }) => {
      page.newPickupOrderDetailsWithMultipleUnits ??= {}
      const rows = page.newPickupOrderDetailsWithMultipleUnits
      rows[productId] = { ...rows[productId], typed: { ...rows[productId]?.typed, [key]: quantity } }
    },
  ),
  on(CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, ({ pickupProductsPage: page }, allCounted) => {
    const rows = Object.entries(allCounted).map(([id, counted]) => [id, { counted }])
    page.newPickupOrderDetailsWithMultipleUnits = {
      ...page.newPickupOrderDetailsWithMultipleUnits,
      ...Object.fromEntries(rows),
    }
  }),
  on(CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, ({ pickupProductsPage: page }) => {
    const rows = Object.entries(page.newPickupOrderDetailsWithMultipleUnits ?? {})
    page.newPickupOrderDetailsWithMultipleUnits = Object.fromEntries(
      rows.flatMap(([id, { counted }]) => (counted ? [[id, { counted }]] : [])),
    )
  }),

  on(CHANGE_SELECTED_ADDITIONAL_MATERIAL, ({ pickupProductsPage: page }, { material: { id }, picked }) => {
    page.additionalMaterialsList ??= {}
    page.additionalMaterialsList[id] = { ...page.additionalMaterialsList[id], pickedDirtyValue: picked }
    if (!picked) delete page.newPickupOrderDetailsWithMultipleUnits?.[id]
  }),
  on(CONFIRM_ADDITIONAL_MATERIAL_LIST, ({ pickupProductsPage: page }) => {
    for (const material of Object.values(page.additionalMaterialsList ?? {})) {
      material.picked = material.pickedDirtyValue ?? material.picked
      delete material.pickedDirtyValue
    }
  }),
  on(CLEAN_ADDITIONAL_MATERIAL_LIST, ({ pickupProductsPage: page }) => {
    for (const material of Object.values(page.additionalMaterialsList ?? {})) delete material.pickedDirtyValue
  }),
]
