/**
 * The records of the route graph as the server sends them: nested, and without the fields that are empty.
 * Their flat form, in tables, follows from these types in `schemas.ts`.
 */

/** The server's numbers. A record made on the phone has one too, until the server has given its own. */
export type Id = number
/** ISO 8601 in UTC. */
export type Time = string
/** Records by their id as text, or by the key that the text names. It has no order. */
export type Table<Item> = Readonly<Record<string, Item>>

export interface Ref {
  readonly id: Id
}

export interface Named extends Ref {
  readonly key?: string
  readonly description?: string
}

/** A field that the customer's office defined. */
export interface Udf extends Ref {
  readonly key?: string
  readonly value?: string
}

/** A quantity is counted in up to three units at once, each in its own slot. */
export type SizeSlot = 1 | 2 | 3
export type SizeKind = 'plannedSize' | 'plannedPickupSize' | 'actualSize' | 'actualPickupSize' | 'damagedSize'
export type Sizes = { readonly [Field in `${SizeKind}${SizeSlot}`]?: number }

/** A unit of measure. */
export interface SizeAliasRecord extends Named {
  readonly icon?: string
  readonly preferredSize?: SizeSlot
  readonly sizeDecimalPlaces?: number
}
/** The unit of each slot, in routes, stops, orders and line items … */
export type SizeAliasConfigs = { readonly [Field in `size${SizeSlot}AliasConfig`]?: SizeAliasRecord }
/** … and in what lies on the truck or is on loan. */
export type SizeAliases = { readonly [Field in `size${SizeSlot}Alias`]?: SizeAliasRecord }

export type Weekdays = {
  readonly [Day in
    | 'monday'
    | 'tuesday'
    | 'wednesday'
    | 'thursday'
    | 'friday'
    | 'saturday'
    | 'sunday']?: boolean
}

export type OrganizationRecord = Named

export interface SkuRecord extends Named {
  /** Under which the customer knows it. */
  readonly alternativeKey?: string
  readonly brand?: string
  readonly organization?: OrganizationRecord
  /** The units and the packaging come with billing rules only. */
  readonly baseUnit?: SizeAliasRecord
  readonly secondaryUnit?: SizeAliasRecord
  readonly tertiaryUnit?: SizeAliasRecord
  /** How many base units one secondary unit holds. */
  readonly secondaryQty?: number
  readonly secondaryCompound?: Named
  readonly secondaryCompoundQty?: number
  readonly skuType?: Named
  /** With mobile documents only. */
  readonly skuGroup?: Named
}

export interface TimeWindowRecord extends Ref, Weekdays {
  readonly tw1Open?: string
  readonly tw1Close?: string
  readonly tw2Open?: string
  readonly tw2Close?: string
}

export interface ConsigneeRecord extends Ref {
  readonly name?: string
  readonly jobTitle?: string
}

export interface LocationTypeRecord extends Named {
  readonly showOnMobileCreate?: boolean
}

export interface AccountTypeRecord extends Named {
  readonly color?: string
}

export interface LocationRecord extends Named {
  readonly addressLine1?: string
  readonly addressLine2?: string
  readonly district?: string
  readonly zipCode?: string
  readonly city?: string
  readonly state?: string
  readonly country?: string
  readonly phone1?: string
  readonly phone2?: string
  readonly email?: string
  readonly latitude?: number
  readonly longitude?: number
  readonly deliveryInstructions?: string
  readonly organization?: OrganizationRecord
  readonly locationType?: LocationTypeRecord
  readonly accountType?: AccountTypeRecord
  readonly consignees?: readonly ConsigneeRecord[]
  readonly timeWindowType?: Ref & {
    readonly enabled?: boolean
    readonly timeWindowTypeDays?: readonly TimeWindowRecord[]
  }
  /** They go before the windows of the type. */
  readonly locationOverrideTimeWindows?: readonly TimeWindowRecord[]
  /** From here on with billing rules only. */
  readonly appliedTax?: number
  readonly creditLimit?: number
  readonly taxType?: string
  readonly taxID?: string
  readonly legalName?: string
  readonly locationPaymentMethods?: readonly (Ref & {
    readonly limit?: number
    readonly paymentMethod?: Ref
  })[]
}

export interface TransportRecord extends Ref {
  readonly key?: string
  readonly date?: string
}

export interface StopDocumentRecord extends Ref {
  readonly documentNumber?: string
  readonly documentDescription?: string
}

export interface StopTypeRecord extends Named {
  readonly type?: string
  readonly locationRequired?: boolean
  readonly visibleToDriver?: boolean
}

