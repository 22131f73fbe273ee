import { createItemsFilterReducer } from '../../fragments/itemsFilter'
import type { PayloadOf } from '../../store/action'
import { createReducer, on, type Reducer, replaceOn, within } from '../../store/reducer'
import {
  ARRIVE_ALL_STOPS,
  addAdditionalMaterialsPageActions,
  addOrderItemsTabActions,
  CLEAN_BULK_ARRIVE_INFO,
  CONFIRM_VALID_TOKEN,
  DELETE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS,
  deliveryDetailActions,
  doneStopsTabActions,
  type FETCH_ROUTE_DETAILS,
  FINISH_BULK_ARRIVE,
  getAllSkusWithPricesActions,
  PREPARE_BULK_ARRIVE,
  pendingStopsTabActions,
  pickupProductsPageActions,
  productUnloadActions,
  RESET_STOP_TYPE_SELECTION,
  reorderStopsPageActions,
  SAVE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS,
  SELECT_LOCATION,
  SELECT_STOP,
  SET_BULK_ARRIVE_KEY,
  SET_BULK_STOP_CANCEL_TYPE,
  SET_START_TIME_BULKARRIVE,
  SWIPE_STOP,
  TOGGLE_BULK_STOP,
  TOGGLE_EDIT_MODE,
  TOGGLE_STOP_TYPE_SELECTION,
  UPDATE_STOP_SEARCH,
  UPDATE_TOKEN_VALIDATION,
} from '../actions'
import { createItemCheckingReducer, withoutSearch } from '../itemChecking/itemChecking'
import { createDraftCases } from './drafts'
import { quantityCases } from './newOrderQuantities'
import { pickupCases } from './pickups'
import { recordedCases } from './recordedAtStop'
import type { Draft, PickupProductsPage, StopState } from './state'

const getAllSkusWithPrices = createItemsFilterReducer(getAllSkusWithPricesActions)
const addOrderItemsTab = createItemsFilterReducer(addOrderItemsTabActions)
const doneStopsTab = createItemsFilterReducer(doneStopsTabActions)
const pendingStopsTab = createItemsFilterReducer(pendingStopsTabActions)
const reorderStopsPage = createItemsFilterReducer(reorderStopsPageActions)
const addAdditionalMaterialsPage = createItemsFilterReducer(addAdditionalMaterialsPageActions)
/** Its reset also drops what was typed on the page. */
const pickupProductsPage = createItemsFilterReducer(
  pickupProductsPageActions,
) as unknown as Reducer<PickupProductsPage>
const deliveryDetail = createItemCheckingReducer(deliveryDetailActions)
const productUnload = createItemCheckingReducer(productUnloadActions)

const NO_DRAFT: Draft = {
  newOrderDetails: {},
  newOrderDetailsWithMultipleUnits: {},
  newOrderClassId: undefined,
  pickupProductsPage: pickupProductsPage.initialState,
}

const initialState: StopState = {
  ...NO_DRAFT,
  drafts: {},
  selectedConsignee: {},
  stopSignatureById: {},
  rateStarIndexById: {},
  feedbackCommentById: {},
  documentsStatusById: {},
  loanConsignedSKUStatusById: {},
  pendingCreditsStatusById: {},
  itemEditingMode: false,
  deliveredItemsByStopId: {},
  bulkArrivalStops: [],
  bulkArriveKey: 0,
  bulkStopCancel: '',
  tokenState: { isTokenInputValid: false, tokenValue: '' },
  consignedSkuCart: {},
  isNewSkuLoanConfirmed: false,
  dataToChangePaymentMethods: {},
  newPricesTemporaryState: {},
  temporaryNewOrderOfPendingStopsByList: {},
  stopIndexOnMap: 0,
  locationsNearQuery: '',
  getAllSkusWithPrices: getAllSkusWithPrices.initialState,
  addOrderItemsTab: addOrderItemsTab.initialState,
  doneStopsTab: doneStopsTab.initialState,
  pendingStopsTab: pendingStopsTab.initialState,
  reorderStopsPage: reorderStopsPage.initialState,
  addAdditionalMaterialsPage: addAdditionalMaterialsPage.initialState,
  deliveryDetail: deliveryDetail.initialState,
  productUnload: productUnload.initialState,
}

const NO_GROUP = {
  startTimeBulkArrive: undefined,
  arriveAllDate: undefined,
  bulkArriveRouteId: undefined,
  bulkArrivalStops: [],
}

/**
 * The server's newest group of stops that are served together. An answer may be older than a group that is still on
 * its way to the server: it never takes the driver back to an earlier one.
 */
