import { pushItem } from '../../calls/queue/actions'
import {
  canceledReasonsActions,
  redeliveryReasonsActions,
  signatureReasonsActions,
  undeliverableReasonsActions,
} from '../../configuration/actions'
import {
  canceledReasonsSelectors,
  getApprovingWaitingTime,
  getCancelReasonsCodeToBeApproved,
  getEnableAllReasonsToCancelStops,
  getEnableAllReasonsToRedelivery,
  getEnableAllReasonsToUndeliverable,
  getEnableReasonsToCancelAllStops,
  getEnableReasonsToCancelAStop,
  getEnableReasonsToRedelivery,
  getEnableReasonsToUndeliverable,
  getRedeliveryReasonsCodeToBeApproved,
  getUndeliverableReasonsCodeToBeApproved,
  redeliveryReasonsSelectors,
  signatureReasonsSelectors,
  undeliverableReasonsSelectors,
} from '../../configuration/selectors'
import { BULK_STOP_CANCEL_ALL, planEndings, SEND_REASON_TO_NOT_SIGN_STOP } from '../../route/actions'
import type { Ending } from '../../route/endings'
import {
  getActiveRouteId,
  getBulkArriveStopsWithKeyOnly,
  getBulkStopCancel,
  getSelectedStopKeys,
  getStopsToBulkCancel,
} from '../../route/selectors'
import type { Id } from '../../server/records'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { confirmApprovalPopupActions, popNavigation, pushNavigation } from '../../ui/actions'
import { getPreviousNavigation } from '../../ui/selectors'
import { createId } from '../../util/id'

/** The selected stop, or those that the driver cancels from the list. */
function getStopsToCancel(state: RootState): readonly string[] {
  if (getPreviousNavigation(state)?.component !== 'StopListPage') return getSelectedStopKeys(state)
  const isForAll = getBulkStopCancel(state) === BULK_STOP_CANCEL_ALL
  const stops = isForAll ? getStopsToBulkCancel(state) : getBulkArriveStopsWithKeyOnly(state)
  return stops.map(({ key }) => key)
}

interface Wish {
  readonly action: Ending['action']
  readonly stopKeys: readonly string[]
}
interface Wishes {
  readonly wishes: readonly Wish[]
  readonly mustAsk: boolean
}

/** All that are left are one question to the manager; others are decided one by one. */
function cancel(state: RootState, reasonId: Id): Wishes {
  const stopKeys = getStopsToCancel(state)
  const isOne = stopKeys.length === 1
  const isAll = !isOne && stopKeys.length === getStopsToBulkCancel(state).length
  const mustAsk =
    (isOne ? getEnableReasonsToCancelAStop(state) : getEnableReasonsToCancelAllStops(state)) &&
    (getEnableAllReasonsToCancelStops(state) || getCancelReasonsCodeToBeApproved(state).includes(reasonId))
  return {
    mustAsk,
    wishes:
      isAll || !mustAsk
        ? [{ action: 'CANCEL_ALL_STOPS', stopKeys }]
        : stopKeys.map(key => ({ action: 'CANCEL_ONE_STOP', stopKeys: [key] })),
  }
}

const redeliver = (state: RootState, reasonId: Id): Wishes => ({
  wishes: [{ action: 'REDELIVERY_STOP', stopKeys: getSelectedStopKeys(state) }],
  mustAsk:
    getEnableReasonsToRedelivery(state) &&
    (getEnableAllReasonsToRedelivery(state) ||
      getRedeliveryReasonsCodeToBeApproved(state).includes(reasonId)),
})

const bringBack = (state: RootState, reasonId: Id): Wishes => ({
  wishes: [{ action: 'UNDELIVERY_STOP', stopKeys: getSelectedStopKeys(state) }],
  mustAsk:
    getEnableReasonsToUndeliverable(state) &&
    (getEnableAllReasonsToUndeliverable(state) ||
      getUndeliverableReasonsCodeToBeApproved(state).includes(reasonId)),
})

/** The pages on which the driver picks why there's no delivery, and what follows. */
const questions = {
  CanceledReasonSelectionPage: {
    reasons: canceledReasonsActions,
    selectors: canceledReasonsSelectors,
    wish: cancel,
  },
  RedeliveryReasonSelectionPage: {
    reasons: redeliveryReasonsActions,
    selectors: redeliveryReasonsSelectors,
    wish: redeliver,
  },
  UndeliverableReasonSelectionPage: {
    reasons: undeliverableReasonsActions,
    selectors: undeliverableReasonsSelectors,
    wish: bringBack,
  },
} as const
type Question = keyof typeof questions

/** The driver may have gone back last time without an answer. */
export const askForEndingReason = (question: Question) => [
  questions[question].reasons.resetReducerState(),
  pushNavigation(question),
]

/** The pick stays until all is settled: other apps on the phone are told of it. */
const planWishes =
  ({ selectors, wish }: (typeof questions)[Question]) =>
  ({ state, now: time }: Now) => {
    const reasonId = selectors.getSelectedItemId(state)
    if (reasonId === undefined) return
    const { wishes, mustAsk } = wish(state, reasonId)
    const planned = wishes
      .filter(({ stopKeys }) => stopKeys.length > 0)
      .map(({ action, stopKeys }) => ({
        id: createId(),
        action,
        reasonId,
        stopKeys,
        waitingTime: getApprovingWaitingTime(state),
        ...(!mustAsk && { decision: { kind: 'FREE', time } as const }),
      }))
    return planned.length > 0
      ? [confirmApprovalPopupActions.closePopUp(), planEndings(planned)]
      : popNavigation()
  }

function tellWhyNotSigned({ state }: Now) {
  const routeId = getActiveRouteId(state)
  const signatureReasonCodeId = signatureReasonsSelectors.getSelectedItemId(state)
  if (routeId === undefined || signatureReasonCodeId === undefined) return
  return [
    pushItem(
      'sendReasonToNotSignStop',
      { routeId, stopKeys: getSelectedStopKeys(state), signatureReasonCodeId },
      SEND_REASON_TO_NOT_SIGN_STOP,
    ),
    popNavigation(),
    signatureReasonsActions.resetReducerState(),
  ]
}

/** What follows from the reasons that concern a stop as a whole. */
export const stopReasonRoutine: Routine = [
  ...Object.values(questions).map(question =>
    latest(question.reasons.FINISH_ITEM_SELECTING, () => planWishes(question)),
  ),
  latest(signatureReasonsActions.FINISH_ITEM_SELECTING, () => tellWhyNotSigned),
]
