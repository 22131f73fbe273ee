import { createItemsFilterActions } from '../../fragments/itemsFilter'
import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers, createCallSet } from '../../server/callSet'
import type { OrderPaymentRecord, SizeAliases, Sizes, SkuRecord } from '../../server/records'
import type { BULK_STOP_CANCEL_ALL, BULK_STOP_CANCEL_SELECTED } from '../constants'
import { createItemCheckingActions } from '../itemChecking/itemChecking'
import type { ItemCheckingRow, ItemEdit, ItemValidation } from '../itemChecking/rows'
import type { ConsignedSkuInWork, Id, Ref, SizeAlias, Table, Time } from '../records'

export type DocumentKind = 'stopDocument' | 'orderInvoice'

export type QuantityName = 'firstQuantity' | 'secondQuantity' | 'thirdQuantity'

/** A product that can be picked up at the stop. */
export interface PickupItem extends Ref, Sizes, SizeAliases {
  readonly sku?: SkuRecord
}

export interface AdditionalMaterial extends Ref {
  readonly sku?: SkuRecord
  readonly price?: number
  readonly picked?: boolean
  readonly pickedDirtyValue?: boolean
  readonly isDirty?: boolean
}

/** How an order is split between payment methods, while the driver edits it. */
export interface PaymentPageData {
  readonly totalAmount?: number
  readonly orderPayments?: readonly OrderPaymentRecord[]
}

/** An edit that changes an order's total, and waits until the payments fit it again. */
export interface NewPrices {
  readonly newOrderTotalPrice: number
  readonly lineItems: readonly { readonly lineItemId: Id; readonly newLineItemTotalPrice: number }[]
  readonly item: ItemCheckingRow
  readonly validation?: ItemValidation
  readonly reason?: Id
}

export interface SequencedStop extends Ref {
  readonly plannedSequenceNum?: number
}

const answers = createAnswers('stop')
const define = createPlainActions('stop')

// Events. They name stops by their keys, and count as soon as they're queued.

export const ARRIVE_STOP = answers('ARRIVE_STOP')
export const START_SERVICE = answers('START_SERVICE')
export const DEPART_STOP = answers('DEPART_STOP')

interface OfSelectedStop {
  readonly stopId?: Id
}
export const CANCEL_STOP = answers<'CANCEL_STOP', OfSelectedStop>('CANCEL_STOP')
export const UNDELIVER_STOP = answers<'UNDELIVER_STOP', OfSelectedStop>('UNDELIVER_STOP')
/** The driver comes again later: the phone adds a stop for that. */
export const REDELIVER_STOP = answers<'REDELIVER_STOP', OfSelectedStop>('REDELIVER_STOP')
export const CLONE_STOP = answers('CLONE_STOP')

export const PREPARE_BULK_ARRIVE = answers('PREPARE_BULK_ARRIVE')
export const FINISH_BULK_ARRIVE = answers('FINISH_BULK_ARRIVE')
export const CANCEL_BULK_ARRIVE = answers('CANCEL_BULK_ARRIVE')

export const INFORM_NEXT_STOP = answers('INFORM_NEXT_STOP')
export const SEND_STOPS_TO_REORDER = answers('SEND_STOPS_TO_REORDER')

/** Where the phone was at an event; each kind of event has a call of its own. */
export const SEND_STOP_GEOLOCATION = answers('SEND_STOP_GEOLOCATION')
export const SEND_STOP_SIGNATURE = answers<'SEND_STOP_SIGNATURE', { readonly stopId: Id }>(
  'SEND_STOP_SIGNATURE',
)
export const SEND_CONSIGNEE = answers('SEND_CONSIGNEE')
export const SEND_REASON_TO_NOT_SIGN_STOP = answers('SEND_REASON_TO_NOT_SIGN_STOP')
export const REQUEST_APPROVAL = createCallSet<'requestForApproval'>('stop', 'REQUEST_APPROVAL')

export const ADD_CONSIGNED_SKU = answers('ADD_CONSIGNED_SKU')
export const RESOLVE_CONSIGNED_SKU = answers('RESOLVE_CONSIGNED_SKU')
export const RESOLVE_PENDING_PAYMENT = answers('RESOLVE_PENDING_PAYMENT')
export const SEND_DOCUMENT = answers('SEND_DOCUMENT')
export const SEND_ORDER_LIST = answers('SEND_ORDER_LIST')
export const SEND_LINE_ITEM_LIST = answers('SEND_LINE_ITEM_LIST')

/** What another app names by key is looked up. */
export const FETCH_LOCATION_ID = answers<
  'FETCH_LOCATION_ID',
  { readonly stopTypeKey: string; readonly stopKey: string }
>('FETCH_LOCATION_ID')
export const FETCH_SKU_ID = answers('FETCH_SKU_ID')

// Choosing stops, in lists and on the map.

