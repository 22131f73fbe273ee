import {
  ETA_LISTENER_FILTERS,
  generateLocationFilters,
  generateSizesFilters,
  generateSkuFilters,
} from '../query'
import type { Id } from '../records'

/** What the phone wants to know of a route. */
export interface RouteDetailsRequest {
  readonly routeId: Id
  /** The phone holds this route: what never changes isn't asked for again. */
  readonly hasLoadedRouteBefore?: boolean
  readonly isForroEnabled?: boolean
  readonly billingRulesEnabled?: boolean
  readonly mobileDocumentsEnabled?: boolean
  readonly orderWithKeyEnabled?: boolean
  readonly signatureReasonCodeEnabled?: boolean
  /** Further fields. */
  readonly payloadFilter?: { readonly routeFilters?: Fields; readonly stopFilters?: Fields }
}

type Fields = readonly string[]

/** The fields that the server shall return, by the kind of record. */
export interface RouteLoadPayload {
  readonly routeId: Id
  readonly routeFilters?: Fields
  readonly stopFilters?: Fields
  readonly locationPendingPaymentFilters?: Fields
  readonly consignedSkuFilters?: Fields
  readonly locationsFilters?: Fields
  readonly ordersFilters?: Fields
  readonly lineItemsFilters?: Fields
  readonly holderMaterialsFilters?: Fields
}

const SIZES = generateSizesFilters('', { withAliasConfig: true })

const FIRST_ROUTE = [
  'additionalMaterials.id',
  'additionalMaterials.quantity',
  'additionalMaterials.transport.id',
  'additionalMaterials.transport.key',
  'additionalMaterials.sizeAlias.id',
  'additionalMaterials.sizeAlias.key',
  'driverPendingBalances.amount',
  'driverPendingBalances.description',
  'driverPendingBalances.driver.id',
  'driverPendingBalances.id',
  'helperAssignments.helper.id',
  'helperAssignments.helper.login',
  'helperAssignments.helper.name',
  'helperAssignments.helper.organization.id',
  'helperAssignments.helper.organization.key',
  'helperAssignments.id',
  'manifests.id',
  'manifests.size1',
  'manifests.size1Alias.*',
  'manifests.size2',
  'manifests.size2Alias.*',
  'manifests.size3',
  'manifests.size3Alias.*',
  'manifests.transport.date',
  'manifests.transport.id',
  'manifests.transport.key',
  'manifests.udfs.id',
  'manifests.udfs.key',
  'manifests.udfs.value',
  'size1AliasConfig.*',
  'size2AliasConfig.*',
  'size3AliasConfig.*',
]

const ROUTE = [
  'totalStops',
  'actualArrival',
  'actualDeparture',
  'actualDistance',
  'id',
  'lastStopIsDestination',
  'plannedArrival',
  'plannedComplete',
  'plannedDeparture',
  'status',
  'plannedSize1',
  'plannedSize2',
  'plannedSize3',
  'plannedPickupSize1',
  'plannedPickupSize2',
  'plannedPickupSize3',
  'description',
  'destLatitude',
  'destLongitude',
  'organization.id',
  'organization.key',
  'origLatitude',
  'origLongitude',
  'plannedArrival',
  'plannedComplete',
  'plannedDistance',
  'plannedStart',
  'date',
  'key',
]

const BILLING_ROUTE = [
  'notLoadedSkus.id',
  'notLoadedSkus.sku.id',
  'notLoadedSkus.sku.key',
  'notLoadedSkus.sku.description',
  'notLoadedSkus.transport.id',
  'notLoadedSkus.quantity',
  'notLoadedSkus.sizeAlias.id',
  'notLoadedSkus.sizeAlias.key',
  'notLoadedSkus.sizeAlias.description',
  'notLoadedSkus.sizeAlias.icon',
  'notLoadedSkus.sizeAlias.preferredSize',
  'additionalMaterials.sizeAlias.preferredSize',
]

const STOP = [
  'actualArrival',
  'actualDeparture',
  'actualSequenceNum',
  'actualService',
  'cancelCode.id',
  'id',
  'instructions',
  'key',
  'plannedArrival',
  'plannedDeparture',
  'projectedArrival',
  'projectedDeparture',
  'redeliveryStop.id',
  'stopDocuments.documentDescription',
  'stopDocuments.documentNumber',
  'stopDocuments.id',
  'stopType.description',
  'stopType.id',
  'stopType.key',
  'stopType.locationRequired',
  'stopType.type',
  'transport.date',
  'transport.id',
  'transport.key',
  'undeliverableCode.id',
  ...SIZES,
  ...ETA_LISTENER_FILTERS,
  'bulkArriveGroup',
]

const FIRST_PENDING_PAYMENT = [
  'amount',
  'documentKey',
  'dueDate',
  'invoice',
  'remark',
  'saleDate',
  'amountPayed',
  'id',
]

