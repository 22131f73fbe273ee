import type { ItemEdit } from '../../../route/itemChecking/rows'
import type { Id, SizeSlot } from '../../../route/records'
import { SLOTS } from '../../../route/rules/sizes'
import type { ReasonRecord } from '../../../server/configurationRecords'

/** What the company lets the driver record, and of what it wants to know why. */
export interface EditRules {
  /** It comes back: only what came can be broken. */
  readonly isPickup: boolean
  readonly allowShort: boolean
  readonly allowOver: boolean
  readonly mustExplainShort: boolean
  readonly mustExplainOver: boolean
  readonly mustExplainDamaged: boolean
}

/** What is typed for one of the units in which the item is counted. */
export interface EditedSlot {
  readonly slot: SizeSlot
  readonly planned: number
  readonly quantity: number
  readonly damaged: number
  /** More may come back than anybody expected, all of it broken. What is broken of a delivery may stay on the truck. */
  readonly mostDamaged: number
  readonly error?: 'Quantity.Must.Be.Over' | 'Quantity.Must.Be.Shorter' | 'order.invalid.quantity'
  /** Those that fit what is typed. */
  readonly reasons: readonly ReasonRecord[]
  /** The picked one: it counts as long as it fits. */
  readonly reason?: Id
  readonly isReasonMissing: boolean
}

type PlannedSizes = { readonly [Field in `plannedSize${SizeSlot}`]?: number }

/** The units in which an item is planned, as they're typed. */
export function editSlots(
  sizes: PlannedSizes,
  edit: ItemEdit,
  rules: EditRules,
  reasonCodes: readonly ReasonRecord[],
): readonly EditedSlot[] {
  const typed = SLOTS.flatMap(slot => {
    const planned = sizes[`plannedSize${slot}`] ?? 0
    return planned > 0 ? { slot, planned, quantity: edit[`quantity${slot}`] ?? planned } : []
  })
  const isRefused = typed.every(({ quantity }) => quantity === 0)
  return typed.map(each => editSlot(each, isRefused, edit, rules, reasonCodes))
}

function editSlot(
  { slot, planned, quantity }: Pick<EditedSlot, 'slot' | 'planned' | 'quantity'>,
  isRefused: boolean,
  edit: ItemEdit,
  rules: EditRules,
  reasonCodes: readonly ReasonRecord[],
): EditedSlot {
  const mostDamaged = rules.isPickup ? quantity : Math.max(planned, quantity)
  const damaged = Math.min(edit[`damaged${slot}`] ?? 0, mostDamaged)
  const isShort = quantity < planned
  const isOver = quantity > planned

  const getError = () => {
    if (isShort && !rules.allowShort) return 'Quantity.Must.Be.Over'
    if (isOver && !rules.allowOver) return 'Quantity.Must.Be.Shorter'
    // What isn't delivered at all is refused as a whole, in the list.
    return isRefused ? 'order.invalid.quantity' : undefined
  }
  const fits = (code: ReasonRecord) => {
    if (damaged > 0) return code.damaged
    return (isOver && code.over) || (isShort && code.shorts)
  }
  const reasons = reasonCodes.filter(fits)
  const reason = reasons.find(({ id }) => id === edit[`reason${slot}`])?.id
  const mustExplain =
    (isShort && rules.mustExplainShort) ||
    (isOver && rules.mustExplainOver) ||
    (damaged > 0 && rules.mustExplainDamaged)
  return {
    slot,
    planned,
    quantity,
    damaged,
    mostDamaged,
    error: getError(),
    reasons,
    reason,
    isReasonMissing: mustExplain && reasons.length > 0 && reason === undefined,
  }
}

/** All three quantities, and what else was said of them. */
export const toItemEdit = (slots: readonly EditedSlot[]): ItemEdit => ({
  quantity1: 0,
  quantity2: 0,
  quantity3: 0,
  ...Object.fromEntries(
    slots.flatMap(({ slot, quantity, damaged, reason }) => [
      [`quantity${slot}`, quantity],
      ...(damaged ? [[`damaged${slot}`, damaged]] : []),
      ...(reason ? [[`reason${slot}`, reason]] : []),
    ]),
  ),
})