export interface LineItemRecord extends Ref, Sizes, SizeAliasConfigs {
  /** Only where orders are addressed by key. */
  readonly key?: string
  /** The customer's own reference. */
  readonly lineItemID?: string
  readonly sku?: SkuRecord
  readonly unitPrice?: number
  readonly totalPrice?: number
  readonly unitDiscountSize1?: number
  readonly unitTaxSize1?: number
  readonly unitTaxSize2?: number
  readonly unitTaxSize3?: number
  readonly disregardInStock?: boolean
  readonly allowShort?: boolean
  /** Of the promotion that the line came with. */
  readonly bonusKey?: string
  readonly boxKey?: string
  readonly udfs?: readonly Udf[]
  readonly shortReasonCode?: Ref
  readonly overReasonCode?: Ref
}

export interface OrderInvoiceRecord {
  readonly id?: Id
  readonly order?: Ref
  readonly printedFormId?: string
  readonly generatedFormId?: string
  readonly totalValue?: number
  readonly orderInvoiceSource?: string
  readonly documentDescription?: string
}

export interface OrderPaymentRecord {
  readonly id?: Id
  readonly sequence?: number
  readonly amount?: number
  readonly documentKey?: string
  readonly dueDate?: string
  readonly bank?: Named
  readonly paymentMethod?: Ref & { readonly description?: string; readonly askPaymentDocument?: string }
}

export interface OrderClassRecord extends Named {
  /** Whatever is delivered of such an order counts as damaged. */
  readonly allDamaged?: boolean
  readonly allowNewOrder?: boolean
  readonly pickup?: boolean
}

export interface OrderRecord extends Ref, Sizes, SizeAliasConfigs {
  /** Only where orders are addressed by key. */
  readonly key?: string
  readonly number?: string
  readonly lineItems?: readonly LineItemRecord[]
  readonly paymentMethod?: Ref
  /** Class, invoices and payments come with billing rules only. */
  readonly orderClass?: OrderClassRecord
  readonly orderInvoices?: readonly OrderInvoiceRecord[]
  readonly orderPayments?: readonly OrderPaymentRecord[]
  readonly allowShort?: boolean
  readonly newOrder?: boolean
  readonly specialInstructions?: string
  readonly shortReasonCode?: Ref
  readonly overReasonCode?: Ref
  readonly totalPrice?: number
}

export interface DriverRecord extends Ref {
  readonly login?: string
  readonly name?: string
  readonly key?: string
  readonly driverType?: string
  readonly organization?: OrganizationRecord
  readonly organizations?: readonly OrganizationRecord[]
}

export interface DriverAssignmentRecord extends Ref {
  readonly driver?: DriverRecord
}

export interface HelperAssignmentRecord extends Ref {
  readonly helper?: DriverRecord
}

/** Another driver's visit to a location of this route. */
export interface StopEtaListenerRecord extends Ref {
  readonly route?: RouteRecord
  readonly location?: LocationRecord
  readonly plannedArrival?: Time
  readonly projectedArrival?: Time
  readonly actualArrival?: Time
  readonly actualService?: Time
  readonly actualDeparture?: Time
  readonly actualCancel?: Time
  readonly cancelCode?: Ref
  readonly undeliverableCode?: Ref
}

export interface StopRecord extends Ref, Sizes, SizeAliasConfigs {
  /** Names the stop in every event; the phone makes the keys of the stops that it adds. */
  readonly key: string
  readonly location?: LocationRecord
  readonly stopType?: StopTypeRecord
  readonly transport?: TransportRecord
  readonly orders?: readonly OrderRecord[]
  readonly stopDocuments?: readonly StopDocumentRecord[]
  readonly stopEtaListeners?: readonly StopEtaListenerRecord[]
  readonly plannedSequenceNum?: number
  /** In the order in which the stops were finished. */
  readonly actualSequenceNum?: number
  readonly plannedArrival?: Time
  readonly plannedDeparture?: Time
  readonly projectedArrival?: Time
  readonly projectedDeparture?: Time
  readonly actualArrival?: Time
  readonly actualService?: Time
  readonly actualDeparture?: Time
  readonly instructions?: string
  /** 0: in none. */
  readonly bulkArriveGroup?: number
  readonly cancelCode?: Ref
  readonly undeliverableCode?: Ref
  readonly redeliveryStop?: Ref
  readonly signatureReasonCode?: Ref
  readonly canceled?: boolean
  readonly returned?: boolean
  readonly redelivered?: boolean
  readonly udfs?: readonly Udf[]
}

