import { createSelector } from 'reselect'
import { getStartHosOnStartRoute } from '../../configuration/selectors'
import { isOnDuty } from '../../driver/selectors'
import { shouldShowDepartStopButton } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { openBottomMenu } from '../../ui/actions'
import { goodsToCheck, shouldEnableDeliverButton } from './goods'
import { bankChecks, missingMoney } from './money'
import type { PendingAction } from './pendingAction'
import { signature } from './signature'

const duty: PendingAction = {
  name: 'onDuty',
  label: 'hosSummary.startWorkTime',
  open: openBottomMenu(),
  isNeeded: state => !getStartHosOnStartRoute(state),
  isDone: isOnDuty,
}

/** What the driver has to do before leaving a stop, in the order of the list that says so. */
export const pendingActions: readonly PendingAction[] = [
  bankChecks,
  missingMoney,
  duty,
  signature,
  goodsToCheck,
]

/** By their names: what is still due is false; what doesn't apply is absent. */
export const getPendingActions = createSelector(
  pendingActions.map(
    ({ isNeeded, isDone }) =>
      (state: RootState) =>
        isNeeded(state) ? isDone(state) : undefined,
  ),
  (...done): Readonly<Record<string, boolean>> =>
    Object.fromEntries(
      pendingActions.flatMap(({ name }, place) => (done[place] === undefined ? [] : [[name, done[place]]])),
    ),
)

/** Leads to what keeps the driver from leaving, to the goods first: who signs does so for what was checked. */
export const openNextPendingAction: Sendable = ({ state }) =>
  pendingActions.findLast(({ name }) => getPendingActions(state)[name] === false)?.open

export const shouldEnableDepartStopButton = (state: RootState): boolean =>
  shouldShowDepartStopButton(state) &&
  shouldEnableDeliverButton(state) &&
  Object.values(getPendingActions(state)).every(Boolean)
