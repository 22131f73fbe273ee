import { createReducer, on } from '../../store/reducer'
import type { FeatureToggles } from './actions'
import { FEATURE_TOGGLES_SET, RESET_FEATURE_TOGGLE_REDUCER_STATE } from './actions'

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
