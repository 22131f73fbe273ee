import { createReasonSelectionReducer, type ReasonSelectionFragment } from '../fragments/reasonSelection'
import type {
  ApprovalRequestConfiguration,
  DelayType,
  DeliverySkuAvailability,
  GlobalConfiguration,
  HoursOfServiceType,
  HoursOfServiceTypeDays,
  MapConfiguration,
  NodeConfiguration,
  ReasonRecord,
  UserConfiguration,
} from '../server/configurationRecords'
import type { Table } from '../server/records'
import { type Case, createReducer, on, replaceOn, within } from '../store/reducer'
import type { RequestActionSet } from '../store/requestActionSet'
import {
  canceledReasonsActions,
  deliveryReasonsActions,
  FETCH_APPROVAL_REQUEST_CONFIGURATION,
  FETCH_CANCEL_CODE_LIST,
  FETCH_DELIVERY_SKU_AVAILABILITY,
  FETCH_GLOBAL_CONFIGURATION,
  FETCH_HOS_SERVICE_TYPE_DAYS_LIST,
  FETCH_HOS_SERVICE_TYPE_LIST,
  FETCH_MAP_CONFIGURATION,
  FETCH_NODE_CONFIGURATION,
  FETCH_REASON_CODE_LIST,
  FETCH_REASON_DELAY_TYPES,
  FETCH_UNDELIVERABLE_CODE_LIST,
  FETCH_USER_CONFIGURATION,
  hosTypesSelectionActions,
  OUTDATED_CONFIGURATION,
  orderNotDeliveredReasonsActions,
  pickupReasonsActions,
  RESET_CONFIGURATION_REDUCER_STATE,
  redeliveryReasonsActions,
  routeDelayReasonsActions,
  signatureReasonsActions,
  stopDelayReasonsActions,
  undeliverableReasonsActions,
} from './actions'
import { pickUserConfiguration } from './userConfiguration'

const reasonSelections = {
  canceledReasonsFragment: canceledReasonsActions,
  undeliverableReasonsFragment: undeliverableReasonsActions,
  redeliveryReasonsFragment: redeliveryReasonsActions,
  deliveryReasonsFragment: deliveryReasonsActions,
  pickupReasonsFragment: pickupReasonsActions,
  orderNotDeliveredReasonsFragment: orderNotDeliveredReasonsActions,
  signatureReasonsFragment: signatureReasonsActions,
  routeDelayReasonsFragment: routeDelayReasonsActions,
  stopDelayReasonsFragment: stopDelayReasonsActions,
  hosTypesSelection: hosTypesSelectionActions,
}

export type ReasonSelectionKey = keyof typeof reasonSelections
type ReasonSelections = { readonly [Key in ReasonSelectionKey]?: ReasonSelectionFragment }

/** What the server says of how the app must work for this driver. Defaults are in the selectors. */
interface ConfigurationState extends ReasonSelections {
  readonly isFetchingConfiguration: boolean
  /** Of an earlier login: the server hasn't been asked since. */
  readonly isOutdated: boolean
  readonly userConfiguration: UserConfiguration
  readonly globalConfiguration: GlobalConfiguration
  readonly nodeConfiguration: NodeConfiguration
  readonly mapConfiguration: MapConfiguration
  readonly approvalRequestConfiguration: ApprovalRequestConfiguration
  readonly deliverySkuAvailability: DeliverySkuAvailability
  readonly undeliverableReasons: Table<ReasonRecord>
  readonly cancelReasons: Table<ReasonRecord>
  readonly reasonCodeReasons: Table<ReasonRecord>
  readonly delayTypeReasons: readonly DelayType[]
  readonly hosTypes: Table<HoursOfServiceType>
  /** The rules of the active type. */
  readonly hosDaysTypes: readonly HoursOfServiceTypeDays[]
}

const initialState: ConfigurationState = {
  isFetchingConfiguration: false,
  isOutdated: false,
  userConfiguration: {},
  globalConfiguration: {},
  nodeConfiguration: {},
  mapConfiguration: {},
  approvalRequestConfiguration: {},
  deliverySkuAvailability: {},
  undeliverableReasons: {},
  cancelReasons: {},
  reasonCodeReasons: {},
  delayTypeReasons: [],
  hosTypes: {},
  hosDaysTypes: [],
}

type Field = keyof typeof initialState

/** What was fetched before counts until something new has come. */
const fills = <Key extends Field>(
  field: Key,
  { SUCCEEDED }: RequestActionSet<unknown, ConfigurationState[Key] | undefined>,
): Case<ConfigurationState> =>
  replaceOn(SUCCEEDED, (state, { data }) => ({ ...state, [field]: data ?? initialState[field] }))

export const reducer = createReducer<ConfigurationState>(
  initialState,
  Object.entries(reasonSelections).flatMap(([key, actions]) =>
    within<ConfigurationState, ReasonSelectionKey>(
      key as ReasonSelectionKey,
      createReasonSelectionReducer(actions),
    ),
  ),

  on(FETCH_USER_CONFIGURATION.REQUESTED, configuration => {
    configuration.isFetchingConfiguration = true
  }),
  replaceOn(FETCH_USER_CONFIGURATION.SUCCEEDED, (configuration, { data }) => ({
    ...configuration,
    userConfiguration: pickUserConfiguration(data),
    isOutdated: false,
    isFetchingConfiguration: false,
  })),
  on(FETCH_USER_CONFIGURATION.FAILED, configuration => {
    configuration.isFetchingConfiguration = false
  }),

  fills('globalConfiguration', FETCH_GLOBAL_CONFIGURATION),
  fills('nodeConfiguration', FETCH_NODE_CONFIGURATION),
  fills('mapConfiguration', FETCH_MAP_CONFIGURATION),
  fills('approvalRequestConfiguration', FETCH_APPROVAL_REQUEST_CONFIGURATION),
  fills('deliverySkuAvailability', FETCH_DELIVERY_SKU_AVAILABILITY),
  fills('undeliverableReasons', FETCH_UNDELIVERABLE_CODE_LIST),
  fills('cancelReasons', FETCH_CANCEL_CODE_LIST),
  fills('reasonCodeReasons', FETCH_REASON_CODE_LIST),
  fills('delayTypeReasons', FETCH_REASON_DELAY_TYPES),
  fills('hosTypes', FETCH_HOS_SERVICE_TYPE_LIST),
  fills('hosDaysTypes', FETCH_HOS_SERVICE_TYPE_DAYS_LIST),

  on(RESET_CONFIGURATION_REDUCER_STATE, () => initialState),
  on(OUTDATED_CONFIGURATION, configuration => {
    configuration.isOutdated = true
    for (const selection of Object.keys(reasonSelections))
      delete configuration[selection as ReasonSelectionKey]
  }),
)

export const toStored = ({ isFetchingConfiguration: _, ...configuration }: ConfigurationState): unknown =>
  configuration

declare module '../store/state' {
  interface RootState {
    readonly configuration: ReturnType<typeof reducer>
  }
}
