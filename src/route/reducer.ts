import { RESET_QUEUE_REDUCER_STATE } from '../calls/queue/actions'
import { createItemsFilterReducer, type ItemsFilterState } from '../fragments/itemsFilter'
import { timeText } from '../platform/clock'
import { isConflictError, isResetContentCode, prospectOf } from '../server/apiError'
import type { PayloadOf } from '../store/action'
import { createReducer, type Reducer, replaceOn, within } from '../store/reducer'
import {
  ADD_STOP,
  ARRIVE_DESTINATION,
  ARRIVE_DESTINATION_IF_POSSIBLE,
  CANCEL_STOP,
  CHANGED_RETURNED_VALUE,
  CLONE_STOP,
  COMPLETE_ROUTE,
  COMPLETE_ROUTE_IF_POSSIBLE,
  canceledProductsActions,
  damagedItemsTabActions,
  deliveredProductsActions,
  FETCH_LOCATIONS_NEAR,
  FETCH_ROUTE_DETAILS,
  FETCH_ROUTE_PATH,
  FINISHED_AGENDA_ITEM,
  helpersListPageActions,
  intactItemsTabActions,
  KEPT_ROUTE,
  loanManagementTabActions,
  loanPackagingPageActions,
  missingItemsTabActions,
  PLANNED_AGENDA,
  pendingPaymentsTabActions,
  REDELIVER_STOP,
  RESET_ROUTE_REDUCER_STATE,
  SAVE_LAST_COMPLETED_ROUTE_ID,
  START_ROUTE,
  SYNC_ROUTE_BY_NOTIFICATION,
  SYNC_ROUTE_REQUESTED,
  UNDELIVER_STOP,
  UPDATE_ENTITY_ACTUALS,
} from './actions'
import type { AgendaItem } from './agenda'
import { type DocumentsState, documentsReducer } from './documents/reducer'
import type { Ending } from './endings'
import { endingsReducer } from './endingsReducer'
import { countRest } from './entities/countRest'
import { getCurrentRoute } from './entities/currentRoute'
import { followPlan, forgetOutdatedPrices, forgetOutdatedTicks } from './entities/followPlan'
import {
  addNews,
  forgetLoad,
  isOfRequestedRoute,
  judgeLoad,
  type LoadOutcome,
  mergeLoad,
  supersedeLoads,
  supersedeOlder,
  withoutOnlineLoads,
} from './entities/load'
import { dropAll, mergeFields } from './entities/merge'
import { namesOthers } from './entities/namesOthers'
import { toPhoneIds } from './entities/phoneIds'
import { takeClone } from './entities/phoneRecords'
import { getIdsAtStops } from './entities/quantitiesAtStops'
import { entitiesReducer } from './entities/reducer'
import type { RouteEntitiesState } from './entities/state'
import { findStopByKey } from './entities/stopByKey'
import { withGroupArrival } from './entities/whoKnows'
import { createItemCheckingReducer, type ItemCheckingState, withoutRows } from './itemChecking/itemChecking'
import { getRowId } from './itemChecking/itemStatus'
import { locationFormReducer, type NewLocationForm } from './location/reducer'
import { LINE_ITEM, ORDER, STOP } from './recordKinds'
import type { Id, RouteTables } from './records'
import { type SelfBillingState, selfBillingReducer } from './selfBilling/reducer'
import { clearOutdatedSignatures } from './signedGoods'
import { followBulkArrival, stopReducer } from './stop/reducer'
import type { StopState } from './stop/state'
import { type TransportState, transportReducer } from './transport/reducer'

export interface RouteState {
  readonly entities: RouteEntitiesState
  readonly stop: StopState
  readonly transport: TransportState
  readonly location: NewLocationForm
  readonly selfBilling: SelfBillingState
  readonly documents: DocumentsState

