import { createSelector } from 'reselect'
import { createReasonSelectionSelectors, type ReasonSelectionFragment } from '../fragments/reasonSelection'
import type { ReasonRecord } from '../server/configurationRecords'
import type { Ref, Table } from '../server/records'
import type { RootState } from '../store/state'
import {
  REASON_CODE_TYPE_DELIVERY,
  REASON_CODE_TYPE_SIGNATURE,
  REDELIVERY_TYPE,
  UNDELIVERABLE_REDELIVERY_TYPE,
  UNDELIVERABLE_TYPE,
} from './constants'
import { getHosTypes } from './hoursOfServiceSelectors'
import type { ReasonSelectionKey } from './reducer'

type Reasons = readonly ReasonRecord[]

/** By their texts as the driver looks for them; those without one come last. */
const sorted = (field: 'reasonCodeReasons' | 'cancelReasons' | 'undeliverableReasons') =>
  createSelector([({ configuration }: RootState) => configuration[field]], sortByDescription)

function sortByDescription(reasons: Table<ReasonRecord>): Reasons {
  const place = ({ description }: ReasonRecord) => (description === undefined ? 1 : 0)
  return Object.values(reasons).sort(
    (one, other) =>
      place(one) - place(other) ||
      compare(one.description ?? '', other.description ?? '') ||
      compare(one.id, other.id),
  )
}

const compare = <Value extends string | number>(one: Value, other: Value) =>
  one < other ? -1 : one > other ? 1 : 0

const filtered = (getAll: (state: RootState) => Reasons, isOffered: (reason: ReasonRecord) => unknown) =>
  createSelector([getAll], all => all.filter(isOffered))

export const getReasonCodeReasons = sorted('reasonCodeReasons')
export const getDeliveryReasonCodes = filtered(
  getReasonCodeReasons,
  ({ reasonCodeType = REASON_CODE_TYPE_DELIVERY }) => reasonCodeType === REASON_CODE_TYPE_DELIVERY,
)
const getDeliveryReasons = filtered(getReasonCodeReasons, ({ delivery }) => delivery)
const getPickupReasons = filtered(getReasonCodeReasons, ({ pickup }) => pickup)
const getOrderNotDeliveredReasons = filtered(getReasonCodeReasons, ({ shorts }) => shorts)
export const getSignatureReasons = filtered(
  getReasonCodeReasons,
  ({ signature, reasonCodeType }) => signature === true && reasonCodeType === REASON_CODE_TYPE_SIGNATURE,
)
export const isAllowedToNotSign = (state: RootState) => getSignatureReasons(state).length > 0

export const getCancelReasons = sorted('cancelReasons')

const getUndeliverableAndRedeliveryReasons = sorted('undeliverableReasons')
const ofType = (wanted: string) =>
  filtered(
    getUndeliverableAndRedeliveryReasons,
    ({ type }) => type === wanted || type === UNDELIVERABLE_REDELIVERY_TYPE,
  )
export const getUndeliverableReasons = ofType(UNDELIVERABLE_TYPE)
export const getRedeliveryReasons = ofType(REDELIVERY_TYPE)

const getAllDelayTypes = ({ configuration }: RootState) => configuration.delayTypeReasons
export const getRouteDelayTypeReasons = createSelector([getAllDelayTypes], all =>
  all.filter(({ routeDelay }) => routeDelay),
)
export const getStopDelayTypes = createSelector([getAllDelayTypes], all =>
  all.filter(({ stopDelay }) => stopDelay),
)

const NOTHING_PICKED: ReasonSelectionFragment = {}
const selection = <Item extends Ref>(
  key: ReasonSelectionKey,
  getItems: (state: RootState) => readonly Item[],
) =>
  createReasonSelectionSelectors(
    ({ configuration }: RootState) => configuration[key] ?? NOTHING_PICKED,
    getItems,
  )

export const canceledReasonsSelectors = selection('canceledReasonsFragment', getCancelReasons)
export const undeliverableReasonsSelectors = selection(
  'undeliverableReasonsFragment',
  getUndeliverableReasons,
)
export const redeliveryReasonsSelectors = selection('redeliveryReasonsFragment', getRedeliveryReasons)
export const deliveryReasonsSelectors = selection('deliveryReasonsFragment', getDeliveryReasons)
export const pickupReasonsSelectors = selection('pickupReasonsFragment', getPickupReasons)
export const orderNotDeliveredReasonsSelectors = selection(
  'orderNotDeliveredReasonsFragment',
  getOrderNotDeliveredReasons,
)
export const signatureReasonsSelectors = selection('signatureReasonsFragment', getSignatureReasons)
export const routeDelayReasonsSelector = selection('routeDelayReasonsFragment', getRouteDelayTypeReasons)
export const stopDelayReasonsSelector = selection('stopDelayReasonsFragment', getStopDelayTypes)
export const hosTypesSelectionSelectors = selection('hosTypesSelection', getHosTypes)

const NO_REASON: Partial<ReasonRecord> = {}
const picked = (
  getReasons: (state: RootState) => Reasons,
  { getSelectedItemId }: { readonly getSelectedItemId: (state: RootState) => number | undefined },
) =>
  createSelector(
    [getReasons, getSelectedItemId],
    (reasons, selectedId): Partial<ReasonRecord> => reasons.find(({ id }) => id === selectedId) ?? NO_REASON,
  )
export const getUndeliverableSelectedReason = picked(getUndeliverableReasons, undeliverableReasonsSelectors)
