import { UPDATE_ENTITY_ACTUALS } from '../../route/actions'
import { isStopInProgress } from '../../route/rules/stopStatus'
import { getSelectedStop, isLoadingDeliver } from '../../route/selectors'
import { ask, read, until, wait } from '../../store/effects'
import type { RootState } from '../../store/state'
import { updateActuals } from '../items/updateActuals'
import { deliveryDetailSelectors, getSelectedStopItems } from '../selectors'

/** The driver leaves without having delivered in one go, or changed something after that. */
const hasChecksToReport = (state: RootState) =>
  isStopInProgress(getSelectedStop(state)) &&
  getSelectedStopItems(state).some(({ rowId }) => deliveryDetailSelectors.isUnreported(state, rowId))

/** Has the office hear of all that was checked at the selected stop. */
export function* reportChecks() {
  // What was delivered a moment ago goes first. Only once everybody has heard of it is it known what's left to tell.
  if (yield* read(isLoadingDeliver)) {
    yield* until((state: RootState) => !isLoadingDeliver(state))
    yield* wait(0)
  }
  if (yield* read(hasChecksToReport))
    yield* ask(updateActuals(true), UPDATE_ENTITY_ACTUALS.SUCCEEDED, UPDATE_ENTITY_ACTUALS.FAILED)
}