  /** What became of the last answer that brought a route. */
  readonly loadOutcome?: LoadOutcome
  /** As an encoded polyline. */
  readonly routePath?: string
  /** Money that the driver hands back at the end of the route. */
  readonly returnedValue: number
  /** The office may have heard of it, and completed the route: until that's known it stays as it was told. */
  readonly isReturnedValueSent: boolean
  /** How often the quantities of delivered items are being computed: another time may begin before one is over. */
  readonly deliveriesInWork?: number
  readonly isArrivingDestinationOrCompletingRoute: boolean
  /** The office didn't take the last report of the arrival at the destination. */
  readonly isArrivalRefused: boolean
  readonly agenda: readonly AgendaItem[]
  /** 0: none. */
  readonly lastCompletedRouteId: Id
  /** Of an earlier login, and not loaded since. */
  readonly isLeftOver: boolean
  /** The office may see the route otherwise: only an answer that knows all that the driver did can tell. */
  readonly isDoubtful: boolean

  /** Visits that the driver ends without a delivery, until the office is told. */
  readonly endings: readonly Ending[]

  readonly loanManagementTab: ItemsFilterState
  readonly loanPackagingPage: ItemsFilterState
  readonly pendingPaymentsTab: ItemsFilterState
  readonly helpersListPage: ItemsFilterState
  readonly intactItemsTab: ItemsFilterState
  readonly damagedItemsTab: ItemsFilterState
  readonly missingItemsTab: ItemsFilterState
  readonly deliveredProducts: ItemCheckingState
  readonly canceledProducts: ItemCheckingState
}

const loanManagementTab = createItemsFilterReducer(loanManagementTabActions)
const loanPackagingPage = createItemsFilterReducer(loanPackagingPageActions)
const pendingPaymentsTab = createItemsFilterReducer(pendingPaymentsTabActions)
const helpersListPage = createItemsFilterReducer(helpersListPageActions)
const intactItemsTab = createItemsFilterReducer(intactItemsTabActions)
const damagedItemsTab = createItemsFilterReducer(damagedItemsTabActions)
const missingItemsTab = createItemsFilterReducer(missingItemsTabActions)
const deliveredProducts = createItemCheckingReducer(deliveredProductsActions)
const canceledProducts = createItemCheckingReducer(canceledProductsActions)

const initialState: RouteState = {
  entities: entitiesReducer.initialState,
  stop: stopReducer.initialState,
  transport: transportReducer.initialState,
  location: locationFormReducer.initialState,
  selfBilling: selfBillingReducer.initialState,
  documents: documentsReducer.initialState,
  returnedValue: 0,
  isReturnedValueSent: false,
  isArrivingDestinationOrCompletingRoute: false,
  isArrivalRefused: false,
  agenda: [],
  lastCompletedRouteId: 0,
  isLeftOver: false,
  isDoubtful: false,
  endings: endingsReducer.initialState,
  loanManagementTab: loanManagementTab.initialState,
  loanPackagingPage: loanPackagingPage.initialState,
  pendingPaymentsTab: pendingPaymentsTab.initialState,
  helpersListPage: helpersListPage.initialState,
  intactItemsTab: intactItemsTab.initialState,
  damagedItemsTab: damagedItemsTab.initialState,
  missingItemsTab: missingItemsTab.initialState,
  deliveredProducts: deliveredProducts.initialState,
  canceledProducts: canceledProducts.initialState,
}

/** What was fetched at login, for any route. */
const keepDownloads = ({ entities }: RouteState): RouteEntitiesState => ({
  ...initialState.entities,
  entities: { ...initialState.entities.entities, sizeAliases: entities.entities.sizeAliases },
  locationsOffline: entities.locationsOffline,
  pendingLoads: supersedeLoads(entities),
  requestedRouteId: entities.requestedRouteId,
})

/** Another route starts afresh, but for what was fetched for it or is no part of a route. */
const forgetOtherRoute = (route: RouteState): RouteState => ({
  ...initialState,
  routePath: route.routePath,
  entities: { ...keepDownloads(route), skuPrices: route.entities.skuPrices },
  selfBilling: route.selfBilling,
  documents: route.documents,
  stop: { ...route.stop, bulkArriveKey: 0 },
})

/**
 * Orders may come to a stop that this phone doesn't know: another one has brought a second visit, or this one did, and the
 * app died before it had stored that. What was done at the first says nothing of the second.
 */
