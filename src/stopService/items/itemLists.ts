import { READ_ITEM_QR_CODE } from '../../login/qrcode/actions'
import { LOAD } from '../../persistence/actions'
import {
  ARRIVE_STOP,
  COMPLETE_ROUTE,
  canceledProductsActions,
  deliveredProductsActions,
  deliveryDetailActions,
  productUnloadActions,
} from '../../route/actions'
import type { ItemCheckingActions } from '../../route/itemChecking/itemChecking'
import { type ItemCheckingSelectors, isRowInFilter } from '../../route/itemChecking/itemCheckingSelectors'
import type { ItemCheckingRow } from '../../route/itemChecking/rows'
import { requestWorkerCall } from '../../route/jobs/actions'
import {
  canceledProductsSelectors,
  deliveredProductsSelectors,
  getActiveRoute,
  productUnloadSelectors,
} from '../../route/selectors'
import { read, send, until, wait } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import type { PageName } from '../../ui/pages'
import { getCurrentNavigation, isPageOpen } from '../../ui/selectors'
import { createId } from '../../util/id'
import { auditActions } from '../audit/actions'
import { auditSelectors } from '../audit/selectors'
import { deliveryDetailSelectors } from '../selectors'
import { checkRow } from './checkRow'

interface ItemList {
  readonly page: PageName
  readonly actions: ItemCheckingActions
  readonly selectors: ItemCheckingSelectors<RootState>
}

const deliveryDetail: ItemList = {
  page: 'StopArrivalItemDetailsPage',
  actions: deliveryDetailActions,
  selectors: deliveryDetailSelectors,
}
/** The lists in which items are checked, or looked at, and the pages that show them. */
const itemLists: readonly ItemList[] = [
  { page: 'RouteAtAGlancePage', actions: auditActions, selectors: auditSelectors },
  deliveryDetail,
  { page: 'ProductUnloadPage', actions: productUnloadActions, selectors: productUnloadSelectors },
  { page: 'CanceledProductsPage', actions: canceledProductsActions, selectors: canceledProductsSelectors },
  { page: 'DeliveredProductsPage', actions: deliveredProductsActions, selectors: deliveredProductsSelectors },
]

/** Has the rows of a list made, for every way in which they can be grouped. */
const buildRows =
  ({ actions, selectors }: ItemList) =>
  ({ state }: Now) => {
    const route = getActiveRoute(state)
    return requestWorkerCall(
      'startItemChecking',
      {
        ...selectors.getICTables(state),
        buildId: createId(),
        groupOptions: selectors.getICGroupOptions(state),
        detailLevel: selectors.getICDetailLevel(state),
        ...(route.id && { route: { ...route, id: route.id } }),
      },
      actions.BUILD_ITEM_CHECKING_GROUPS,
    )
  }

/** Also where another page is open above it, which may be about its rows. */
const isOpen = (state: RootState, { page }: ItemList) => isPageOpen(state, page)

/** The rows of an open list are made anew whenever the goods, or what they cost, have changed. */
const followGoods = (list: ItemList) =>
  function* () {
    const getShown = (state: RootState) =>
      isOpen(state, list) ? list.selectors.getICTables(state) : undefined
    while (true) {
      const before = yield* read(getShown)
      yield* until((state: RootState) => getShown(state) !== before)
      // One tap may change several things.
      yield* wait(0)
      if (before && (yield* read(isOpen, list))) yield* send(list.actions.startItemChecking())
    }
  }

/** Checks the one group, or else the one item, that the scanned text names. */
const checkScannedRow =
  (scanned: unknown) =>
  ({ state }: Now) => {
    const list = itemLists.find(({ page }) => page === getCurrentNavigation(state).component)
    if (!list || typeof scanned !== 'string' || !scanned.trim()) return
    const { actions, selectors } = list
    const findOne = (rows: readonly ItemCheckingRow[]) => {
      const [row, ...others] = rows.filter(each => isRowInFilter(each, scanned))
      return others.length === 0 ? row : undefined
    }
    const row = findOne(selectors.getGroups(state)) ?? findOne(selectors.getItems(state))
    if (!row) return
    // What is handed over may need a reason.
    return list === deliveryDetail ? checkRow(row) : actions.validateItem(row)
  }

export const itemCheckingRoutine = [
  every(
    itemLists.map(({ actions }) => actions.STARTED_ITEM_CHECKING),
    ({ payload }) =>
      itemLists.filter(({ actions }) => actions.ACTION_GROUP_ID === payload.actionGroupId).map(buildRows),
  ),
  every(ARRIVE_STOP.QUEUED, () => deliveryDetailActions.startItemChecking()),
  // Rows aren't stored.
  latest(
    LOAD,
    () =>
      ({ state }: Now) =>
        itemLists.filter(list => isOpen(state, list)).map(({ actions }) => actions.startItemChecking()),
  ),
  ...itemLists.map(followGoods),
  every(READ_ITEM_QR_CODE.SUCCEEDED, ({ payload }) => checkScannedRow(payload.data)),
  // A logout leaves them: what was counted and not yet delivered is still to be told.
  latest(COMPLETE_ROUTE.SUCCEEDED, () => itemLists.map(({ actions }) => actions.resetReducerState())),
] satisfies Routine
