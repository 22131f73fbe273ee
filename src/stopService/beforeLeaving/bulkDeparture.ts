import { getMandatorySignature } from '../../configuration/selectors'
import type { TextKey } from '../../i18n/messages'
import { hasReason } from '../../route/rules/reasonCodes'
import { getPendingBulkArriveStops, getSignature } from '../../route/selectors'
import type { GroupedStop } from '../../route/selectors/stops/stopRows'
import type { RootState } from '../../store/state'
import { goodsToCheck, isEnoughChecked } from './goods'
import { signature } from './signature'

/** A customer of several trucks signs once, at any of the stops. */
const isSigned = (state: RootState, { key, stopKeys }: GroupedStop): boolean =>
  getPendingBulkArriveStops(state).some(
    other =>
      (other.stopKeys.includes(key) || stopKeys.includes(other.key)) &&
      (getSignature(state)[other.id] || hasReason(other.signatureReasonCode)),
  )

/** What each stop of a group needs before all are left. Who signs does so for what was checked: that comes first. */
const NEEDS = [
  { label: goodsToCheck.label, isMet: isEnoughChecked },
  {
    label: signature.label,
    isMet: (state: RootState, stop: GroupedStop) => !getMandatorySignature(state) || isSigned(state, stop),
  },
] as const

/** What is to be done next at one of the stops that are served together, if anything. */
export const findMissingInGroup = (state: RootState, stop: GroupedStop): TextKey | undefined =>
  NEEDS.find(({ isMet }) => !isMet(state, stop))?.label

/** The first stop of the group that lacks something. */
export const findUnfinishedStop = (state: RootState): GroupedStop | undefined =>
  getPendingBulkArriveStops(state).find(stop => findMissingInGroup(state, stop))

export const shouldDisableDepartAllStopsButton = (state: RootState): boolean =>
  findUnfinishedStop(state) !== undefined