interface StopToSelect extends Ref {
  readonly key?: string
  readonly location?: Id | Partial<Ref>
}
const idOf = (related?: Id | Partial<Ref>) => (typeof related === 'object' ? related.id : related)
/** Without a stop none is selected any more. */
export const [SELECT_STOP, selectStop] = define('SELECT_STOP', (stop?: StopToSelect) => ({
  stopId: stop?.id ?? 0,
  stopKey: stop?.key ?? '',
  locationId: idOf(stop?.location),
}))
export const [SELECT_LOCATION, selectLocation] = define('SELECT_LOCATION', (locationId?: Id) => locationId)
export const [SWIPE_STOP, swipeStop] = define('SWIPE_STOP', (stopKey: string, index: number) => ({
  stopKey,
  index,
}))

export const [UPDATE_STOP_SEARCH, updateStopSearch] = define(
  'UPDATE_STOP_SEARCH',
  (query: string, lastPosition?: { readonly latitude?: number; readonly longitude?: number }) => ({
    query,
    lastPosition,
  }),
)
export const [ANNOUNCE_ADD_STOP, announceAddStop] = define('ANNOUNCE_ADD_STOP')
/** Chooses a stop type by its id, or takes the choice back. */
export const [TOGGLE_STOP_TYPE_SELECTION, toggleStopTypeSelection] = define(
  'TOGGLE_STOP_TYPE_SELECTION',
  (stopTypeId: Id) => stopTypeId,
)
export const [RESET_STOP_TYPE_SELECTION, resetStopTypeSelection] = define('RESET_STOP_TYPE_SELECTION')
export const [CLONE_STOP_ANNOUNCED, announceCloneStop] = define(
  'CLONE_STOP_ANNOUNCED',
  (stopKeys: readonly string[]) => stopKeys,
)

/** The order into which the driver drags the pending stops, by the ids of their rows. */
export const [SAVE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS, saveTemporaryNewOrderOfPendingStops] = define(
  'SAVE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS',
  (stops: Table<SequencedStop>) => ({ stops }),
)
export const [DELETE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS, deleteTemporaryNewOrderPendingStops] = define(
  'DELETE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS',
)
export const [SAVE_STOPS_REORDERED_ON_SERVER, saveStopsReorderedOnServer] = define(
  'SAVE_STOPS_REORDERED_ON_SERVER',
)

// Arriving, also at several stops at once, and leaving.

/** Carries its values like a queued call, so that both arrivals are read alike. */
export const [ARRIVE_ALL_STOPS, arriveAllStops] = define(
  'ARRIVE_ALL_STOPS',
  (actualArrival: Time, stopKeys: readonly string[]) => ({ args: { actualArrival, stopKeys } }),
)
export const [TOGGLE_BULK_STOP, selectBulkStop] = define(
  'TOGGLE_BULK_STOP',
  (row: { readonly stopKeys: readonly string[] }) => row,
)
export const [SET_BULK_ARRIVE_KEY, setBulkArriveKey] = define('SET_BULK_ARRIVE_KEY', (group: number) => group)
export const [SET_START_TIME_BULKARRIVE, setStartTimeBulkArrive] = define(
  'SET_START_TIME_BULKARRIVE',
  (time: Time) => time,
)
export const [UPDATE_BULK_ARRIVAL_ITEMS_SIZE, updateBulkArrivalSizes] = define(
  'UPDATE_BULK_ARRIVAL_ITEMS_SIZE',
  (stops: readonly Ref[]) => stops.map(({ id }) => String(id)),
)
export const [PREPARE_FINISH_BULK_ARRIVE, prepareFinishBulkArrive] = define('PREPARE_FINISH_BULK_ARRIVE')
export const [CLEAN_BULK_ARRIVE_INFO, cleanBulkArriveInfo] = define('CLEAN_BULK_ARRIVE_INFO')
export const [SET_BULK_STOP_CANCEL_TYPE, setBulkStopCancelType] = define(
  'SET_BULK_STOP_CANCEL_TYPE',
  (kind: typeof BULK_STOP_CANCEL_ALL | typeof BULK_STOP_CANCEL_SELECTED) => kind,
)
export const [DEPART_STOP_ANNOUNCED, announceDepartStop] = define(
  'DEPART_STOP_ANNOUNCED',
  (stopKeys: readonly string[], actualDeparture: Time) => ({ stopKeys, actualDeparture }),
)
/** All items of the stop are handed over. */
export const [DELIVER_ITEMS, deliverItems] = define('DELIVER_ITEMS', (stopId: Id) => stopId)

// Documents, loans and pending credits at the stop.

