import { getReasonCodeReasons } from '../../configuration/reasonSelectors'
import { getConfirmDeliveriesBeforeDepart } from '../../configuration/selectors'
import { LOAD } from '../../persistence/actions'
import {
  ARRIVE_STOP,
  clearSignature,
  DELETE_ORDER,
  DELIVER_ITEMS,
  deliveryDetailActions,
  FETCH_ROUTE_DETAILS,
  SELECT_STOP,
  SYNC_ROUTE_BY_NOTIFICATION,
  UPDATE_ENTITY_ACTUALS,
} from '../../route/actions'
import { isByPlan } from '../../route/itemChecking/itemStatus'
import { requestWorkerCall } from '../../route/jobs/actions'
import { STOP } from '../../route/recordKinds'
import type { Sizes } from '../../route/records'
import { isCounted, isCountedOtherwise } from '../../route/rules/deliveryOutcome'
import { getFirstActualSize } from '../../route/rules/sizes'
import { isStopInProgress } from '../../route/rules/stopStatus'
import { getActiveDetailLevel, getSelectedStop, getSelectedStopOrders } from '../../route/selectors'
import { byId, byKey } from '../../server/answers'
import { orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { popNavigation, setStopArrivalDetailsView } from '../../ui/actions'
import { deliveryDetailSelectors, getSelectedStopItems, getSelectedStopsUnmerged } from '../selectors'

/** The view of the stop's page that shows what is to be paid, and by whom it's signed. */
const SUMMARY_VIEW = 1

/** Where nothing but the stop as a whole is known, there's nothing to confirm. */
const mustConfirm = (state: RootState): boolean =>
  getConfirmDeliveriesBeforeDepart(state) && getActiveDetailLevel(state) !== STOP

/**
 * Has the quantities computed that follow from what the driver checked at the selected stop. All that's needed is
 * read at once: whatever the driver does next changes nothing about it.
 */
export const updateActuals =
  (mustQueueData = false) =>
  ({ state }: Now): Sendable => {
    if (!isStopInProgress(getSelectedStop(state))) return []
    const detailLevel = getActiveDetailLevel(state)
    const { currentValidations, unreportedChecks } = state.route.stop.deliveryDetail
    return requestWorkerCall(
      'updateEntityActuals',
      {
        selectedStops: getSelectedStopsUnmerged(state),
        selectedStopOrders: byId(getSelectedStopOrders(state)),
        // Not read from the list: after a restart its rows don't exist before it's opened.
        items: byKey<ReturnType<typeof getSelectedStopItems>[number]>(
          getSelectedStopItems(state),
          ({ rowId }) => rowId,
        ),
        detailLevel,
        validations: currentValidations,
        unreportedChecks,
        reasons: getReasonCodeReasons(state),
        mustConfirmDeliveries: mustConfirm(state),
        mustQueueData,
        orderWithKeyEnabled: orderWithKeyEnabled(state),
      },
      UPDATE_ENTITY_ACTUALS,
    )
  }

/** The driver has said since that it goes as planned. */
const isTakenBack = ({ route }: RootState, rowId: string): boolean => {
  const { currentValidations, unreportedChecks = [] } = route.stop.deliveryDetail
  return unreportedChecks.includes(rowId) && isByPlan(currentValidations[rowId])
}

/**
 * Of what goes by the plan there is nothing: the app has died in between, or a login has brought the office's sums.
 * Where each delivery must be confirmed, that's how it is until it's told.
 */
const isLost = (state: RootState) => {
  const goesByPlan = !mustConfirm(state)
  return (entity: Sizes) => goesByPlan && !isCounted(entity) && getFirstActualSize(entity) === 0
}

const restoreActuals = ({ state }: Now) => {
  const isOutdated = ({ rowId, entity }: ReturnType<typeof getSelectedStopItems>[number]) =>
    isCountedOtherwise(entity) && isTakenBack(state, rowId)
  const items = getSelectedStopItems(state)
  const entities = [...getSelectedStopOrders(state), ...items.map(({ entity }) => entity)]
  return entities.some(isLost(state)) || items.some(isOutdated) ? updateActuals() : undefined
}

export const deliveryRoutine = [
  // Until the driver says otherwise, all is delivered as planned.
  every(ARRIVE_STOP.QUEUED, () => deliveryDetailActions.finishItemChecking()),
  // The office adds goods at any time.
  every(
    [SELECT_STOP, LOAD, FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED],
    () => restoreActuals,
  ),
  every(deliveryDetailActions.FINISHED_ITEM_CHECKING, ({ payload }) => updateActuals(payload.mustQueueData)),
  every(DELIVER_ITEMS, ({ payload: stopId }) => [
    // Who signed has signed for other quantities.
    clearSignature(stopId),
    setStopArrivalDetailsView(SUMMARY_VIEW),
    deliveryDetailActions.finishItemChecking({ mustQueueData: true }),
    popNavigation(),
  ]),
  every(DELETE_ORDER.SUCCEEDED, () => deliveryDetailActions.finishItemChecking()),
  every(UPDATE_ENTITY_ACTUALS.SUCCEEDED, ({ payload: { args } }) => ({ state }: Now) => {
    if (!args.mustQueueData) return
    // What the driver checked meanwhile has still to be told.
    const validations = deliveryDetailSelectors.getCurrentValidations(state)
    return deliveryDetailActions.reportChecks(
      Object.keys(args.items).filter(rowId => validations[rowId] === args.validations[rowId]),
    )
  }),
] satisfies Routine
