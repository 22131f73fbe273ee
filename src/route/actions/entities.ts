import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers, createCallSet } from '../../server/callSet'
import type { Action } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'
import type { EntityActuals, EntityActualsArguments } from '../itemChecking/actualQuantities'
import type { ConsignedSkuInWork, Id, RecordOf, Ref, RouteTableName, Sku, Table } from '../records'

export interface CheckedStop extends EntityActualsArguments {
  readonly orderWithKeyEnabled: boolean
}

const answers = createAnswers('entities')
const define = createPlainActions('entities')

interface RouteLoad {
  /** The queue was empty when the load was requested, so the answer contains all that the driver did. */
  readonly ignoreClientSide?: boolean
  readonly cameFromNotification?: boolean
  readonly shouldShowForroPopup?: boolean
  /** What the screens need beside the route has been asked for already. */
  readonly hasRouteData?: boolean
  /** Tells loads apart that are under way at the same time. */
  readonly loadId?: string
  /** The same, for loads that go through the request queue. */
  readonly queueId?: string
}
export const FETCH_ROUTE_DETAILS = answers<'FETCH_ROUTE_DETAILS', RouteLoad>('FETCH_ROUTE_DETAILS')
/** Fetches only what a notice of the office may have changed. */
export const SYNC_ROUTE_BY_NOTIFICATION = answers<
  'SYNC_ROUTE_BY_NOTIFICATION',
  RouteLoad & {
    readonly hasLoadedRouteBefore?: boolean
    readonly isForroEnabled?: boolean
    readonly billingRulesEnabled?: boolean
  }
>('SYNC_ROUTE_BY_NOTIFICATION')

export const START_ROUTE = answers('START_ROUTE')
export const DEPART_ORIGIN = answers('DEPART_ORIGIN')
export const ARRIVE_DESTINATION = answers('ARRIVE_DESTINATION')
export const COMPLETE_ROUTE = answers('COMPLETE_ROUTE')

export const ADD_STOP = answers('ADD_STOP')
/** The same call, through the request queue. */
export const ADD_STOP_OFFLINE = createCallSet<'addStop'>('entities', 'ADD_STOP_OFFLINE')

interface FromIntegration {
  /** Another app on the phone asked for it. */
  readonly fromIntegration?: boolean
}
/** Queued where orders are addressed by key: then the order counts from QUEUED on, else from SUCCEEDED on. */
export const ADD_ORDER = answers<
  'ADD_ORDER',
  FromIntegration & {
    readonly lineItemsIdsChanged?: readonly Id[]
    /** The page from which the order was added stays open. */
    readonly keepInPage?: boolean
    /** Its quantities are queued with it. */
    readonly isReported?: boolean
  }
>('ADD_ORDER')
export const DELETE_ORDER = answers<'DELETE_ORDER'>('DELETE_ORDER')
export const ADD_EXTRA_LINE_ITEM = answers<'ADD_EXTRA_LINE_ITEM', FromIntegration>('ADD_EXTRA_LINE_ITEM')
export const ADD_HOLDER_MATERIAL = answers<'ADD_HOLDER_MATERIAL', FromIntegration>('ADD_HOLDER_MATERIAL')

/** Fields of records, by table and id. A field that is null is taken away. */
export type EntityUpdate = {
  readonly [Name in RouteTableName]?: Table<{
    readonly [Field in keyof RecordOf<Name>]?: RecordOf<Name>[Field] | null
  }>
}
/** The quantities that follow from what the driver checked at a stop. */
export const UPDATE_ENTITY_ACTUALS = createRequestActionSet<CheckedStop, EntityActuals['update']>(
  'entities',
  'UPDATE_ENTITY_ACTUALS',
)
export const updateEntities = (data: EntityUpdate): Action => ({
  type: UPDATE_ENTITY_ACTUALS.SUCCEEDED,
  payload: { args: {}, data },
})

export const FETCH_STOP_TYPES = answers('FETCH_STOP_TYPES')
export const FETCH_SIZE_ALIAS = answers('FETCH_SIZE_ALIAS')
export const FETCH_SKU_SIZE_CONVERSIONS = answers('FETCH_SKU_SIZE_CONVERSIONS')
export const FETCH_SKU_PRICES_LIST = answers('FETCH_SKU_PRICES_LIST')
/** Whether, and how, the server suggests the next stop. */
export const FETCH_FORRO_CONFIG = answers('FETCH_FORRO_CONFIG')
export const FETCH_ORDER_CLASS_LIST = answers('FETCH_ORDER_CLASS_LIST')
export const FETCH_BANK_LIST = answers('FETCH_BANK_LIST')
export const FETCH_ALLOWED_SKU_TYPES = answers('FETCH_ALLOWED_SKU_TYPES')
export const FETCH_ALLOWED_LOCATION_TYPES = answers('FETCH_ALLOWED_LOCATION_TYPES')

