import { createSelector } from 'reselect'
import { getSignatureReasons } from '../../../configuration/reasonSelectors'
import { getCustomersCanRateDelivery, getMandatorySignature } from '../../../configuration/selectors'
import type { ReasonRecord } from '../../../server/configurationRecords'
import type { RootState } from '../../../store/state'
import type { Id, Table } from '../../records'
import { getFirstActualSize } from '../../rules/sizes'
import { isStopInProgress, isStopPending } from '../../rules/stopStatus'
import { SPECIAL_STOP_TYPES } from '../../rules/stopTypes'
import { stopField } from '../tables/read'
import {
  getFeedbackCommentById,
  getRateStarIndexById,
  getSelectedConsignee,
  getSelectedStopIdFromReducer,
  getSelectedStopKeyFromReducer,
  getSignature,
} from '../tables/stopFields'
import { type GroupedStop, getActiveStops, getDoneStops, getPendingStops, NO_STOP } from './stopRows'

/** The rating of a driver whom the customer hasn't rated. */
export const UNRATED_FEEDBACK = -1

/** The key goes before the id: after a login the stop may have another one. */
export const getSelectedStopId = createSelector(
  [getActiveStops, getSelectedStopKeyFromReducer, getSelectedStopIdFromReducer],
  (stops, selectedKey, selectedId): Id => stops.findLast(({ key }) => key === selectedKey)?.id ?? selectedId,
)
/** Its row; that of the whole visit when it's one of several stops of it. */
export const getSelectedStop = createSelector(
  [getPendingStops, getDoneStops, getSelectedStopId, getSelectedStopKeyFromReducer],
  (pending, done, selectedId, selectedKey): Partial<GroupedStop> => {
    const rows = [...pending, ...done]
    return (
      rows.find(({ id }) => id === selectedId) ??
      rows.find(({ stopKeys }) => stopKeys.some(key => key === selectedKey)) ??
      NO_STOP
    )
  },
)
/** By which the server knows it: none as long as it only has the key of a stop that was made on the phone. */
export function getSelectedStopServerId(state: RootState): Id {
  const { id = 0, serverId = id } = getSelectedStop(state)
  return serverId
}
const NO_KEYS: readonly string[] = []
export const getSelectedStopKeys = (state: RootState): readonly string[] =>
  getSelectedStop(state).stopKeys ?? NO_KEYS

export const isSelectedStopDone = (state: RootState): boolean => !isStopPending(getSelectedStop(state))
export const isSelectedStopSpecial = (state: RootState): boolean =>
  SPECIAL_STOP_TYPES.some(type => type === getSelectedStop(state).stopType?.type)
/** Something was delivered or picked up there. */
export const hasUpdatedSelectedStopSizes = (state: RootState): boolean =>
  getFirstActualSize(getSelectedStop(state)) > 0
/** The driver only looks at the stop. */
export const isDetails = (state: RootState): boolean => !isStopInProgress(getSelectedStop(state))

/** What the driver recorded for the selected stop. */
const ofSelectedStop =
  <Item, Value>(getItems: (state: RootState) => Table<Item>, pick: (item: Item | undefined) => Value) =>
  (state: RootState): Value =>
    pick(getItems(state)[getSelectedStopId(state)])

const NO_CONSIGNEE: Partial<ReturnType<typeof getSelectedConsignee>[string]> = {}
export const getSelectedStopConsigneeById = ofSelectedStop(
  getSelectedConsignee,
  (consignee = NO_CONSIGNEE) => consignee,
)
/** As a data URL. */
export const getSelectedStopSignatureById = ofSelectedStop(
  getSignature,
  signature => signature?.fileRaw ?? '',
)
export const getSelectedStopSignatureHashCodeById = ofSelectedStop(
  getSignature,
  signature => signature?.signatureHashCode ?? '',
)
export const getSelectedStopRateStarIndexById = ofSelectedStop(
  getRateStarIndexById,
  (rating = UNRATED_FEEDBACK) => rating,
)
export const getSelectedStopFeedbackCommentById = ofSelectedStop(
  getFeedbackCommentById,
  (comment = '') => comment,
)
/** Its items were delivered in one go. */
export const hasDeliveredItemsFromSelectedStop = ofSelectedStop(
  stopField('deliveredItemsByStopId'),
  isDelivered => isDelivered ?? false,
)

/** Why the customer didn't sign. */
export const getSelectedStopSignatureReasonCodeId = (state: RootState): Id | undefined =>
  getSelectedStop(state).signatureReasonCode?.id
export const getSelectedStopSignatureReasonCode = (state: RootState): ReasonRecord | undefined =>
  getSignatureReasons(state).find(({ id }) => id === getSelectedStopSignatureReasonCodeId(state))

/** Where nobody rates, the customer may still have to sign, or to say why not. */
export const shouldHideFeedbackView = (state: RootState): boolean =>
  !(getCustomersCanRateDelivery(state) || getMandatorySignature(state)) || isSelectedStopDone(state)