const ofDocument = (type: DocumentKind, documentItem: Id) => ({ type, documentItem })
export const [SELECT_DOCUMENT_DELIVERY, selectDocumentDelivery] = define(
  'SELECT_DOCUMENT_DELIVERY',
  ofDocument,
)
/** Undecided again. */
export const [SELECT_DOCUMENT_UNDELIVERY, selectDocumentUndelivery] = define(
  'SELECT_DOCUMENT_UNDELIVERY',
  ofDocument,
)
export const [CANCEL_DOCUMENT_DELIVERY, cancelDocumentDelivery] = define(
  'CANCEL_DOCUMENT_DELIVERY',
  ofDocument,
)

export const [SELECT_CONSIGNED_SKU, selectConsignedSku] = define(
  'SELECT_CONSIGNED_SKU',
  (consignedSku: ConsignedSkuInWork, isRecovering: boolean) => ({ consignedSku, isRecovering }),
)
export const [ADDED_CONSIGNED_SKU_TO_CART, addConsignedSkuToCart] = define(
  'ADDED_CONSIGNED_SKU_TO_CART',
  (consignedSku: ConsignedSkuInWork, values: Partial<ConsignedSkuInWork>) => ({ consignedSku, values }),
)
export const [SET_CONSIGNED_SKU_CART, setSkuCartData] = define(
  'SET_CONSIGNED_SKU_CART',
  (data: Table<ConsignedSkuInWork>) => ({ data }),
)
/** What came back of a loan, and what didn't. */
export const [RECEIVED_CONSIGNED_SKU, receivedConsignedSKU] = define(
  'RECEIVED_CONSIGNED_SKU',
  (consignedSku: ConsignedSkuInWork) => consignedSku,
)
export const [MISSED_CONSIGNED_SKU, missedConsignedSKU] = define(
  'MISSED_CONSIGNED_SKU',
  (consignedSku: ConsignedSkuInWork) => consignedSku,
)
/** Without a value it's turned round. */
export const [TOGGLE_IS_NEW_SKU_LOAN_CONFIRMED, toggleIsNewSkuLoanConfirmed] = define(
  'TOGGLE_IS_NEW_SKU_LOAN_CONFIRMED',
  (isConfirmed?: boolean) => isConfirmed,
)
export const [PAY_PENDING_CREDIT, payPendingCredit] = define(
  'PAY_PENDING_CREDIT',
  (transactionId: Id, amountPayed: number, paymentMethod?: Id, paymentDocument?: string) => ({
    transactionId,
    amountPayed,
    paymentMethod,
    paymentDocument,
  }),
)

// New orders, pickups and additional materials, before they're confirmed.

export const [CHANGE_ORDER_DETAILS, changeOrderDetails] = define(
  'CHANGE_ORDER_DETAILS',
  (productId: Id, quantity: number) => ({ productId, quantity }),
)
export const [CANCEL_ORDER_DETAILS, cancelOrderDetails] = define(
  'CANCEL_ORDER_DETAILS',
  (productId: Id) => productId,
)
export const [CLEAN_ORDER_DETAILS, cleanOrderDetails] = define('CLEAN_ORDER_DETAILS')

export const [CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS, changeOrderDetailsWithMultipleUnits] = define(
  'CHANGE_ORDER_DETAILS_WITH_MULTIPLE_UNITS',
  (
    productId: Id,
    key: QuantityName,
    quantity: number,
    sizeAlias: SizeAlias,
    limit: number | null = null,
    conversionQty: number = 1,
  ) => ({ productId, key, quantity, sizeAlias, limit, conversionQty }),
)
export const [CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS, cancelOrderDetailsWithMultipleUnits] = define(
  'CANCEL_ORDER_DETAILS_WITH_MULTIPLE_UNITS',
  (productId: Id) => productId,
)
export const [CLEAN_ORDER_DETAILS_WITH_MULTIPLE_UNITS, cleanOrderDetailsWithMultipleUnits] = define(
  'CLEAN_ORDER_DETAILS_WITH_MULTIPLE_UNITS',
)

export const [INIT_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, initPickupOrderDetailsWithMultipleUnits] =
  define('INIT_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS', (items: Table<PickupItem>) => ({ items }))
export const [CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, changePickupOrderDetailsWithMultipleUnits] =
  define(
    'CHANGE_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS',
    (
      productId: Id,
      key: Exclude<QuantityName, 'thirdQuantity'>,
      quantity: number,
      sizeAlias: SizeAlias | undefined,
      limit: number | null = null,
      conversionQty: number = 1,
      isAdditional: boolean = false,
      currentItem?: PickupItem,
    ) => ({ productId, key, quantity, sizeAlias, limit, conversionQty, isAdditional, currentItem }),
  )
const nothing = () => ({})
export const [CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, confirmPickupOrderDetailsWithMultipleUnits] =
  define('CONFIRM_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS', nothing)
export const [CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS, cleanPickupOrderDetailsWithMultipleUnits] =
  define('CLEAN_PICKUP_ORDER_DETAILS_WITH_MULTIPLE_UNITS', nothing)
