import {
  FINISH_SELECTING_PRODUCTS,
  finishSelectingProducts,
  finishSelectingSkuToPickup,
  getAllSkusWithPricesActions,
} from '../route/actions'
import { getAllSkusForBilling, getRawSkus } from '../route/selectors'
import type { Now } from '../store/state'
import { every, type Routine } from '../store/watch'
import { popNavigation, resetSelectedSkuPickup } from '../ui/actions'
import { getSelectedProductsList } from '../ui/selectors'

/** The search would go on to hide what was chosen. */
export const addTickedProducts = () => [getAllSkusWithPricesActions.filter(''), finishSelectingProducts()]

/** Products that the route doesn't know yet join its own. */
function takeTickedProducts({ state }: Now) {
  const ticked = getSelectedProductsList(state)
  const chosen = Object.values(getAllSkusForBilling(state)).filter(({ id }) => ticked[id])
  return [
    finishSelectingSkuToPickup({
      ...getRawSkus(state),
      ...Object.fromEntries(chosen.map(sku => [sku.id, { ...sku, selected: true }])),
    }),
    resetSelectedSkuPickup(),
    popNavigation(),
  ]
}

export const chooseProductsRoutine = [
  every(FINISH_SELECTING_PRODUCTS, () => takeTickedProducts),
] satisfies Routine