function takeNewVisits(route: RouteState, { stops = {} }: Partial<RouteTables>, routeId: Id): RouteState {
  const known = route.entities.entities.stops
  let taken = route
  for (const visit of Object.values(stops)) {
    if (known[visit.id]) continue
    const original = Object.values(known).findLast(({ orders }) =>
      orders?.some(order => visit.orders?.includes(order)),
    )
    if (!original) continue
    const moved = takeClone(
      taken.entities,
      { stops: { [visit.id]: visit } },
      { routeId, originalStopKey: original.key },
    )
    taken = uncheckItems({ ...taken, entities: moved }, [visit.key])
  }
  return taken
}

/** Decides once, before anything is reset, what becomes of an answer that brings a route. */
function takeLoad(
  route: RouteState,
  answer: PayloadOf<typeof FETCH_ROUTE_DETAILS.SUCCEEDED>,
  time: string,
): RouteState {
  const { args, data } = answer
  const loadOutcome = judgeLoad(route.entities, args, data.entities)
  const entities = loadOutcome === 'ignored' ? route.entities : supersedeOlder(route.entities, args)
  const answered = { ...route, loadOutcome, entities: forgetLoad(entities, args) }
  if (loadOutcome === 'ignored' || loadOutcome === 'gone') return answered
  const [known, tables] =
    loadOutcome === 'first'
      ? [forgetOtherRoute(answered), data.entities]
      : [answered, toPhoneIds(entities.entities, data.entities)]
  const prepared = takeNewVisits(known, tables, args.routeId)
  const stop = followBulkArrival(prepared.stop, answer)
  return {
    ...prepared,
    loadOutcome,
    isLeftOver: false,
    isReturnedValueSent: false,
    isDoubtful: loadOutcome === 'news' && (route.isDoubtful || namesOthers(known.entities.entities, tables)),
    entities: mergeLoad(prepared.entities, loadOutcome, args, withGroupArrival(tables, stop), time),
    stop,
  }
}

/** The office tells what it changed on the route. */
function takeNotice(
  route: RouteState,
  { args, data }: PayloadOf<typeof SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED>,
  lastSyncDate: string,
): RouteState {
  const notice = { ...args, hasLoadedRouteBefore: true, ignoreClientSide: false }
  const loadOutcome = judgeLoad(route.entities, notice, data.entities)
  if (loadOutcome !== 'news') return { ...route, loadOutcome }
  const tables = toPhoneIds(route.entities.entities, data.entities)
  const known = takeNewVisits(route, tables, args.routeId)
  return {
    ...known,
    loadOutcome,
    // It only adds to what the phone has, and tells little of what is new.
    isDoubtful: route.isDoubtful || namesOthers(route.entities.entities, tables),
    entities: { ...addNews(known.entities, tables), lastSyncDate },
  }
}

/** What nobody has counted follows the plan that has just come. */
function withNewPlan(before: RouteState, route: RouteState): RouteState {
  const planned = followPlan(countRest(before.entities, route.entities))
  const entities = forgetOutdatedPrices(before.entities, planned, route.stop.deliveryDetail)
  const stop = forgetOutdatedTicks(before.entities, planned, route.stop)
  return clearOutdatedSignatures(before, { ...route, entities, stop })
}

/** The route is done. The numbers of invoices and forms go on, and so does what only a login fetches. */
const endRoute = (route: RouteState): RouteState => ({
  ...initialState,
  lastCompletedRouteId: route.lastCompletedRouteId,
  entities: keepDownloads(route),
  documents: {
    ...initialState.documents,
    prePrintedNumber: route.documents.prePrintedNumber,
    actualOrderInvoice: route.documents.actualOrderInvoice,
    invoiceAtPrinter: route.documents.invoiceAtPrinter,
    mobileDocumentTemplates: route.documents.mobileDocumentTemplates,
  },
  stop: {
    ...initialState.stop,
    arriveAllDate: route.stop.arriveAllDate,
    startTimeBulkArrive: route.stop.startTimeBulkArrive,
    bulkArriveRouteId: route.stop.bulkArriveRouteId,
  },
})

