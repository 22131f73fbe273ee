import { describe, expect, it } from 'vitest'
import { createItemsFilterActions, createItemsFilterReducer, createItemsFilterSelectors } from './itemsFilter'

const search = createItemsFilterActions('route', 'doneStopsTab')
const reduce = createItemsFilterReducer(search)

const stops = [
  { key: 'S1', sequence: 0, location: { description: 'Xabcx Market' } },
  { key: 'S2', sequence: 12, location: {} },
  { key: '', sequence: 0 },
]
const selectors = createItemsFilterSelectors(
  (state: { search: ReturnType<typeof reduce>; stops: typeof stops }) => state.search,
  { getAllItems: state => state.stops, fields: ['key', 'sequence', ['location', 'description']] },
)
const filteredBy = (text: string) =>
  selectors.getFilteredItems({ search: reduce(undefined, search.filter(text)), stops })

describe('getFilteredItems', () => {
  it.each([
    [' abc ', ['S1']],
    ['s', ['S1', 'S2']],
    ['12', ['S2']],
    ['0', []],
    ['   ', ['S1', 'S2']],
  ])('finds "%s" in %j', (text, keys) => {
    expect(filteredBy(text).map(({ key }) => key)).toEqual(keys)
  })

  it('gives the very same list without a filter, and while nothing changes', () => {
    expect(filteredBy('')).toBe(stops)
    expect(filteredBy('s')).toBe(filteredBy('s'))
  })
})
