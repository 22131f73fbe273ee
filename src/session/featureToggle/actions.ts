import { type ActionType, action } from '../../store/action'
import type { FeatureToggles } from './reducer'

export type { FeatureToggles }

/** Some toggles; the others stay as they are. */
export const FEATURE_TOGGLES_SET = 'featureToggle/FEATURE_TOGGLES_SET' as ActionType<Partial<FeatureToggles>>
export const setFeatureToggles = action(FEATURE_TOGGLES_SET)

export const RESET_FEATURE_TOGGLE_REDUCER_STATE =
  'featureToggle/RESET_FEATURE_TOGGLE_REDUCER_STATE' as ActionType
export const resetFeatureToggleReducer = action(RESET_FEATURE_TOGGLE_REDUCER_STATE)