const CONSIGNED_SKU = [
  'actualSize1',
  'actualSize2',
  'actualSize3',
  'amount',
  'amountReceived',
  'dateConsigned',
  'id',
  'newRouteConsignedSku',
  'plannedSize1',
  'plannedSize2',
  'plannedSize3',
  'size1Alias.*',
  'size2Alias.*',
  'size3Alias.*',
]

const HOLDER_MATERIAL = [
  'id',
  'size1Alias.*',
  'size1Quantity',
  'size2Alias.*',
  'size2Quantity',
  'size3Alias.*',
  'size3Quantity',
  'transport.id',
  'transport.key',
]

/** What a customer's bills follow, beside the credit limit. */
export const BILLING_LOCATION = [
  'appliedTax',
  'taxType',
  'taxID',
  'description',
  'legalName',
  'locationPaymentMethods.id',
  'locationPaymentMethods.limit',
  'locationPaymentMethods.paymentMethod.id',
]

const ORDER = [
  'id',
  'allowShort',
  'newOrder',
  'number',
  'specialInstructions',
  'paymentMethod.id',
  'overReasonCode.id',
  'shortReasonCode.id',
  'specialInstructions',
  ...SIZES,
]

const BILLING_ORDER = [
  'orderClass.id',
  'orderClass.key',
  'orderClass.allDamaged',
  'orderClass.description',
  'orderInvoices.order.id',
  'orderInvoices.printedFormId',
  'orderInvoices.generatedFormId',
  'orderInvoices.totalValue',
  'orderInvoices.id',
  'orderInvoices.orderInvoiceSource',
  'orderPayments.id',
  'orderPayments.paymentMethod.id',
  'orderPayments.paymentMethod.askPaymentDocument',
  'orderPayments.paymentMethod.description',
  'orderPayments.amount',
  'orderPayments.bank.id',
  'orderPayments.bank.key',
  'orderPayments.dueDate',
  'orderPayments.sequence',
  'orderPayments.documentKey',
]

const LINE_ITEM = [
  'allowShort',
  'bonusKey',
  'boxKey',
  'id',
  'lineItemID',
  'unitPrice',
  'totalPrice',
  'udfs.id',
  'udfs.key',
  'udfs.value',
  'overReasonCode.id',
  'shortReasonCode.id',
  ...SIZES,
]

const BILLING_LINE_ITEM = [
  'unitDiscountSize1',
  'unitTaxSize1',
  'unitTaxSize2',
  'unitTaxSize3',
  'disregardInStock',
]

const joined = (...groups: readonly (Fields | false | undefined)[]): Fields =>
  groups.flatMap(group => group || [])

export function routeLoadPayload(request: RouteDetailsRequest): RouteLoadPayload {
  const { payloadFilter, billingRulesEnabled: withBilling, orderWithKeyEnabled: withKeys } = request
  const isReload = request.hasLoadedRouteBefore
  const locationFields = (prefix: string) =>
    generateLocationFilters(prefix, { withTaxAndCredit: withBilling })
  const skuFields = (prefix: string) =>
    generateSkuFilters(prefix, { withUnits: withBilling, withSkuGroup: request.mobileDocumentsEnabled })

  return {
    routeId: request.routeId,
    routeFilters: joined(
      !isReload && FIRST_ROUTE,
      ROUTE,
      ...(isReload
        ? [['actualDistance', 'plannedArrival'], request.isForroEnabled && ['proactiveRouteOptApplied']]
        : [
            generateLocationFilters('destination.'),
            generateLocationFilters('origin.'),
            skuFields('additionalMaterials.sku.'),
            skuFields('manifests.sku.'),
          ]),
      withBilling && BILLING_ROUTE,
      payloadFilter?.routeFilters,
    ),
    stopFilters: joined(
      STOP,
      !isReload && ['plannedSequenceNum'],
      payloadFilter?.stopFilters,
      request.signatureReasonCodeEnabled && ['signatureReasonCode.id'],
    ),
    locationPendingPaymentFilters: isReload
      ? ['amountPayed', 'id']
      : joined(FIRST_PENDING_PAYMENT, locationFields('location.')),
    consignedSkuFilters: joined(CONSIGNED_SKU, locationFields('location.'), skuFields('sku.')),
    locationsFilters: joined(
      generateLocationFilters('', {
        withConsignees: true,
        withTimeWindows: true,
        withTaxAndCredit: withBilling,
      }),
      withBilling && BILLING_LOCATION,
    ),
    ordersFilters: joined(ORDER, withKeys && ['key'], withBilling && BILLING_ORDER),
    lineItemsFilters: joined(
      LINE_ITEM,
      skuFields('sku.'),
      withKeys && ['key'],
      withBilling && BILLING_LINE_ITEM,
    ),
    ...(!isReload && { holderMaterialsFilters: joined(HOLDER_MATERIAL, skuFields('sku.')) }),
  }
}
