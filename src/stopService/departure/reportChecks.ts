import { isConnected } from '../../calls/connectivity/selectors'
import { clearSignature, UPDATE_ENTITY_ACTUALS } from '../../route/actions'
import { pickSizes } from '../../route/rules/sizes'
import { isStopInProgress } from '../../route/rules/stopStatus'
import {
  getSelectedStop,
  getSelectedStopId,
  getSelectedStopSignatureById,
  isLoadingDeliver,
} from '../../route/selectors'
import { ask, read, send, until, wait } from '../../store/effects'
import type { RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { PUSHED_NAVIGATION } from '../../ui/actions'
import { updateActuals } from '../items/updateActuals'
import { deliveryDetailSelectors, getSelectedStopItems, hasGoodsSinceDelivery } from '../selectors'

/** Without a network the office may change the plan before it hears that all was delivered by the old one. */
const isPlanUncertain = (state: RootState) =>
  !isConnected(state) && getSelectedStopItems(state).some(({ entity }) => entity.byPlan)

/** The driver leaves without having delivered in one go, or something has changed after that. */
const hasChecksToReport = (state: RootState) =>
  isStopInProgress(getSelectedStop(state)) &&
  (hasGoodsSinceDelivery(state) ||
    isPlanUncertain(state) ||
    getSelectedStopItems(state).some(({ rowId }) => deliveryDetailSelectors.isUnreported(state, rowId)))

/** For which quantities the customer has signed, if at all. */
const getSignedQuantities = (state: RootState) =>
  getSelectedStopSignatureById(state) &&
  JSON.stringify(
    getSelectedStopItems(state).map(({ entity }) => pickSizes(entity, ['actualSize', 'actualPickupSize'])),
  )

/** Has the office hear of all that was checked at the selected stop. */
export function* reportChecks() {
  // What was delivered a moment ago goes first. Only once everybody has heard of it is it known what's left to tell.
  if (yield* read(isLoadingDeliver)) {
    yield* until((state: RootState) => !isLoadingDeliver(state))
    yield* wait(0)
  }
  if (!(yield* read(hasChecksToReport))) return
  const signed = yield* read(getSignedQuantities)
  yield* ask(updateActuals(true), UPDATE_ENTITY_ACTUALS.SUCCEEDED, UPDATE_ENTITY_ACTUALS.FAILED)
  if (signed && signed !== (yield* read(getSignedQuantities))) {
    yield* send(clearSignature(yield* read(getSelectedStopId)))
  }
}

/** Who is about to sign does so for what was checked until now. */
export const signingRoutine = [
  every(PUSHED_NAVIGATION, ({ payload: page }) => (page === 'FeedbackPage' ? reportChecks() : [])),
] satisfies Routine
