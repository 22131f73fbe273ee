import { createSelector } from 'reselect'
import { buildInfo } from '../../platform/buildInfo'
import type { RootState } from '../../store/state'
import type { FeatureToggles } from './actions'

const toggle =
  (name: keyof FeatureToggles, whenUnknown = true) =>
  ({ featureToggle }: RootState): boolean =>
    featureToggle[name] ?? whenUnknown

export const moduleVersionEnabled = toggle('moduleVersion')
export const proactiveRouteOptEnabled = toggle('proactiveRouteOpt', false)
export const gpsProvidersEnabled = toggle('gpsProviders')
export const getBillingRulesEnabled = toggle('billingRules')
export const getMobileDocumentsEnabled = toggle('mobileDocuments')
export const orderWithKeyEnabled = toggle('orderWithKey')
export const signatureReasonCodeEnabled = toggle('signatureReasonCode')

/** Under which the phone is bound to the server: older ones know only the role of the user. */
export const getModuleKey = (state: RootState) =>
  moduleVersionEnabled(state) ? buildInfo.module : buildInfo.consumer

const dimensions = {
  dimension3: proactiveRouteOptEnabled,
  dimension4: moduleVersionEnabled,
  dimension5: proactiveRouteOptEnabled,
  dimension6: gpsProvidersEnabled,
  dimension7: getBillingRulesEnabled,
  dimension8: getMobileDocumentsEnabled,
  dimension9: signatureReasonCodeEnabled,
}

export const getDataToAnalytics = createSelector(
  Object.values(dimensions),
  (...toggles): Readonly<Record<keyof typeof dimensions, 'true' | 'false'>> =>
    Object.fromEntries(Object.keys(dimensions).map((name, place) => [name, String(toggles[place])])) as never,
)