export const FETCH_LOCATION_ORGANIZATION = answers('FETCH_LOCATION_ORGANIZATION')
export const FETCH_ACCOUNT_TYPE = answers('FETCH_ACCOUNT_TYPE')
export const FETCH_LOCATION_TYPE = answers('FETCH_LOCATION_TYPE')
export const FETCH_TIME_WINDOW_TYPE = answers('FETCH_TIME_WINDOW_TYPE')
export const FETCH_SERVICE_TIME_TYPE = answers('FETCH_SERVICE_TIME_TYPE')
export const FETCH_LOCATIONS_NEAR = answers('FETCH_LOCATIONS_NEAR')
export const FETCH_LOCATIONS_OFFLINE = answers('FETCH_LOCATIONS_OFFLINE')

export const FETCH_HELPERS = answers('FETCH_HELPERS')
export const [UPDATE_HELPER_SEARCH, updateHelperSearch] = define(
  'UPDATE_HELPER_SEARCH',
  (text: string) => text,
)

/** Someone new signed for a location. */
export const [JOIN_CONSIGNEE_LOCATION, joinConsigneeLocation] = define(
  'JOIN_CONSIGNEE_LOCATION',
  (locationId: Id, consignee: Ref & { readonly name?: string; readonly jobTitle?: string }) => ({
    locationId,
    consignee,
  }),
)

/** Payments that the driver hands back, by the keys of their rows. */
export const [ADD_SELECTED_PAYMENT, addSelectedPayment] = define(
  'ADD_SELECTED_PAYMENT',
  (selectedKey: string) => selectedKey,
)
export const [REMOVE_SELECTED_PAYMENT, removeSelectedPayment] = define(
  'REMOVE_SELECTED_PAYMENT',
  (selectedKey: string) => selectedKey,
)

/** All packaging that is lent at a stop, by the ids of the SKUs. */
export const [CREATE_NEW_CONSIGNED_SKUS, createNewConsignedSkus] = define(
  'CREATE_NEW_CONSIGNED_SKUS',
  (stopId: Id, consignedSkus: Table<ConsignedSkuInWork>) => ({ stopId, consignedSkus }),
)

/** The office took stops off the route. */
export const [REMOVE_STOPS, removeStops] = define('REMOVE_STOPS', (stopIds: readonly Id[]) => stopIds)

export const [SET_CURRENT_ORDER_CLASS_ID, setCurrentOrderClassId] = define(
  'SET_CURRENT_ORDER_CLASS_ID',
  (orderClassId?: Id) => orderClassId,
)
export const [SET_CURRENT_PAYMENT_METHOD_ID, setCurrentPaymentMethodId] = define(
  'SET_CURRENT_PAYMENT_METHOD_ID',
  (paymentMethodId?: Id) => paymentMethodId,
)
export const [RM_SKU_TO_PICKUP, rmSkuToPickup] = define('RM_SKU_TO_PICKUP', (skuId: Id) => skuId)
export const [CHECK_IF_QUANTITY_PRODUCTS_IS_ZERO, checkIfQuantityProductsIsZero] = define(
  'CHECK_IF_QUANTITY_PRODUCTS_IS_ZERO',
  (isZero: boolean) => isZero,
)
export const [FINISH_SELECTING_PRODUCTS, finishSelectingProducts] = define('FINISH_SELECTING_PRODUCTS')
export const [FINISH_SELECTING_SKU_TO_PICKUP, finishSelectingSkuToPickup] = define(
  'FINISH_SELECTING_SKU_TO_PICKUP',
  (skus: Table<Sku>) => skus,
)

/** Totals that were computed anew and aren't sent yet. */
export const [SET_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS, setNewTotalPriceToOrderAndLineItems] = define(
  'SET_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS',
  (
    orderId: Id,
    orderTotalPrice: number,
    lineItems: readonly { readonly lineItemId: Id; readonly newLineItemTotalPrice: number }[],
  ) => ({ orderId, orderTotalPrice, lineItems }),
)
export const [REMOVE_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS, removeNewTotalPriceToOrderAndLineItems] =
  define(
    'REMOVE_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS',
    (orderId: Id, lineItems: readonly { readonly lineItemId: Id }[]) => ({ orderId, lineItems }),
  )
