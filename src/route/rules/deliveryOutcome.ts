import type { Ref, Sizes } from '../../server/records'
import { hasReason } from './reasonCodes'
import { getCountedKinds, getEntitySizes, getFirstActualSize, SLOTS } from './sizes'

interface CountedRecord extends Sizes {
  readonly byPlan?: boolean
  readonly shortReasonCode?: Partial<Ref>
}

/**
 * Somebody has said how much it was: the driver, on this phone or another, another app, or the office. Whatever nobody
 * has counted goes as planned.
 */
export const isCounted = (item: CountedRecord): boolean =>
  item.byPlan === undefined ? getFirstActualSize(item) > 0 || hasReason(item.shortReasonCode) : !item.byPlan

/** Only deliveries can be short. */
export const isShortDelivered = (item: Sizes): boolean =>
  SLOTS.some(slot => (item[`actualSize${slot}`] ?? 0) < (item[`plannedSize${slot}`] ?? 0))

/** Of several units one may be refused as a whole. */
export function isPartiallyDelivered(item: Sizes): boolean {
  const sizes = getEntitySizes(item)
  return (
    SLOTS.some(slot => sizes[`actualSize${slot}`] > 0) &&
    SLOTS.some(slot => sizes[`plannedSize${slot}`] > sizes[`actualSize${slot}`])
  )
}

export function isFullyDelivered(item: Sizes): boolean {
  const sizes = getEntitySizes(item)
  return SLOTS.every(slot => sizes[`plannedSize${slot}`] === sizes[`actualSize${slot}`])
}

/** Somebody has said that it was more or less than is planned, or the plan has changed since. */
export const isCountedOtherwise = (item: CountedRecord): boolean => isCounted(item) && !isFullyDelivered(item)

/** An item whose quantities were never recorded may still be delivered. */
export function isNotDelivered(item: Sizes): boolean {
  const { planned, actual } = getCountedKinds(item)
  return (
    SLOTS.every(slot => item[`${actual}${slot}`] === 0) &&
    SLOTS.some(slot => (item[`${planned}${slot}`] ?? 0) > 0)
  )
}

export function getDeliveryStatusLabel(item: Sizes): 'EDITED' | 'OK' | '' {
  if (!SLOTS.some(slot => item[`actualSize${slot}`])) return ''
  return isShortDelivered(item) ? 'EDITED' : 'OK'
}
