import type { IntlShape } from 'react-intl'
import { NUMBER_CONFIG } from '../../../i18n/formats'
import type { Size } from '../../../kit/SizeView'
import type { SizeAlias, SizeSlot, Sizes } from '../../../route/records'
import {
  getEntitySizes,
  getSlotUnit,
  mapSizes,
  SIZE_KEY_PREFIXES,
  SLOTS,
  type SlotUnits,
} from '../../../route/rules/sizes'
import { getUnitSlot } from '../../../route/rules/units'
import { sortByKey } from '../../../util/collections'

/** Title of a quantity whose unit has no name. */
export const SIZE_ALIAS_FALLBACK = '(?)'

/**
 * The slots in use, as they're written: what's planned, and what was done of it. Units stand in one order, also where
 * sums have them in different slots.
 */
export function getShownSizes(
  { formatNumber }: IntlShape,
  entity: Sizes & SlotUnits<Partial<SizeAlias>>,
  /** Only the plan: nothing can have been done yet. */
  isPlan = false,
): readonly Size[] {
  const sizes = getEntitySizes(entity)
  const placeOf = (slot: SizeSlot) => {
    const unit = getSlotUnit(entity, slot)
    return `${getUnitSlot(unit) ?? slot}${unit?.key}`
  }
  return sortByKey(SLOTS, placeOf).flatMap(slot => {
    const planned = sizes[`plannedSize${slot}`]
    const actual = isPlan ? planned : sizes[`actualSize${slot}`]
    if (!planned && !actual) return []
    return {
      unit: getSlotUnit(entity, slot)?.key ?? SIZE_ALIAS_FALLBACK,
      planned: formatNumber(planned, NUMBER_CONFIG),
      actual: formatNumber(actual, NUMBER_CONFIG),
    }
  })
}

export const getDamagedSizes = (
  intl: IntlShape,
  entity: Sizes & SlotUnits<Partial<SizeAlias>>,
): readonly Size[] => {
  const damaged = mapSizes(SIZE_KEY_PREFIXES, (kind, slot) =>
    kind === 'plannedSize' ? entity[`damagedSize${slot}`] : 0,
  )
  return getShownSizes(intl, { ...entity, ...damaged }, true)
}
