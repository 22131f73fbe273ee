import { FETCH_DELIVERY_SKU_AVAILABILITY, FETCH_REASON_CODE_LIST } from '../configuration/actions'
import { isAllowedToNotSign } from '../configuration/selectors'
import { FETCH_MOBILE_DOCUMENT_TEMPLATE, FETCH_ROUTE_DETAILS } from '../route/actions'
import { resetFeatureToggleReducer, setFeatureToggles } from '../session/featureToggle/actions'
import { LOGIN } from '../session/security/actions'
import { latest, type Routine } from '../store/watch'

/** What a server can't do shows in its answers. Until the next login the app does without. */
export const featureToggleRoutine = [
  latest(LOGIN.SUCCEEDED, ({ payload: { args } }) =>
    args.ignoreCallsAfterLogin ? undefined : resetFeatureToggleReducer(),
  ),
  latest(FETCH_MOBILE_DOCUMENT_TEMPLATE.FAILED, () => setFeatureToggles({ mobileDocuments: false })),
  latest(FETCH_ROUTE_DETAILS.SUCCEEDED, ({ payload: { args, data } }) =>
    setFeatureToggles({
      proactiveRouteOpt: data.entities.routes?.[args.routeId]?.proactiveRouteOptEnabled ?? false,
    }),
  ),
  latest(FETCH_DELIVERY_SKU_AVAILABILITY.FAILED, () =>
    setFeatureToggles({ billingRules: false, mobileDocuments: false }),
  ),
  latest(
    FETCH_REASON_CODE_LIST.SUCCEEDED,
    () =>
      ({ state }) =>
        isAllowedToNotSign(state) ? undefined : setFeatureToggles({ signatureReasonCode: false }),
  ),
] satisfies Routine
