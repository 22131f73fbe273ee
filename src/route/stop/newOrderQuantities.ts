import { type Case, on } from '../../store/reducer'
import { readOwn } from '../../util/record'
import {
  ADD_ORDER,
  CANCEL_ORDER_DETAILS,
  CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  CHANGE_ORDER_DETAILS,
  CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
  SET_CURRENT_ORDER_CLASS_ID,
} from '../actions'
import { orderTakesEffect } from '../orderTakesEffect'
import type { StopState } from './state'

/** Quantities that the driver types for a new order. */
export const quantityCases: readonly Case<StopState>[] = [
  on(CHANGE_ORDER_DETAILS, ({ newOrderDetails }, { productId, quantity }) => {
    if (quantity === 0) delete newOrderDetails[productId]
    else newOrderDetails[productId] = quantity
  }),
  on(CANCEL_ORDER_DETAILS, ({ newOrderDetails }, productId) => {
    delete newOrderDetails[productId]
  }),
  on(
    CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS,
    ({ newOrderDetailsWithMultipleUnits: typed }, { productId, key, quantity, sizeAlias }) => {
      typed[productId] = { ...typed[productId], [key]: { quantity, sizeAlias } }
    },
  ),
  on(CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS, (stop, productId) => {
    delete stop.newOrderDetailsWithMultipleUnits[productId]
  }),
  on(SET_CURRENT_ORDER_CLASS_ID, (stop, orderClassId) => {
    // Leaving the page lets go of the class. Whoever comes back to the same order finds what was typed for it.
    if (orderClassId === undefined || orderClassId === stop.newOrderClassId) return
    if (stop.newOrderClassId !== undefined) {
      stop.newOrderDetails = {}
      stop.newOrderDetailsWithMultipleUnits = {}
    }
    stop.newOrderClassId = orderClassId
  }),
  on([ADD_ORDER.QUEUED, ADD_ORDER.SUCCEEDED], (stop, { args }, action) => {
    // Orders that come from elsewhere leave alone what the driver is typing.
    if (args.keepInPage || !orderTakesEffect(action)) return
    // The driver may be at another stop by now.
    const draft = args.stopKey === stop.selectedStopKey ? stop : readOwn(stop.drafts, args.stopKey)
    if (draft) Object.assign(draft, { newOrderDetails: {}, newOrderDetailsWithMultipleUnits: {} })
  }),
]
