import type { ItemsFilterState } from '../../fragments/itemsFilter'
import type {
  BULK_STOP_CANCEL_ALL,
  BULK_STOP_CANCEL_SELECTED,
  ConfirmedPickup,
  CountedPickup,
  DocumentKind,
  NewPrices,
  PaymentPageData,
  QuantityName,
  SequencedStop,
} from '../actions'
import type { ItemCheckingState } from '../itemChecking/itemChecking'
import type { ConsignedSkuInWork, Id, SizeAlias, Table, Time } from '../records'

/** Handed over, or not. A document without a status is undecided. */
type DocumentStatus = 'OK' | 'REMOVED'

interface Quantity {
  readonly quantity: number
  readonly sizeAlias?: SizeAlias
}
type Quantities = { readonly [Name in QuantityName]?: Quantity }

/** What was typed doesn't count before it's confirmed. */
export interface TypedPickup {
  readonly counted?: ConfirmedPickup
  readonly typed?: Partial<CountedPickup>
}
/** Whether the driver picks up a product that wasn't expected; a tick doesn't count before it's confirmed. */
export interface PickedMaterial {
  readonly picked?: boolean
  readonly pickedDirtyValue?: boolean
}

/** By product, only what the driver changed: all else follows from what was delivered. */
export interface PickupProductsPage extends ItemsFilterState {
  readonly newPickupOrderDetailsWithMultipleUnits?: Table<TypedPickup>
  readonly additionalMaterialsList?: Table<PickedMaterial>
}

/** What is typed at a stop and no order yet. It belongs to this stop alone. */
export interface Draft {
  /** Quantities of a new order, by product: one for each, or several in different units. */
  readonly newOrderDetails: Table<number>
  readonly newOrderDetailsWithMultipleUnits: Table<Quantities>
  /** The class of order for which they were typed. */
  readonly newOrderClassId?: Id
  readonly pickupProductsPage: PickupProductsPage
}

/** What the pages of a stop keep between taps. What happened at the stop is in the tables. */
export interface StopState extends Draft {
  readonly selectedStop?: Id
  readonly selectedStopKey?: string
  readonly selectedLocation?: Id

  /** Who signs, what they signed, and what they think of the service, by stop. */
  readonly selectedConsignee: Table<{
    readonly name?: string
    readonly jobTitle?: string
    readonly isNew?: boolean
  }>
  readonly stopSignatureById: Table<{ readonly fileRaw: string; readonly signatureHashCode: string }>
  readonly rateStarIndexById: Table<number>
  readonly feedbackCommentById: Table<string>

  readonly documentsStatusById: { readonly [Kind in DocumentKind]?: Table<DocumentStatus> }
  /** What came back of loans, and what was paid of old invoices, until it's queued for the server. */
  readonly loanConsignedSKUStatusById: Table<ConsignedSkuInWork>
  readonly pendingCreditsStatusById: Table<{
    readonly transactionId: Id
    readonly amountPayed: number
    readonly paymentMethod?: Id
    readonly paymentDocument?: string
    /** The driver has taken back all that was paid, also on earlier visits. */
    readonly isPaidAnew?: boolean
  }>

  readonly itemEditingMode: boolean
  /** By stop: its items were delivered in one go. */
  readonly deliveredItemsByStopId: Table<true>

  readonly bulkArrivalStops: readonly string[]
  /** The number of the group of stops that are served together; 0: none yet. */
  readonly bulkArriveKey: number
  readonly startTimeBulkArrive?: Time
  readonly arriveAllDate?: Time
  /** The route of that group. Who left it open may come back to it, or somebody else load another one. */
  readonly bulkArriveRouteId?: Id
  readonly bulkStopCancel: typeof BULK_STOP_CANCEL_ALL | typeof BULK_STOP_CANCEL_SELECTED | ''

  /** The code of a manager who approves without the server. */
  readonly tokenState: { readonly isTokenInputValid: boolean; readonly tokenValue: string }

  readonly consignedSkuCart: Table<ConsignedSkuInWork>
  readonly selectedConsignedSku?: ConsignedSkuInWork & { readonly isRecovering: boolean }
  readonly isNewSkuLoanConfirmed: boolean

  /** Those of other stops, by their keys. */
  readonly drafts: Table<Draft>

  readonly dataToChangePaymentMethods: PaymentPageData
  readonly newPricesTemporaryState: Table<NewPrices>

  readonly temporaryNewOrderOfPendingStopsByList: Table<SequencedStop>
  readonly selectedStopType?: Id
  readonly currentStopSwiped?: string
  readonly stopIndexOnMap: number
  readonly locationsNearQuery: string

  readonly getAllSkusWithPrices: ItemsFilterState
  readonly addOrderItemsTab: ItemsFilterState
  readonly doneStopsTab: ItemsFilterState
  readonly pendingStopsTab: ItemsFilterState
  readonly reorderStopsPage: ItemsFilterState
  readonly addAdditionalMaterialsPage: ItemsFilterState
  readonly deliveryDetail: ItemCheckingState
  readonly productUnload: ItemCheckingState
}
