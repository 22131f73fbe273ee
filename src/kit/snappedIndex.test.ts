import { expect, test } from 'vitest'
import { snappedIndex } from './snappedIndex'

test.each([
  { at: 'the first slide', scrollLeft: 0, width: 360, index: 0 },
  { at: 'a far slide of a width with a fraction', scrollLeft: 123_018, width: 411.43, index: 299 },
  { at: 'a place between two slides', scrollLeft: 500, width: 360, index: undefined },
  { at: 'nothing, while its page is hidden', scrollLeft: 0, width: 0, index: undefined },
])('a carousel that rests on $at', ({ scrollLeft, width, index }) => {
  expect(snappedIndex(scrollLeft, width)).toBe(index)
})
