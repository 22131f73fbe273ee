// What other apps on the phone, told of the route, send back through the maker's integration plugin.

export const VL_INTEGRATION_LOGIN = 'vl.driver.login'
export const VL_INTEGRATION_ADD_STOP = 'vl.driver.addStop'
export const VL_INTEGRATION_CLONE_STOP = 'vl.driver.cloneStop'
export const VL_INTEGRATION_ADD_HOLDER_MATERIAL = 'vl.driver.addHolderMaterial'
export const VL_INTEGRATION_ADD_EXTRA_LINE_ITEM = 'vl.driver.addExtraLineItem'
export const VL_INTEGRATION_ADD_ORDER = 'vl.driver.addOrder'
export const VL_INTEGRATION_DELIVER_ORDER = 'vl.driver.deliverOrder'
export const VL_INTEGRATION_CANCEL_ORDER = 'vl.driver.cancelOrder'
export const VL_INTEGRATION_ARRIVE_STOP_SUCCEEDED = 'vl.driver.onPostArriveStop.succeeded'
export const VL_INTEGRATION_START_SERVICE_SUCCEEDED = 'vl.driver.onPostStartServiceStop.succeeded'

/** The kinds of message that count as data of stops and orders. */
export const VL_INTEGRATION_RESPONSE_ACTIONS: readonly unknown[] = [
  VL_INTEGRATION_ADD_ORDER,
  VL_INTEGRATION_ADD_STOP,
  VL_INTEGRATION_ARRIVE_STOP_SUCCEEDED,
  VL_INTEGRATION_START_SERVICE_SUCCEEDED,
  VL_INTEGRATION_DELIVER_ORDER,
  VL_INTEGRATION_CANCEL_ORDER,
]

/** The stop was not delivered: a `resultCode` of the two result kinds. */
export const VL_INTEGRATION_UNDELIVERY_RESULT = 502

/** A message of another app. Which fields it has depends on its kind, and on that app. */
export interface IntegrationMessage {
  /** Its kind, one of the above. */
  readonly action?: string
  readonly user?: string
  readonly password?: string
  readonly stopKey?: string
  readonly locationKey?: string
  readonly stopTypeKey?: string
  /** JSON text of a list, like the two below. */
  readonly holderMaterials?: string
  readonly extraLineItems?: string
  readonly orders?: string
  readonly orderNumbers?: readonly unknown[]
  readonly orderKey?: string
  readonly cancelCodeKey?: string
  /** Some apps send it as text. */
  readonly resultCode?: number | string
  readonly undeliverableCodeKey?: string
}

type Maybe<Value> = Value | undefined

export type IntegrationRouteEventArgs = readonly [
  login: Maybe<string>,
  equipmentKey: Maybe<string>,
  organizationKey: Maybe<string>,
  routeKey: Maybe<string>,
  today: string,
  plannedSize1: number,
  plannedSize2: number,
  plannedSize3: number,
  plannedPickupSize1: number,
  plannedPickupSize2: number,
  plannedPickupSize3: number,
]

export type IntegrationStopEventArgs = readonly [
  stopKey: Maybe<string>,
  locationKey: Maybe<string>,
  undeliverableReasonKey?: string,
]

export type CanceledStopsIntegrationData = readonly [
  stopKeys: readonly Maybe<string>[],
  locationKeys: readonly Maybe<string>[],
  cancelReasonKey?: string,
]

/** Who is driving, for the chat app. */
export type ChatLogoutArgs = readonly [
  userId: number,
  organizationId: number,
  organizationKey: string,
  companyId: string | number,
  vlCallbackUrl: string,
]

export type ChatConfigArgs = readonly [
  ...ChatLogoutArgs,
  nodeHostname: string,
  nodePort: Maybe<string | number>,
  nodeProtocol: Maybe<string>,
  allowChatBetweenDrivers: Maybe<boolean>,
  minutesToSyncChatMessages: Maybe<number>,
  localeKey: Maybe<string>,
  localeDescription: Maybe<string>,
  bringChatToForeground: boolean,
]