export function followBulkArrival(
  before: StopState,
  { args, data }: PayloadOf<typeof FETCH_ROUTE_DETAILS.SUCCEEDED>,
): StopState {
  const { bulkArriveRouteId = args.routeId } = before
  const stop = bulkArriveRouteId === args.routeId ? before : { ...before, ...NO_GROUP }
  const stops = Object.values(data.entities.stops ?? {})
  if (stops.length === 0) return stop
  // A stop that the office has taken from another driver still has the number of a group there.
  if (stop.startTimeBulkArrive && stop.bulkArrivalStops.length > 0) return stop
  const newestGroup = Math.max(...stops.map(({ bulkArriveGroup = 0 }) => bulkArriveGroup))
  const bulkArriveKey = Math.max(stop.bulkArriveKey, newestGroup)
  const isUnderWay = stop.startTimeBulkArrive && newestGroup > 0 && newestGroup === bulkArriveKey
  const group = stops.filter(({ bulkArriveGroup }) => bulkArriveGroup === bulkArriveKey)
  return {
    ...stop,
    bulkArriveKey,
    bulkArrivalStops: isUnderWay ? group.map(({ key }) => key) : stop.bulkArrivalStops,
  }
}

const APPROVAL_CODE_LENGTH = 6

export const stopReducer = createReducer(
  initialState,
  within('getAllSkusWithPrices', getAllSkusWithPrices),
  within('addOrderItemsTab', addOrderItemsTab),
  within('doneStopsTab', doneStopsTab),
  within('pendingStopsTab', pendingStopsTab),
  within('reorderStopsPage', reorderStopsPage),
  within('addAdditionalMaterialsPage', addAdditionalMaterialsPage),
  within('pickupProductsPage', pickupProductsPage),
  within('deliveryDetail', deliveryDetail),
  within('productUnload', productUnload),

  createDraftCases(NO_DRAFT),
  on(SELECT_STOP, (stop, { stopId, stopKey, locationId }) => {
    stop.selectedStop = stopId
    stop.selectedStopKey = stopKey
    stop.selectedLocation = locationId
    stop.consignedSkuCart = {}
    stop.itemEditingMode = false
    stop.isNewSkuLoanConfirmed = false
  }),
  replaceOn(SELECT_STOP, stop => ({
    ...stop,
    deliveryDetail: withoutSearch(stop.deliveryDetail),
    productUnload: withoutSearch(stop.productUnload),
  })),
  on(SELECT_LOCATION, (stop, locationId) => {
    stop.selectedLocation = locationId
  }),
  on(TOGGLE_EDIT_MODE, stop => {
    stop.itemEditingMode = !stop.itemEditingMode
  }),
  recordedCases,
  quantityCases,
  pickupCases,

  on(SWIPE_STOP, (stop, { stopKey, index }) => {
    stop.currentStopSwiped = stopKey
    stop.stopIndexOnMap = index
  }),
  on(UPDATE_STOP_SEARCH, (stop, { query }) => {
    stop.locationsNearQuery = query
  }),
  on(TOGGLE_STOP_TYPE_SELECTION, (stop, stopTypeId) => {
    stop.selectedStopType = stop.selectedStopType === stopTypeId ? undefined : stopTypeId
  }),
  on(RESET_STOP_TYPE_SELECTION, stop => {
    stop.selectedStopType = undefined
  }),
  on(SAVE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS, (stop, { stops }) => {
    stop.temporaryNewOrderOfPendingStopsByList = stops
  }),
  on(DELETE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS, stop => {
    stop.temporaryNewOrderOfPendingStopsByList = {}
  }),

  on(TOGGLE_BULK_STOP, (stop, { stopKeys }) => {
    for (const key of stopKeys.filter(Boolean)) {
      const others = stop.bulkArrivalStops.filter(other => other !== key)
      stop.bulkArrivalStops = others.length < stop.bulkArrivalStops.length ? others : [...others, key]
    }
  }),
  on(SET_BULK_ARRIVE_KEY, (stop, group) => {
    stop.bulkArriveKey = group
  }),
  on(SET_START_TIME_BULKARRIVE, (stop, time) => {
    stop.startTimeBulkArrive = time
  }),
  on(PREPARE_BULK_ARRIVE.QUEUED, (stop, { args }) => {
    stop.bulkArriveRouteId = args.routeId
  }),
  on(ARRIVE_ALL_STOPS, (stop, { args }) => {
    stop.arriveAllDate = args.actualArrival
  }),
  replaceOn([CLEAN_BULK_ARRIVE_INFO, FINISH_BULK_ARRIVE.QUEUED], stop => ({ ...stop, ...NO_GROUP })),
  on(SET_BULK_STOP_CANCEL_TYPE, (stop, kind) => {
    stop.bulkStopCancel = kind
  }),

  on(UPDATE_TOKEN_VALIDATION, (stop, { token }) => {
    stop.tokenState = { isTokenInputValid: token.length === APPROVAL_CODE_LENGTH, tokenValue: token }
  }),
  on(CONFIRM_VALID_TOKEN, stop => {
    stop.tokenState = initialState.tokenState
  }),
)
