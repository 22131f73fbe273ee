import { createReducer, on } from '../../store/reducer'
import { FEATURE_TOGGLES_SET, RESET_FEATURE_TOGGLE_REDUCER_STATE } from './actions'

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

const initialState: Partial<FeatureToggles> = {
  moduleVersion: true,
  proactiveRouteOpt: true,
  billingRules: true,
  mobileDocuments: true,
  orderWithKey: true,
}

export const reducer = createReducer<Partial<FeatureToggles>>(
  initialState,
  on(FEATURE_TOGGLES_SET, (toggles, changes) => {
    Object.assign(toggles, changes)
  }),
  on(RESET_FEATURE_TOGGLE_REDUCER_STATE, () => initialState),
)

declare module '../../store/state' {
  interface RootState {
    readonly featureToggle: ReturnType<typeof reducer>
  }
}