/** What was checked for a delivery that didn't take place. A second visit brings the same items and documents. */
function uncheckItems(route: RouteState, stopKeys: readonly string[]): RouteState {
  const { entities, stop } = route
  const stopIds = stopKeys.flatMap(key => findStopByKey(entities.entities, key)?.id ?? [])
  const { stops, orders, lineItems } = getIdsAtStops(entities.entities, stopIds)
  const rows = [
    ...stops.map(id => getRowId(STOP, id)),
    ...orders.map(id => getRowId(ORDER, id)),
    ...lineItems.map(id => getRowId(LINE_ITEM, id)),
  ]
  const documents = stops.flatMap(id => entities.entities.stops[id]?.stopDocuments ?? [])
  const invoices = orders.flatMap(id => entities.entities.orders[id]?.orderInvoices ?? [])
  const { stopDocument = {}, orderInvoice = {} } = stop.documentsStatusById
  const uncheck = (list: ItemCheckingState): ItemCheckingState => ({
    ...list,
    currentValidations: dropAll(list.currentValidations, rows),
    unreportedChecks: list.unreportedChecks?.filter(row => !rows.includes(row)),
  })
  return {
    ...route,
    stop: {
      ...stop,
      deliveryDetail: uncheck(stop.deliveryDetail),
      productUnload: uncheck(stop.productUnload),
      documentsStatusById: {
        stopDocument: dropAll(stopDocument, documents),
        orderInvoice: dropAll(
          orderInvoice,
          invoices.flatMap(({ orderInvoiceId, id }) => orderInvoiceId ?? id ?? []),
        ),
      },
    },
  }
}

const plan = (route: RouteState, ...items: readonly AgendaItem[]): RouteState => ({
  ...route,
  agenda: [...new Set([...route.agenda, ...items])],
})

