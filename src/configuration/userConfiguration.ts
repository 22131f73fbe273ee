import type { HoursOfServiceType, UserConfiguration } from '../server/configurationRecords'
import { isRecord, type PlainRecord } from '../util/record'
import { DETAIL_LEVEL } from './constants'

/** Every setting that the app keeps, with what holds when the server sends none. */
export const userConfigurationDefaults = {
  accuracyMetersToIgnorePosition: undefined,
  allowDamaged: false,
  allowOver: false,
  allowShort: false,
  askEndJourneyInCompleteRoute: false,
  confirmDeliveriesBeforeDepart: false,
  defaultHoursOfServiceType: {} as Partial<HoursOfServiceType>,
  detailLevel: DETAIL_LEVEL.LINE_ITEM,
  distanceMetersToGetPosition: undefined,
  downloadLocationOffline: false,
  driverMustDoStartService: false,
  enableVLDriverNextStop: false,
  finishHosOnCompleteRoute: false,
  gpsPingInterval: undefined,
  keepGpsAlive: undefined,
  loadAuditOnSize1: undefined,
  loadAuditOnSize2: undefined,
  loadAuditOnSize3: undefined,
  mandatoryReasonForDamaged: false,
  mandatoryReasonForDelivery: false,
  mandatoryReasonForOver: false,
  mandatoryReasonForPickup: false,
  mandatoryReasonForShort: false,
  mandatorySignature: false,
  minutesToSyncChatMessages: undefined,
  packagingLoanEnabled: true,
  pushNotificationEnabled: false,
  routeEndAskDelayGreaterThan: 0,
  routeListCriteria: '',
  routeStartAskDelayGreaterThan: 0,
  simplifiedVlDriverWorkflow: false,
  startHosOnStartRoute: false,
  stopAskDelayGreaterThan: 0,
  allowDocumentsByDriver: false,
  allowCustomerPartialPayment: true,
  allowMultiplePaymentMethods: false,
  driverCanViewAndReceivePayment: true,
  customersCanRateDelivery: true,
  displayTrackingInfo: true,
  enableDriverReorderStops: false,
  driverCanReopenRoute: true,
  driverCanAddNewStops: true,
} satisfies { readonly [Key in keyof Required<UserConfiguration>]: unknown }

/** What the app keeps of the server's answer: an empty value is one, a missing field isn't. */
export const pickUserConfiguration = (answer: object = {}): UserConfiguration =>
  Object.fromEntries(
    Object.entries(userConfigurationDefaults).flatMap(([key, standard]) => {
      const value = (answer as PlainRecord)[key]
      // Texts are looked into: nothing else will do in their place.
      const isMissing = !(key in answer) || (typeof standard === 'string' && typeof value !== 'string')
      return isMissing ? [] : [[key, withoutOrganization(value)]]
    }),
  )

function withoutOrganization(value: unknown): unknown {
  if (!isRecord(value)) return value
  const { organization: _, ...rest } = value
  return rest
}