export interface LocationPendingPaymentRecord extends Ref {
  readonly location?: LocationRecord
  readonly amount?: number
  readonly amountPayed?: number
  readonly documentKey?: string
  readonly dueDate?: string
  readonly saleDate?: string
  readonly invoice?: string
  readonly remark?: string
}

export interface DriverPendingBalanceRecord extends Ref {
  readonly driver?: DriverRecord
  readonly amount?: number
  readonly description?: string
}

/** Goods on the truck beside the orders, and goods that were planned but not loaded. */
export interface TruckMaterialRecord extends Ref {
  readonly sku?: SkuRecord
  readonly transport?: TransportRecord
  readonly sizeAlias?: SizeAliasRecord
  readonly quantity?: number
}

export interface HolderMaterialRecord extends Ref, SizeAliases {
  readonly sku?: SkuRecord
  readonly transport?: TransportRecord
  readonly size1Quantity?: number
  readonly size2Quantity?: number
  readonly size3Quantity?: number
}

export interface ManifestRecord extends Ref, SizeAliases {
  readonly sku?: SkuRecord
  readonly transport?: TransportRecord
  readonly size1?: number
  readonly size2?: number
  readonly size3?: number
  readonly udfs?: readonly Udf[]
}

/** Packaging on loan at a location. */
export interface ConsignedSkuRecord extends Ref, Sizes, SizeAliases {
  readonly location?: LocationRecord
  readonly sku?: SkuRecord
  readonly amount?: number
  readonly amountReceived?: number
  readonly dateConsigned?: string
  readonly newRouteConsignedSku?: boolean
}

export interface SkuSizeConversionRecord extends Ref {
  readonly sku?: SkuRecord
  readonly skuChild?: SkuRecord
  readonly sizeAlias?: SizeAliasRecord
  /** With mobile documents only. */
  readonly parentSkuSizeAlias?: SizeAliasRecord
  readonly qty?: number
}

export interface PaymentMethodRecord extends Named {
  /** How many documents a payment asks for: "1" or "2". */
  readonly askPaymentDocument?: string
  readonly documentSize?: number
  readonly documentMask?: string
  readonly numberOfDays?: number
  readonly allowPendingPayment?: boolean
  /** What the driver may change it to. */
  readonly paymentMethodsTo?: readonly PaymentMethodRecord[]
}

export type RouteStatus = 'NOT_STARTED' | 'STARTED' | 'DEPARTED_ORIGIN' | 'ARRIVED_ORIGIN' | 'COMPLETED'

export interface RouteRecord extends Named, Sizes, SizeAliasConfigs {
  readonly status?: RouteStatus
  readonly date?: string
  readonly organization?: OrganizationRecord
  readonly totalStops?: number
  readonly lastStopIsDestination?: boolean
  readonly plannedStart?: Time
  readonly plannedDeparture?: Time
  readonly plannedArrival?: Time
  readonly plannedComplete?: Time
  readonly actualStart?: Time
  readonly actualDeparture?: Time
  readonly actualArrival?: Time
  readonly actualComplete?: Time
  /** In metres, as all distances. */
  readonly plannedDistance?: number
  readonly actualDistance?: number
  readonly origLatitude?: number
  readonly origLongitude?: number
  readonly destLatitude?: number
  readonly destLongitude?: number
  readonly stops?: readonly StopRecord[]
  readonly consignedSkus?: readonly ConsignedSkuRecord[]
  readonly locationPendingPayments?: readonly LocationPendingPaymentRecord[]
  readonly notLoadedSkus?: readonly TruckMaterialRecord[]
  /** From here on only in the answer to the first load. */
  readonly origin?: LocationRecord
  readonly destination?: LocationRecord
  readonly manifests?: readonly ManifestRecord[]
  readonly additionalMaterials?: readonly TruckMaterialRecord[]
  readonly holderMaterials?: readonly HolderMaterialRecord[]
  readonly driverPendingBalances?: readonly DriverPendingBalanceRecord[]
  readonly helperAssignments?: readonly HelperAssignmentRecord[]
  /** Only in routes of other drivers, which come with ETA listeners. */
  readonly driverAssignments?: readonly DriverAssignmentRecord[]
  /** The server chose the order of the stops anew. */
  readonly proactiveRouteOptApplied?: boolean
  readonly proactiveRouteOptConfig?: Ref
  /** Whether the server may suggest the next stop; set from the feature states beside the route. */
  readonly proactiveRouteOptEnabled?: boolean
}
