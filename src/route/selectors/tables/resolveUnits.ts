import { createSelector } from 'reselect'
import { getGlobalConfigSizeAliases } from '../../../configuration/selectors'
import type { SizeAlias, SizeSlot } from '../../records'
import { getSlotUnit, SLOTS, type SlotUnits } from '../../rules/sizes'
import { resolveEntitySizeAliases } from '../../rules/units'
import { getAllSizeAliases } from './tables'

type Units<Suffix extends string> = {
  readonly [Field in `size${SizeSlot}Alias${Suffix}`]: SizeAlias | undefined
}

/**
 * Gives a function that finds the units of a record. When units change it's another function, so that selectors that
 * use it compute anew. Ten thousand line items have only a few combinations of units: each is resolved once.
 */
export const getResolveUnits = createSelector(
  [getAllSizeAliases, getGlobalConfigSizeAliases],
  (sizeAliases, configuredAliases) => {
    const globalAliases = Object.fromEntries(
      Object.entries(configuredAliases).filter(([, alias]) => alias.key),
    ) as { readonly [Slot in SizeSlot]?: SizeAlias }
    const resolved = new Map<string, object>()
    return <Suffix extends 'Config' | '' = ''>(record: SlotUnits<number>, suffix?: Suffix): Units<Suffix> => {
      const key = `${SLOTS.map(slot => getSlotUnit(record, slot))}${suffix}`
      const units = resolved.get(key) ?? resolveEntitySizeAliases(record, sizeAliases, globalAliases, suffix)
      resolved.set(key, units)
      return units as Units<Suffix>
    }
  },
)

export type ResolveUnits = ReturnType<typeof getResolveUnits>
