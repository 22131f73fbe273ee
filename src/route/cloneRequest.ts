import { getBillingRulesEnabled } from '../session/featureToggle/selectors'
import type { RootState } from '../store/state'
import { createId } from '../util/id'
import type { Id } from './records'
import { getActiveStops } from './selectors'

/** What the office needs to clone a stop. A clone for which it was asked before, without an answer, it knows by its key. */
export const createCloneRequest = (state: RootState, routeId: Id, originalStopKey: string) => ({
  routeId,
  originalStopKey,
  billingRulesEnabled: getBillingRulesEnabled(state),
  newStopKey:
    getActiveStops(state).find(({ key }) => key === originalStopKey)?.cloneKey ??
    `clone-${createId().slice(0, 30)}`,
})