export const [CLEAN_PICKUP_DETAILS, cleanPickupDetails] = define('CLEAN_PICKUP_DETAILS', nothing)

export const [INIT_ADDITIONAL_MATERIAL_LIST, initAdditionalMaterialList] = define(
  'INIT_ADDITIONAL_MATERIAL_LIST',
  (materials: Table<AdditionalMaterial>) => materials,
)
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

// Prices and payments.

export const [CHECK_PRICES_AFTER_EDIT_ITEM, checkPricesAfterEditItem] = define(
  'CHECK_PRICES_AFTER_EDIT_ITEM',
  (item: ItemCheckingRow, validation: ItemEdit) => ({ item, validation }),
)
export const [CHECK_PRICES_AFTER_TOGGLE_ITEM, checkPricesAfterToggleItem] = define(
  'CHECK_PRICES_AFTER_TOGGLE_ITEM',
  (item: ItemCheckingRow) => ({ item }),
)
export const [SAVE_NEW_PRICES_DATA, saveNewPricesData] = define(
  'SAVE_NEW_PRICES_DATA',
  (prices: NewPrices & { readonly orderId: Id }) => prices,
)
export const [REMOVE_NEW_PRICES_FROM_ORDER, removeNewPricesFromOrder] = define(
  'REMOVE_NEW_PRICES_FROM_ORDER',
  (orderId: Id) => ({ orderId }),
)
export const [SET_DATA_TO_SHOW_MULTIPLE_PAYMENT_METHOD_PAGE, setDataToShowMultiplePaymentMethodPage] = define(
  'SET_DATA_TO_SHOW_MULTIPLE_PAYMENT_METHOD_PAGE',
  (data: PaymentPageData) => data,
)
/** `sequence` counts from 1. */
export const [UPDATE_PAYMENT_DOCUMENT_TO_ORDER, updatePaymentDocumentToOrder] = define(
  'UPDATE_PAYMENT_DOCUMENT_TO_ORDER',
  (sequence: number, value: string) => ({ sequence, value }),
)
export const [RESET_DATA_TO_CHANGE_PAYMENTS, resetDataToChangePayments] = define(
  'RESET_DATA_TO_CHANGE_PAYMENTS',
)

// Feedback, signature, approval code and editing.

export const [CHANGE_FEEDBACK_COMMENT, changeFeedbackCommentById] = define(
  'CHANGE_FEEDBACK_COMMENT',
  (comment: string, stopId: Id) => ({ comment, stopId }),
)
export const [RATE_DRIVER, rateDriver] = define('RATE_DRIVER', (rateIndex: number, stopId: Id) => ({
  rateIndex,
  stopId,
}))
export const [SET_SELECTED_CONSIGNEE, setSelectedConsignee] = define(
  'SET_SELECTED_CONSIGNEE',
  (stopId: Id, name?: string, jobTitle?: string, isNew?: boolean) => ({ stopId, name, jobTitle, isNew }),
)
export const [SET_SELECTED_CONSIGNEE_AS_OLD, setSelectedConsigneeAsOld] = define(
  'SET_SELECTED_CONSIGNEE_AS_OLD',
  (stopId: Id) => ({ stopId }),
)
export const [CLEAR_SIGNATURE, clearSignature] = define('CLEAR_SIGNATURE', (stopId: Id) => stopId)
/** The code with which a manager approves without the server. */
export const [UPDATE_TOKEN_VALIDATION, updateTokenValidation] = define(
  'UPDATE_TOKEN_VALIDATION',
  (token: string) => ({ token }),
)
export const [CONFIRM_VALID_TOKEN, confirmValidToken] = define('CONFIRM_VALID_TOKEN', (token: string) => ({
  token,
}))
export const [TOGGLE_EDIT_MODE, toggleEditMode] = define('TOGGLE_EDIT_MODE')

export const getAllSkusWithPricesActions = createItemsFilterActions('stop', 'getAllSkusWithPricesActions')
export const pickupProductsPageActions = createItemsFilterActions('stop', 'pickupProductsPage')
export const addAdditionalMaterialsPageActions = createItemsFilterActions('stop', 'addAdditionalMaterials')
export const addOrderItemsTabActions = createItemsFilterActions('stop', 'addOrderItemsTab')
export const doneStopsTabActions = createItemsFilterActions('stop', 'doneStopsTab')
export const locationNearListPageActions = createItemsFilterActions('stop', 'locationNearListPage')
export const pendingStopsTabActions = createItemsFilterActions('stop', 'pendingStopsTab')
export const reorderStopsPageActions = createItemsFilterActions('stop', 'reorderStopsPage')
export const deliveryDetailActions = createItemCheckingActions('stop', 'deliveryDetail')
export const productUnloadActions = createItemCheckingActions('stop', 'productUnload')
