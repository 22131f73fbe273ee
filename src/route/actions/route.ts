import { createItemsFilterActions } from '../../fragments/itemsFilter'
import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers, createCallSet } from '../../server/callSet'
import type { AgendaItem } from '../agenda'
import { createItemCheckingActions } from '../itemChecking/itemChecking'
import type { Id } from '../records'

const answers = createAnswers('route')
const define = createPlainActions('route')

export const APPROVE_REQUEST_APPROVAL = createCallSet<'approveTimeoutRequest', { readonly driverId?: Id }>(
  'route',
  'APPROVE_REQUEST_APPROVAL',
)
export const APPROVE_OFFLINE_REQUEST_APPROVAL = createCallSet<'requestForOfflineApproval'>(
  'route',
  'APPROVE_OFFLINE_REQUEST_APPROVAL',
)
export const CANCEL_REQUEST_APPROVAL = createCallSet<'cancelRequest'>('route', 'CANCEL_REQUEST_APPROVAL')
export const CHECK_PAUSED_REQUESTS = createCallSet<'fetchForPausedRequests'>('route', 'CHECK_PAUSED_REQUESTS')
export const FETCH_ROUTE_PATH = answers('FETCH_ROUTE_PATH')
export const REOPEN_ROUTE = answers('REOPEN_ROUTE')
export const SEND_ROUTE_DELAY = answers('SEND_ROUTE_DELAY')

export const [ARRIVE_DESTINATION_IF_POSSIBLE, arriveDestinationIfPossible] = define(
  'ARRIVE_DESTINATION_IF_POSSIBLE',
)
export const [COMPLETE_ROUTE_IF_POSSIBLE, completeRouteIfPossible] = define('COMPLETE_ROUTE_IF_POSSIBLE')
/** For what must go on after a restart. An item that's planned already stays as it is. */
export const [PLANNED_AGENDA, planAgenda] = define('PLANNED_AGENDA', (...items: AgendaItem[]) => items)
export const [FINISHED_AGENDA_ITEM, finishAgendaItem] = define(
  'FINISHED_AGENDA_ITEM',
  (item: AgendaItem) => item,
)
/** The time in which a manager could have answered is over. */
export const [APPROVAL_ITS_OVER, approvalItsOver] = define('APPROVAL_ITS_OVER')
export const [CONFIRM_OFFLINE_APPROVAL, confirmOfflineApproval] = define('CONFIRM_OFFLINE_APPROVAL')
export const [CHANGED_RETURNED_VALUE, changeReturnedValue] = define(
  'CHANGED_RETURNED_VALUE',
  (amount: number) => amount,
)
/** `ignoreClientSide` has the server's route win over what the phone hasn't sent yet. */
export const [SYNC_ROUTE_REQUESTED, syncRoute] = define(
  'SYNC_ROUTE_REQUESTED',
  (syncOnQueue: boolean = false, ignoreClientSide: boolean = false) => ({ syncOnQueue, ignoreClientSide }),
)
export const [SAVE_LAST_COMPLETED_ROUTE_ID, saveLastCompletedRouteId] = define(
  'SAVE_LAST_COMPLETED_ROUTE_ID',
  (routeId: Id) => routeId,
)
/** The route of an earlier login stays on the phone, because the server doesn't know all that was done there. */
export const [KEPT_ROUTE, keepRoute] = define('KEPT_ROUTE')
export const [RESET_ROUTE_REDUCER_STATE, resetRouteReducerState] = define('RESET_ROUTE_REDUCER_STATE')

export const helpersListPageActions = createItemsFilterActions('route', 'helpersListPage')
export const loanManagementTabActions = createItemsFilterActions('route', 'loanManagementTab')
export const loanPackagingPageActions = createItemsFilterActions('route', 'loanPackagingPage')
export const pendingPaymentsTabActions = createItemsFilterActions('route', 'pendingPaymentsTab')
export const intactItemsTabActions = createItemsFilterActions('route', 'intactItemsTab')
export const damagedItemsTabActions = createItemsFilterActions('route', 'damagedItemsTab')
export const missingItemsTabActions = createItemsFilterActions('route', 'missingItemsTab')
export const canceledProductsActions = createItemCheckingActions('route', 'canceledProducts')
export const deliveredProductsActions = createItemCheckingActions('route', 'deliveredProducts')
