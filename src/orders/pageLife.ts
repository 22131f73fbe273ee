import {
  addAdditionalMaterialsPageActions,
  addOrderItemsTabActions,
  checkIfQuantityProductsIsZero,
  cleanAdditionalMaterialList,
  cleanPickupOrderDetailsWithMultipleUnits,
  deliveryDetailActions,
  getAllSkusWithPricesActions,
  pickupProductsPageActions,
  setCurrentOrderClassId,
  setCurrentPaymentMethodId,
} from '../route/actions'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { every, type Routine } from '../store/watch'
import { ALL_NAVIGATION_ACTION_TYPES, PUSHED_NAVIGATION, setAddOrderTab } from '../ui/actions'
import type { PageName } from '../ui/pages'
import { getAddOrderTab, getNavigationStackComponents } from '../ui/selectors'

/** What pages leave behind when they're no longer open. One that lies under another stays as it is. */
const leftBehind: readonly {
  readonly page: PageName
  readonly isUntidy: (state: RootState) => unknown
  readonly tidy: Sendable
}[] = [
  {
    page: 'AddOrderPage',
    isUntidy: state =>
      state.route.entities.currentOrderClassId !== undefined ||
      state.route.entities.currentPaymentMethodId !== undefined ||
      state.route.entities.isQuantityProductsIsZero ||
      state.route.stop.addOrderItemsTab.filter ||
      getAddOrderTab(state) !== 0,
    tidy: [
      setCurrentOrderClassId(),
      setCurrentPaymentMethodId(),
      checkIfQuantityProductsIsZero(false),
      addOrderItemsTabActions.resetReducerState(),
      setAddOrderTab(0),
    ],
  },
  {
    page: 'ProductListToCollectPage',
    isUntidy: state => state.route.stop.getAllSkusWithPrices.filter,
    tidy: getAllSkusWithPricesActions.resetReducerState(),
  },
  {
    page: 'PickupProductsPage',
    isUntidy: ({ route: { stop } }) =>
      stop.pickupProductsPage.filter ||
      Object.values(stop.pickupProductsPage.newPickupOrderDetailsWithMultipleUnits ?? {}).some(
        ({ typed }) => typed,
      ),
    tidy: [cleanPickupOrderDetailsWithMultipleUnits(), pickupProductsPageActions.filter('')],
  },
  {
    page: 'AddAdditionalMaterialPage',
    isUntidy: ({ route: { stop } }) =>
      stop.addAdditionalMaterialsPage.filter ||
      Object.values(stop.pickupProductsPage.additionalMaterialsList ?? {}).some(
        ({ pickedDirtyValue }) => pickedDirtyValue !== undefined,
      ),
    tidy: [cleanAdditionalMaterialList(), addAdditionalMaterialsPageActions.resetReducerState()],
  },
]

function tidyUp({ state }: Now) {
  const open = getNavigationStackComponents(state)
  return leftBehind
    .filter(({ page, isUntidy }) => !open.includes(page) && isUntidy(state))
    .map(({ tidy }) => tidy)
}

export const pageLifeRoutine = [
  every(ALL_NAVIGATION_ACTION_TYPES, () => tidyUp),
  // What should come back follows from what was delivered.
  every(PUSHED_NAVIGATION, ({ payload: page }) =>
    page === 'PickupProductsPage' ? deliveryDetailActions.finishItemChecking() : undefined,
  ),
] satisfies Routine
