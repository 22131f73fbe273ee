import type { Id, Named, Ref, SizeAliasConfigs, Time, Weekdays } from './records'

/** How the app works for this driver. What the server leaves out has a default in the app. */
export interface UserConfiguration {
  readonly accuracyMetersToIgnorePosition?: number
  readonly allowCustomerPartialPayment?: boolean
  readonly allowDamaged?: boolean
  readonly allowDocumentsByDriver?: boolean
  readonly allowMultiplePaymentMethods?: boolean
  readonly allowOver?: boolean
  readonly allowShort?: boolean
  readonly askEndJourneyInCompleteRoute?: boolean
  readonly confirmDeliveriesBeforeDepart?: boolean
  readonly customersCanRateDelivery?: boolean
  readonly defaultHoursOfServiceType?: HoursOfServiceType
  /** "ORDER", "LINEITEM" or "STOP". */
  readonly detailLevel?: string
  readonly displayTrackingInfo?: boolean
  readonly distanceMetersToGetPosition?: number
  readonly downloadLocationOffline?: boolean
  readonly driverCanAddNewStops?: boolean
  readonly driverCanReopenRoute?: boolean
  readonly driverCanViewAndReceivePayment?: boolean
  readonly driverMustDoStartService?: boolean
  readonly enableDriverReorderStops?: boolean
  readonly enableVLDriverNextStop?: boolean
  readonly finishHosOnCompleteRoute?: boolean
  readonly gpsPingInterval?: number
  readonly keepGpsAlive?: boolean
  readonly loadAuditOnSize1?: boolean
  readonly loadAuditOnSize2?: boolean
  readonly loadAuditOnSize3?: boolean
  readonly mandatoryReasonForDamaged?: boolean
  readonly mandatoryReasonForDelivery?: boolean
  readonly mandatoryReasonForOver?: boolean
  readonly mandatoryReasonForPickup?: boolean
  readonly mandatoryReasonForShort?: boolean
  readonly mandatorySignature?: boolean
  readonly minutesToSyncChatMessages?: number
  readonly packagingLoanEnabled?: boolean
  readonly pushNotificationEnabled?: boolean
  /** Minutes of lateness, as in the two other "…GreaterThan". */
  readonly routeEndAskDelayGreaterThan?: number
  /** "DRIVER", "EQUIPMENT", "DRIVER_OR_EQUIPMENT", "DRIVER_AND_EQUIPMENT" or "ROUTE". */
  readonly routeListCriteria?: string
  readonly routeStartAskDelayGreaterThan?: number
  readonly simplifiedVlDriverWorkflow?: boolean
  readonly startHosOnStartRoute?: boolean
  readonly stopAskDelayGreaterThan?: number
}

export interface GlobalConfiguration extends SizeAliasConfigs {
  /** The company's id in the chat. */
  readonly authConfigId?: string | number
  readonly allowChatBetweenDrivers?: boolean
}

export interface MapConfiguration {
  readonly tmsUrl?: string
  readonly tilesets?: readonly string[]
}

/** Where the chat runs. */
export interface NodeConfiguration {
  readonly hostname?: string
  readonly port?: number | string
  readonly protocol?: string
}

/** Which decisions of the driver a manager must approve. The lists hold ids of reasons. */
export interface ApprovalRequestConfiguration {
  readonly enableConfigs?: boolean
  /** In minutes. */
  readonly approvingWaitingTime?: number
  readonly enableReasonsToCancelAStop?: boolean
  readonly enableReasonsToCancelAllStops?: boolean
  readonly enableAllReasonsToCancelStops?: boolean
  readonly reasonsToCancelStops?: readonly Id[]
  readonly enableReasonsToRedelivery?: boolean
  readonly enableAllReasonsToRedelivery?: boolean
  readonly reasonsToRedelivery?: readonly Id[]
  readonly enableReasonsToUndeliverable?: boolean
  readonly enableAllReasonsToUndeliverable?: boolean
  readonly reasonsToUndeliverable?: readonly Id[]
  readonly enableReasonsToCancelOrder?: boolean
  readonly enableAllReasonsToCancelOrder?: boolean
}

/** The three lists of reasons, each with fields of its own. */
export type ReasonType = 'UndeliverableCode' | 'CancelCode' | 'ReasonCode'

export interface ReasonRecord extends Named {
  /** Of undeliverable codes: "U" for a return, "L" for a redelivery, "B" for both. */
  readonly type?: string
  /** Of reason codes, from here on: "D" for a delivery, "L" for self-billing, "S" for a missing signature. */
  readonly reasonCodeType?: string
  readonly delivery?: boolean
  readonly pickup?: boolean
  readonly shorts?: boolean
  readonly over?: boolean
  readonly damaged?: boolean
  readonly signature?: boolean
}

export interface DelayType extends Named {
  readonly routeDelay?: boolean
  readonly stopDelay?: boolean
}

/** What may be sold to a customer besides what was refused elsewhere. */
export interface DeliverySkuAvailability {
  readonly id?: Id
  readonly allowCancelledReturned?: boolean
  readonly allowRouteChildSku?: boolean
  readonly allowAdditionalMaterial?: boolean
}

export interface HoursOfServiceType extends Named {
  readonly allowBreakAppointment?: boolean
  readonly allowLunchAppointment?: boolean
  readonly allowWaitAppointment?: boolean
  readonly breakTimeDurationMinutes?: number
  readonly breakTimeThresholdMinutes?: number
  readonly lunchTimeDurationMinutes?: number
  readonly lunchTimeThresholdMinutes?: number
  readonly forceBreakTime?: boolean
  readonly forceLunchTime?: boolean
  readonly inferDriveTimeBasedRouteActions?: boolean
}

export interface HoursOfServiceTypeDays extends Ref, Weekdays {
  readonly maxDutyMinutes?: number
}

export interface LocaleRecord {
  /** The language's name. */
  readonly description: string
  readonly language?: string
  readonly dateFormat?: string
}

/** A text of the app in the company's own words. */
export interface I18nResource {
  readonly key: string
  readonly value?: string
  readonly updatedAt?: Time
  readonly i18nlocale?: Partial<LocaleRecord>
}

export interface AllowedLocationType extends Ref {
  readonly locationType?: Ref
  readonly orderClass?: Ref
}

export interface AllowedSkuType extends Ref {
  readonly skuType?: Ref
  readonly orderClass?: Ref
}

export interface LocationTypeOption extends Named {
  readonly enabled?: boolean
}
