import { type Case, replaceOn } from '../../store/reducer'
import { readOwn } from '../../util/record'
import { DEPART_STOP, REDELIVER_STOP, SELECT_STOP, UNDELIVER_STOP } from '../actions'
import type { Draft, StopState } from './state'

const pickDraft = (stop: StopState): Draft => ({
  newOrderDetails: stop.newOrderDetails,
  newOrderDetailsWithMultipleUnits: stop.newOrderDetailsWithMultipleUnits,
  newOrderClassId: stop.newOrderClassId,
  pickupProductsPage: stop.pickupProductsPage,
})

const isTyped = ({ newOrderDetails, newOrderDetailsWithMultipleUnits, pickupProductsPage: page }: Draft) =>
  [
    newOrderDetails,
    newOrderDetailsWithMultipleUnits,
    page.newPickupOrderDetailsWithMultipleUnits ?? {},
    page.additionalMaterialsList ?? {},
  ].some(table => Object.keys(table).length > 0)

/** What is typed at one stop waits there while the driver is at another. Goes before the case that selects the stop. */
export const createDraftCases = (empty: Draft): readonly Case<StopState>[] => [
  replaceOn(SELECT_STOP, (stop, { stopKey = '' }) => {
    const { selectedStopKey = '' } = stop
    if (stopKey === selectedStopKey) return stop
    const draft = pickDraft(stop)
    const { [stopKey]: _, ...others } = stop.drafts
    const next = readOwn(stop.drafts, stopKey) ?? empty
    return { ...stop, ...next, drafts: isTyped(draft) ? { ...others, [selectedStopKey]: draft } : others }
  }),
  // The stop is over, and with it what never became an order.
  replaceOn([DEPART_STOP.QUEUED, UNDELIVER_STOP.QUEUED, REDELIVER_STOP.QUEUED], (stop, { args }) =>
    args.stopKeys.includes(stop.selectedStopKey ?? '') ? { ...stop, ...empty } : stop,
  ),
]
