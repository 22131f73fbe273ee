import { FETCH_DELIVERY_SKU_AVAILABILITY, FETCH_REASON_CODE_LIST } from '../configuration/actions'
import { isAllowedToNotSign } from '../configuration/selectors'
import { FETCH_MOBILE_DOCUMENT_TEMPLATE, FETCH_ROUTE_DETAILS } from '../route/actions'
import { getLoadOutcome } from '../route/selectors'
import { isRefusal } from '../server/apiError'
import {
  type FeatureToggles,
  resetFeatureToggleReducer,
  setFeatureToggles,
} from '../session/featureToggle/actions'
import { LOGIN } from '../session/security/actions'
import type { Failure } from '../store/requestActionSet'
import { latest, type Routine } from '../store/watch'

/** Only its own no tells what a server can't do: without a network, or while it's ill, nothing is switched off. */
const lacks =
  (...features: readonly (keyof FeatureToggles)[]) =>
  ({ payload: { error } }: { readonly payload: { readonly error: Failure } }) =>
    isRefusal(error) || error.status === 500
      ? setFeatureToggles(Object.fromEntries(features.map(feature => [feature, false])))
      : undefined

/** What a server can't do shows in its answers. Until the next login the app does without. */
export const featureToggleRoutine = [
  latest(LOGIN.SUCCEEDED, ({ payload: { args } }) =>
    args.ignoreCallsAfterLogin ? undefined : resetFeatureToggleReducer(),
  ),
  latest(FETCH_MOBILE_DOCUMENT_TEMPLATE.FAILED, lacks('mobileDocuments')),
  latest(FETCH_ROUTE_DETAILS.SUCCEEDED, ({ payload: { args, data } }) => ({ state }) => {
    if (getLoadOutcome(state) === 'ignored') return
    const { proactiveRouteOptEnabled = false } = data.entities.routes?.[args.routeId] ?? {}
    return setFeatureToggles({ proactiveRouteOpt: proactiveRouteOptEnabled })
  }),
  latest(FETCH_DELIVERY_SKU_AVAILABILITY.FAILED, lacks('billingRules', 'mobileDocuments')),
  latest(
    FETCH_REASON_CODE_LIST.SUCCEEDED,
    () =>
      ({ state }) =>
        isAllowedToNotSign(state) ? undefined : setFeatureToggles({ signatureReasonCode: false }),
  ),
] satisfies Routine
