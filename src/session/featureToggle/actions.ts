import { type ActionType, action } from '../../store/action'

/** What the server can do, or what the route and the organisation allow. */
export interface FeatureToggles {
  /** The server knows the editions of the app. */
  readonly moduleVersion: boolean
  /** The server may suggest the next stop of this route. */
  readonly proactiveRouteOpt: boolean
  /** The server knows the newer names of position providers. */
  readonly gpsProviders: boolean
  readonly billingRules: boolean
  readonly mobileDocuments: boolean
  /** Orders and line items are addressed by key. */
  readonly orderWithKey: boolean
  /** There are reasons for a missing signature. */
  readonly signatureReasonCode: boolean
}

/** Some toggles; the others stay as they are. */
export const FEATURE_TOGGLES_SET = 'featureToggle/FEATURE_TOGGLES_SET' as ActionType<Partial<FeatureToggles>>
export const setFeatureToggles = action(FEATURE_TOGGLES_SET)

export const RESET_FEATURE_TOGGLE_REDUCER_STATE =
  'featureToggle/RESET_FEATURE_TOGGLE_REDUCER_STATE' as ActionType
export const resetFeatureToggleReducer = action(RESET_FEATURE_TOGGLE_REDUCER_STATE)
