/*
 * Checks that `deriveEach` makes a result anew only when something it is made of has changed. Each
 * row of the table changes one thing in a common state, a mock counts the makes, and comparison by
 * identity shows which records were kept.
 */
import { expect, it, vi } from 'vitest'
import { deriveEach } from './deriveEach'

interface Stop {
  readonly id: number
  readonly place: string
  readonly guests: readonly string[]
}
interface State {
  readonly stops: readonly Stop[]
  readonly places: Readonly<Record<string, { readonly name: string }>>
  readonly guests: Readonly<Record<string, { readonly name: string }>>
}

const before: State = {
  stops: [
    { id: 1, place: 'a', guests: ['x', 'y'] },
    { id: 2, place: 'b', guests: [] },
    { id: 3, place: 'a', guests: [] },
  ],
  places: { a: { name: 'A' }, b: { name: 'B' }, c: { name: 'C' } },
  guests: { x: { name: 'X' }, y: { name: 'Y' } },
}
const [first, second, third] = before.stops as [Stop, Stop, Stop]

/**
 * Gives a new object on every call, so a result that is identical to an earlier one can't have
 * been made again, even where the texts are equal.
 */
const make = vi.fn(
  ({ stop, place, guests }: { stop: Stop; place?: { name: string }; guests: readonly object[] }) => ({
    text: `${stop.id} ${place?.name} ${guests.length}`,
  }),
)
const createSelector = () =>
  deriveEach({
    items: (state: State) => state.stops,
    inputs: [(state: State) => state.places, (state: State) => state.guests],
    // The guest list is a new array each time, yet counts as the same part while its items are the
    // same records.
    partsOf: (stop, places, guests) => ({
      stop,
      place: places[stop.place],
      guests: stop.guests.map(id => guests[id] ?? {}),
    }),
    make,
  })

const textsOf = (results: readonly { readonly text: string }[]) => results.map(({ text }) => text)

// In the last row stop 2 moves from index 1 to 0, so it is found by its id and kept, while id 4 is
// unknown and is made: 1 in all.
it.each<[string, Partial<State>, made: number, texts: readonly string[]]>([
  ['nothing', {}, 0, ['1 A 2', '2 B 0', '3 A 0']],
  ['one item', { stops: [first, { ...second, place: 'c' }, third] }, 1, ['1 A 2', '2 C 0', '3 A 0']],
  ['a part of two', { places: { ...before.places, a: { name: 'Z' } } }, 2, ['1 Z 2', '2 B 0', '3 Z 0']],
  ['a part of none', { places: { ...before.places, c: { name: 'Z' } } }, 0, ['1 A 2', '2 B 0', '3 A 0']],
  ['a part in a list', { guests: { ...before.guests, y: { name: 'Z' } } }, 1, ['1 A 2', '2 B 0', '3 A 0']],
  ['the order', { stops: [third, first, second] }, 0, ['3 A 0', '1 A 2', '2 B 0']],
  ['the number', { stops: [second, { ...third, id: 4 }] }, 1, ['2 B 0', '4 A 0']],
])('after a change of %s it makes only what is made of it', (_, change, made, texts) => {
  const select = createSelector()
  const earlier = select(before)
  // The first selection has already made three results, which must not count.
  make.mockClear()

  const results = select({ ...before, ...change })

  expect(textsOf(results)).toEqual(texts)
  expect(make).toHaveBeenCalledTimes(made)
  const kept = results.filter(result => earlier.includes(result))
  expect(kept).toHaveLength(results.length - made)
  // The list itself stays only if nothing was made and the order held: a new order makes 0 results
  // but still needs a new list.
  expect(results === earlier).toBe(made === 0 && textsOf(earlier).join() === texts.join())
})
