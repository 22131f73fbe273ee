import { askForNeeded } from '../calls/neededCalls/routine'
import { FETCH_DELIVERY_SKU_AVAILABILITY, FETCH_REASON_CODE_LIST } from '../configuration/actions'
import { isAllowedToNotSign } from '../configuration/selectors'
import { FETCH_MOBILE_DOCUMENT_TEMPLATE, FETCH_ROUTE_DETAILS } from '../route/actions'
import { getLoadOutcome } from '../route/selectors'
import { isRefusal } from '../server/apiError'
import type { CallFlags } from '../server/callSet'
import {
  type FeatureToggles,
  resetFeatureToggleReducer,
  setFeatureToggles,
} from '../session/featureToggle/actions'
import { LOGIN } from '../session/security/actions'
import type { Failure } from '../store/requestActionSet'
import type { Sendable } from '../store/sendable'
import { latest, type Routine } from '../store/watch'

interface Failed {
  readonly payload: { readonly args: CallFlags; readonly error: Failure }
}

/**
 * Only its own no tells what a server can't do: without a network, or while it's ill, nothing is switched off. An older
 * one fails over what it doesn't know, each time it's asked.
 */
const lacks =
  (...features: readonly (keyof FeatureToggles)[]) =>
  ({ payload: { args, error } }: Failed): Sendable => {
    const hasFailed = error.status === 500
    if (hasFailed && !args.isRepeated) return askForNeeded
    return isRefusal(error) || hasFailed
      ? setFeatureToggles(Object.fromEntries(features.map(feature => [feature, false])))
      : []
  }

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