export const reducer: Reducer<RouteState> = createReducer(
  initialState,
  replaceOn(FETCH_ROUTE_DETAILS.SUCCEEDED, (route, answer, { at = 0 }) =>
    withNewPlan(route, takeLoad(route, answer, timeText(at))),
  ),
  replaceOn(SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED, (route, answer, { at = 0 }) =>
    withNewPlan(route, takeNotice(route, answer, timeText(at))),
  ),

  within('stop', stopReducer),
  within('transport', transportReducer),
  within('entities', entitiesReducer),
  within('location', locationFormReducer),
  within('selfBilling', selfBillingReducer),
  within('documents', documentsReducer),
  within('endings', endingsReducer),
  within('loanManagementTab', loanManagementTab),
  within('loanPackagingPage', loanPackagingPage),
  within('pendingPaymentsTab', pendingPaymentsTab),
  within('helpersListPage', helpersListPage),
  within('intactItemsTab', intactItemsTab),
  within('damagedItemsTab', damagedItemsTab),
  within('missingItemsTab', missingItemsTab),
  within('deliveredProducts', deliveredProducts),
  within('canceledProducts', canceledProducts),

  replaceOn([REDELIVER_STOP.QUEUED, UNDELIVER_STOP.QUEUED], (route, { args }) =>
    uncheckItems(route, args.stopKeys),
  ),
  replaceOn(CANCEL_STOP.QUEUED, (route, { args }) =>
    uncheckItems(
      route,
      args.stopsKeys.map(({ key }) => key),
    ),
  ),
  replaceOn(CLONE_STOP.SUCCEEDED, (route, { data }) =>
    uncheckItems(
      route,
      Object.values(data.entities.stops ?? {}).map(({ key }) => key),
    ),
  ),
  replaceOn(UPDATE_ENTITY_ACTUALS.REQUESTED, route => ({
    ...route,
    deliveriesInWork: (route.deliveriesInWork ?? 0) + 1,
  })),
  replaceOn([UPDATE_ENTITY_ACTUALS.SUCCEEDED, UPDATE_ENTITY_ACTUALS.FAILED], route => ({
    ...route,
    deliveriesInWork: Math.max(0, (route.deliveriesInWork ?? 0) - 1),
  })),
  replaceOn(CHANGED_RETURNED_VALUE, (route, returnedValue) =>
    route.isReturnedValueSent ? route : { ...route, returnedValue },
  ),
  replaceOn(COMPLETE_ROUTE.REQUESTED, route => ({ ...route, isReturnedValueSent: true })),
  replaceOn(COMPLETE_ROUTE.FAILED, (route, { error }) =>
    error.status !== undefined && prospectOf(error) === 'refused'
      ? { ...route, isReturnedValueSent: false }
      : route,
  ),
  // What is thrown away unsent never happened for the office. A new stop may be there though its answer was lost.
  replaceOn([SYNC_ROUTE_REQUESTED, RESET_QUEUE_REDUCER_STATE, ADD_STOP.FAILED, CLONE_STOP.FAILED], route => ({
    ...route,
    isDoubtful: true,
  })),
  // Of a slow search the driver may have typed more since.
  replaceOn(FETCH_LOCATIONS_NEAR.SUCCEEDED, (route, { args: { query = '' }, data: locationsNear }) =>
    query === route.stop.locationsNearQuery
      ? { ...route, entities: mergeFields(route.entities, { locationsNear }) }
      : route,
  ),
  replaceOn(FETCH_ROUTE_PATH.SUCCEEDED, (route, { args, data }) =>
    isOfRequestedRoute(route.entities, args) ? { ...route, routePath: data } : route,
  ),

  replaceOn([ARRIVE_DESTINATION_IF_POSSIBLE, COMPLETE_ROUTE_IF_POSSIBLE], route => ({
    ...route,
    isArrivingDestinationOrCompletingRoute: true,
  })),
  replaceOn(
    [
      ARRIVE_DESTINATION.SUCCEEDED,
      ARRIVE_DESTINATION.FAILED,
      COMPLETE_ROUTE.SUCCEEDED,
      COMPLETE_ROUTE.FAILED,
    ],
    route => ({ ...route, isArrivingDestinationOrCompletingRoute: false }),
  ),
  replaceOn(ARRIVE_DESTINATION_IF_POSSIBLE, route => ({ ...route, isArrivalRefused: false })),
  replaceOn(ARRIVE_DESTINATION.FAILED, (route, { error }) => ({
    ...route,
    isArrivalRefused: isConflictError(error) || isResetContentCode(error),
  })),

  replaceOn(START_ROUTE.SUCCEEDED, route => plan(route, 'explainLateStart', 'beginDriving')),
  replaceOn(COMPLETE_ROUTE.SUCCEEDED, (route, { args }) =>
    getCurrentRoute(route.entities.entities)?.id === args.routeId
      ? plan(route, 'explainLateEnd', 'endDuty', 'confirmCompletion', 'leaveRoute')
      : route,
  ),
  replaceOn(PLANNED_AGENDA, (route, items) => plan(route, ...items)),
  replaceOn(FINISHED_AGENDA_ITEM, (route, item) => ({
    ...route,
    agenda: route.agenda.filter(other => other !== item),
  })),

  replaceOn(SAVE_LAST_COMPLETED_ROUTE_ID, (route, lastCompletedRouteId) => ({
    ...route,
    lastCompletedRouteId,
  })),
  replaceOn(KEPT_ROUTE, route => ({ ...route, isLeftOver: true })),
  replaceOn(RESET_ROUTE_REDUCER_STATE, endRoute),
)

/** What dies with the page isn't stored: running calls, and rows that are built anew when they're shown. */
export const toStored = (route: RouteState): RouteState => ({
  ...route,
  deliveriesInWork: 0,
  entities: {
    ...route.entities,
    isFetchingRouteDetails: false,
    isAddingStop: false,
    pendingLoads: withoutOnlineLoads(route.entities),
  },
  stop: {
    ...route.stop,
    // A supervisor's code is nobody else's business.
    tokenState: stopReducer.initialState.tokenState,
    deliveryDetail: withoutRows(route.stop.deliveryDetail),
    productUnload: withoutRows(route.stop.productUnload),
  },
  deliveredProducts: withoutRows(route.deliveredProducts),
  canceledProducts: withoutRows(route.canceledProducts),
})

declare module '../store/state' {
  interface RootState {
    readonly route: ReturnType<typeof reducer>
  }
}
