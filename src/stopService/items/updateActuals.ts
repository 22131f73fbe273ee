import { isDeliveryDataFromIntegration } from '../../calls/phone/selectors'
import { getReasonCodeReasons } from '../../configuration/reasonSelectors'
import { getConfirmDeliveriesBeforeDepart } from '../../configuration/selectors'
import {
  ARRIVE_STOP,
  clearSignature,
  DELETE_ORDER,
  DELIVER_ITEMS,
  deliveryDetailActions,
  SELECT_STOP,
  UPDATE_ENTITY_ACTUALS,
} from '../../route/actions'
import { getRowId } from '../../route/itemChecking/itemStatus'
import type { ItemRow } from '../../route/itemChecking/rows'
import { requestWorkerCall } from '../../route/jobs/actions'
import { STOP } from '../../route/recordKinds'
import { isStopInProgress } from '../../route/rules/stopStatus'
import {
  getActiveDetailLevel,
  getSelectedStop,
  getSelectedStopLineItems,
  getSelectedStopOrders,
  hasUpdatedSelectedStopSizes,
} from '../../route/selectors'
import { byId, byKey } from '../../server/answers'
import { orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { popNavigation, setStopArrivalDetailsView } from '../../ui/actions'
import { deliveryDetailSelectors, getSelectedStopsUnmerged, isAtNoOtherStop } from '../selectors'

/** The view of the stop's page that shows what is to be paid, and by whom it's signed. */
const SUMMARY_VIEW = 1

/**
 * Has the quantities computed that follow from what the driver checked at the selected stop. All that's needed is
 * read at once: whatever the driver does next changes nothing about it.
 */
export const updateActuals =
  (mustQueueData = false) =>
  ({ state }: Now): Sendable<RootState> => {
    if (!isStopInProgress(getSelectedStop(state))) return []
    const selectedStops = getSelectedStopsUnmerged(state)
    const orders = getSelectedStopOrders(state)
    const detailLevel = getActiveDetailLevel(state)
    const checked = { STOP: selectedStops, ORDER: orders, LINE_ITEM: getSelectedStopLineItems(state) }[
      detailLevel
    ]
    // Made here, not read from the list: after a restart its rows don't exist before the list is opened.
    const items = checked.map((entity): ItemRow<(typeof checked)[number]> => {
      const rowId = getRowId(detailLevel, entity.id)
      return { entity, type: detailLevel, rowId, groupRowId: '' }
    })
    return requestWorkerCall(
      'updateEntityActuals',
      {
        selectedStops,
        selectedStopOrders: byId(orders),
        items: byKey<(typeof items)[number]>(items, ({ rowId }) => rowId),
        detailLevel,
        validations: deliveryDetailSelectors.getCurrentValidations(state),
        reasons: getReasonCodeReasons(state),
        // Where nothing but the stop as a whole is known, there's nothing to confirm.
        mustConfirmDeliveries: getConfirmDeliveriesBeforeDepart(state) && detailLevel !== STOP,
        mustQueueData,
        orderWithKeyEnabled: orderWithKeyEnabled(state),
      },
      UPDATE_ENTITY_ACTUALS,
    )
  }

/** Of a visit that was begun before this login the server knows no quantities until they're delivered. */
const restoreActuals = ({ state }: Now) =>
  hasUpdatedSelectedStopSizes(state) || isDeliveryDataFromIntegration(state) ? undefined : updateActuals()

export const deliveryRoutine = [
  // Until the driver says otherwise, all is delivered as planned.
  every(ARRIVE_STOP.QUEUED, () => deliveryDetailActions.finishItemChecking()),
  every(SELECT_STOP, () => restoreActuals),
  every(deliveryDetailActions.FINISHED_ITEM_CHECKING, ({ payload }) => updateActuals(payload.mustQueueData)),
  every(DELIVER_ITEMS, ({ payload: stopId }) => [
    // Who signed has signed for other quantities.
    clearSignature(stopId),
    setStopArrivalDetailsView(SUMMARY_VIEW),
    deliveryDetailActions.finishItemChecking({ mustQueueData: true }),
    popNavigation(),
  ]),
  every(DELETE_ORDER.SUCCEEDED, () => [
    deliveryDetailActions.finishItemChecking(),
    deliveryDetailActions.startItemChecking(),
  ]),
  every(UPDATE_ENTITY_ACTUALS.SUCCEEDED, ({ payload: { args } }) => ({ state }: Now) => {
    const isAllReported =
      args.mustQueueData &&
      args.validations === deliveryDetailSelectors.getCurrentValidations(state) &&
      isAtNoOtherStop(state)
    return isAllReported ? deliveryDetailActions.reportChecks() : undefined
  }),
] satisfies Routine
