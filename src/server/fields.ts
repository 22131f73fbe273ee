import { isRecord } from '../util/record'
import { generateSizesFilters } from './query'

/**
 * What a field holds, wherever it stands in an answer: the server gives a name one meaning. Of any other field the app
 * only asks whether it's true.
 */
const FIELDS = {
  id: 'id orderInvoiceId entityObjectId',
  number: `accuracyMetersToIgnorePosition actualDistance actualSequenceNum amount amountPayed amountReceived
    appliedTax approvingWaitingTime breakTimeDurationMinutes breakTimeThresholdMinutes bulkArriveGroup creditLimit
    destLatitude destLongitude distanceInKilometers distanceInMeters distanceInMiles distanceMetersToGetPosition
    documentSize gpsPingInterval latitude limit longitude lunchTimeDurationMinutes lunchTimeThresholdMinutes
    maxDutyMinutes minutesToSyncChatMessages numberOfDays origLatitude origLongitude plannedDistance
    plannedSequenceNum preferredSize price qty quantity questionOrder routeEndAskDelayGreaterThan
    routeStartAskDelayGreaterThan secondaryCompoundQty secondaryQty sectionOrder sequence size1 size1Quantity size2
    size2Quantity size3 size3Quantity sizeDecimalPlaces stopAskDelayGreaterThan surveyQuestionDomainOrder tax
    timePassed totalPrice totalStops totalValue unitDiscountSize1 unitPrice unitTaxSize1 unitTaxSize2 unitTaxSize3
    ${generateSizesFilters().join(' ')}`,
  string: `action actualArrival actualCancel actualComplete actualDeparture actualService actualStart addressLine1
    addressLine2 alternativeKey arrivalLocationDescription arrivalLocationKey askPaymentDocument
    billingAppliedRuleType bonusKey boxKey brand checksum city color consolidation content context country date
    dateConsigned dateFormat defaultAnswer deliveryInstructions departureLocationDescription departureLocationKey
    departureTime description detailLevel district documentDescription documentKey documentMask documentNumber
    documentTemplateType driverType dueDate email entityProjection entityRestriction eventTime eventType filter
    generatedFormId gpsUnitId hostname icon instructions invoice jobTitle jsonRule key language legalName
    lineItemDiscountFormula lineItemID lineItemTaxFormula lineItemUnitPrice login name number orderInvoiceSource
    orderTaxFormula phone1 phone2 plannedArrival plannedComplete plannedDeparture plannedStart printedFormId
    projectedArrival projectedDeparture protocol question reasonCodeType remark resource resumeDate routeKey
    routeListCriteria rule saleDate specialInstructions state status surveyType targetUrl taxID taxType title tmsUrl
    tw1Close tw1Open tw2Close tw2Open type unitSystem updatedAt url value zipCode`,
  record: `accountType bank baseUnit cancelCode defaultHoursOfServiceType destination documentTemplate driver entity
    helper i18nlocale locale location locationType mobileDevice nextQuestion nextSection order orderClass organization
    origin overReasonCode parentSkuSizeAlias paymentMethod primaryEquipment proactiveRouteOptConfig redeliveryStop
    route secondaryCompound secondaryUnit shortReasonCode signatureReasonCode size1Alias size1AliasConfig size2Alias
    size2AliasConfig size3Alias size3AliasConfig sizeAlias sku skuChild skuGroup skuType stopType template
    tertiaryUnit timeWindowType transport undeliverableCode`,
  records: `additionalMaterials consignedSkus consignees driverAssignments driverPendingBalances events featureStates
    helperAssignments holderMaterials lineItems locationOverrideTimeWindows locationPaymentMethods
    locationPendingPayments manifests notLoadedSkus orderInvoices orderPayments orders organizations paymentMethodsTo
    stopDocuments stopEtaListeners stops subQuestions surveyApplyRules surveyQuestionDomain surveyQuestions
    surveySections templates timeWindowTypeDays udfs`,
  ids: 'reasonsToCancelStops reasonsToRedelivery reasonsToUndeliverable',
  values: 'tilesets',
  // What a company allows unless it says no. Null says so.
  permission: `allowCustomerPartialPayment customersCanRateDelivery displayTrackingInfo driverCanAddNewStops
    driverCanReopenRoute driverCanViewAndReceivePayment packagingLoanEnabled`,
} as const

type Kind = keyof typeof FIELDS

const KINDS: ReadonlyMap<string, Kind> = new Map(
  Object.entries(FIELDS).flatMap(([kind, names]) => names.split(/\s+/).map(name => [name, kind as Kind])),
)

const isPlain = (value: unknown) => typeof value === 'string' || Number.isFinite(value)
/** Some servers send their numbers as texts. */
export const isId = (value: unknown) => value !== '' && isPlain(value)

const toNumber = (value: unknown) =>
  typeof value === 'string' && value.trim() !== '' && Number.isFinite(Number(value))
    ? Number(value)
    : undefined

const listOf = (isItem: (value: unknown) => boolean) => (value: unknown) => {
  if (!Array.isArray(value)) return undefined
  return value.every(isItem) ? value : value.filter(isItem)
}

/** What is kept of a value that isn't of the type itself. */
const FITTING: { readonly [Name in Kind]: (value: unknown) => unknown } = {
  id: value => (isId(value) ? (String(toNumber(value)) === value ? Number(value) : value) : undefined),
  number: toNumber,
  string: value => (typeof value === 'number' ? String(value) : undefined),
  record: value => (isRecord(value) ? value : undefined),
  records: listOf(isRecord),
  // Some servers send the records themselves.
  ids: value =>
    Array.isArray(value)
      ? value.flatMap(item => FITTING.id(isRecord(item) ? item.id : item) ?? [])
      : undefined,
  values: listOf(isPlain),
  permission: value => value,
}

/**
 * Leaves out every field of another shape than the app reckons with: then its default holds, or what was there before.
 * The answer itself is changed, since a route has ten thousand lines.
 */
export function dropOddFields<Value>(answer: Value): Value {
  if (Array.isArray(answer)) answer.forEach(dropOddFields)
  else if (isRecord(answer)) checkFields(answer)
  return answer
}

function checkFields(record: { [field: string]: unknown }) {
  for (const field in record) {
    const value = record[field]
    const kind = KINDS.get(field)
    if (kind === typeof value) continue
    // Some servers send null for what is empty.
    const fitting = kind ? FITTING[kind](value) : (value ?? undefined)
    if (fitting === undefined) delete record[field]
    else if (fitting !== value) record[field] = fitting
    if (typeof fitting === 'object') dropOddFields(fitting)
  }
}
