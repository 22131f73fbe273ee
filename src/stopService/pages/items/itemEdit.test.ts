import { describe, expect, it } from 'vitest'
import type { ItemEdit } from '../../../route/itemChecking/rows'
import type { ReasonRecord } from '../../../server/configurationRecords'
import { type EditRules, editSlots, toItemEdit } from './itemEdit'

const OPEN: EditRules = {
  isPickup: false,
  allowShort: true,
  allowOver: true,
  mustExplainShort: false,
  mustExplainOver: false,
  mustExplainDamaged: false,
}
const REASONS = [
  { id: 1, description: 'Ordered too much', shorts: true },
  { id: 2, description: 'Broken', shorts: true, damaged: true },
  { id: 3, description: 'Wants more', over: true },
]
const edit = (
  typed: ItemEdit,
  rules: Partial<EditRules> = {},
  reasons: readonly ReasonRecord[] = REASONS,
) => {
  const [slot] = editSlots({ plannedSize1: 10 }, typed, { ...OPEN, ...rules }, reasons)
  if (!slot) throw new Error('Nothing to edit')
  return slot
}

describe('a quantity', () => {
  it.each<[typed: number, rules: Partial<EditRules>, error: string | undefined]>([
    [8, {}, undefined],
    [12, {}, undefined],
    [8, { allowShort: false }, 'Quantity.Must.Be.Over'],
    [0, { allowShort: false }, 'Quantity.Must.Be.Over'],
    [12, { allowOver: false }, 'Quantity.Must.Be.Shorter'],
    [0, {}, 'order.invalid.quantity'],
    [10, { allowShort: false, allowOver: false }, undefined],
  ])('of %i where 10 are planned, with %o: %s', (quantity1, rules, error) => {
    expect(edit({ quantity1 }, rules).error).toBe(error)
  })
})

it('may be 0 in one unit, but not in all of them', () => {
  const errorsOf = (typed: ItemEdit) =>
    editSlots({ plannedSize1: 4, plannedSize2: 3 }, typed, OPEN, REASONS).map(({ error }) => error)
  expect(errorsOf({ quantity1: 0 })).toEqual([undefined, undefined])
  expect(errorsOf({ quantity1: 0, quantity2: 0 })).toEqual([
    'order.invalid.quantity',
    'order.invalid.quantity',
  ])
})

it.each([
  ['delivered', 'planned, or came', false, [10, 12]],
  ['picked up', 'came', true, [8, 12]],
])('what is %s may be damaged as far as it was %s', (_, __, isPickup, damaged) => {
  expect([8, 12].map(quantity1 => edit({ quantity1, damaged1: 12 }, { isPickup }).damaged)).toEqual(damaged)
})

describe('a reason', () => {
  const getOffered = (typed: ItemEdit) => edit(typed).reasons.map(({ id }) => id)

  it('is offered for what happened, and for damage before all', () => {
    expect(getOffered({})).toEqual([])
    expect(getOffered({ quantity1: 8 })).toEqual([1, 2])
    expect(getOffered({ quantity1: 12 })).toEqual([3])
    expect(getOffered({ quantity1: 12, damaged1: 1 })).toEqual([2])
  })

  it('is wanted only for what the company asks about', () => {
    expect(edit({ quantity1: 8 }, { mustExplainOver: true }).isReasonMissing).toBe(false)
    expect(edit({ quantity1: 8 }, { mustExplainShort: true }).isReasonMissing).toBe(true)
    expect(edit({ quantity1: 8, reason1: 1 }, { mustExplainShort: true }).isReasonMissing).toBe(false)
    expect(edit({ damaged1: 1 }, { mustExplainDamaged: true }).isReasonMissing).toBe(true)
  })

  it('is not wanted where the office offers none', () => {
    expect(edit({ quantity1: 8 }, { mustExplainShort: true }, []).isReasonMissing).toBe(false)
  })

  it('no longer counts when the quantity changes to one that it does not explain', () => {
    const changed = edit({ quantity1: 12, reason1: 1 }, { mustExplainOver: true })
    expect(changed).toMatchObject({ reason: undefined, isReasonMissing: true })
    expect(toItemEdit([changed])).toEqual({ quantity1: 12, quantity2: 0, quantity3: 0 })
  })
})
