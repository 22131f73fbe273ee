import { expect, test } from 'vitest'
import { getOfferedUnits, getPriceByPackage, getRoom, isTooMuch, type SaleQuantity } from './saleUnits'

const unit = (id: number, preferredSize: 1 | 2 | 3) => ({ id, preferredSize })
/** Cases of six bottles, and pallets of nobody knows how many cases. */
const water = {
  baseUnit: unit(1, 2),
  secondaryUnit: unit(2, 1),
  tertiaryUnit: unit(3, 3),
  secondaryQty: 6,
}
type Typed = Partial<Record<'cases' | 'bottles' | 'pallets', number>>
const type = (product: Parameters<typeof getOfferedUnits>[0], { cases, bottles, pallets }: Typed) =>
  getOfferedUnits(product, true).flatMap((each): SaleQuantity | readonly [] => {
    const quantity = { 1: cases, 2: bottles, 3: pallets }[each.slot]
    return quantity === undefined ? [] : { ...each, quantity }
  })

test.each<[string, object, Typed, rooms: readonly number[]]>([
  ['a case is opened for bottles', { stockSize1: 2, stockSize2: 4 }, {}, [2, 16, 0]],
  ['of 16 bottles 5 are sold: one more case', { stockSize1: 2, stockSize2: 4 }, { bottles: 5 }, [1, 16, 0]],
  ['two cases leave 4 bottles', { stockSize1: 2, stockSize2: 4 }, { cases: 2 }, [2, 4, 0]],
  ['two bottles are no cases', { stockSize2: 2 }, {}, [0, 2, 0]],
  ['too many bottles were sold, of one case', { stockSize1: 3, stockSize2: -7 }, {}, [1, 11, 0]],
  ['pallets are counted apart', { stockSize1: 1, stockSize3: 2 }, { pallets: 1 }, [1, 6, 2]],
  ['nothing is left', { stockSize1: -1 }, {}, [0, 0, 0]],
])('room in the order: %s', (_, stock, typed, rooms) => {
  const product = { ...water, ...stock }
  const quantities = type(product, typed)
  expect(
    getOfferedUnits(product, true).map(each =>
      getRoom(
        product,
        each,
        quantities.filter(({ name }) => name !== each.name),
      ),
    ),
  ).toEqual(rooms)
})

test('what was typed can be too much by the time it is ordered', () => {
  const typed = type(water, { cases: 2, bottles: 4 })
  expect([3, 2, 1].map(stockSize1 => isTooMuch({ ...water, stockSize1 }, typed))).toEqual([false, true, true])
})

test('in one unit a product is sold as it was planned, or as it lies there', () => {
  const slots = [
    { ...water, plannedSize1: 3, stockSize2: 5 },
    { ...water, stockSize2: 5 },
    { plannedSize3: 1, stockSize3: 1 },
    {
      ...water,
      baseUnit: unit(1, 3),
      secondaryUnit: unit(2, 2),
      tertiaryUnit: unit(3, 1),
      plannedSize1: 1,
      plannedSize2: 4,
    },
    // Pallets share the slot of the cases.
    { ...water, tertiaryUnit: unit(3, 1), plannedSize1: 3, plannedSize2: 5 },
  ].map(product => getOfferedUnits(product, false).map(({ slot, pieces }) => [slot, pieces]))
  expect(slots).toEqual([[[1, 6]], [[2, 1]], [[3, 1]], [[2, 6]], [[1, 6]]])
})

test.each<[Typed, number | undefined]>([
  [{ cases: 2 }, 800],
  [{ cases: 2, bottles: 3 }, 1000],
  [{ bottles: 1 }, 66.67],
  [{ pallets: 1 }, undefined],
])('%j at 400 a case costs %s', (typed, price) => {
  expect(getPriceByPackage(water, 400, type(water, typed))).toBe(price)
})
