import { expect, test } from 'vitest'
import { followSwipe } from './swipeToClose'

const START = { clientX: 200, clientY: 300 }

test.each([
  {
    swipe: 'to the right',
    moves: [
      [15, 2],
      [120, 30],
    ],
    out: 120,
    closes: true,
  },
  {
    swipe: 'to the right and back',
    moves: [
      [120, 0],
      [20, 0],
    ],
    out: 20,
    closes: false,
  },
  {
    swipe: 'to the left',
    moves: [
      [-15, 0],
      [-180, 0],
    ],
    out: 0,
    closes: false,
  },
  {
    swipe: 'down, which scrolls',
    moves: [
      [3, 20],
      [100, 200],
    ],
    out: 0,
    closes: false,
  },
  { swipe: 'of an unsteady tap', moves: [[6, 4]], out: 0, closes: false },
])('a swipe $swipe', ({ moves, out, closes }) => {
  const swipe = followSwipe(START)
  const distances = moves.map(([x = 0, y = 0]) =>
    swipe.move({ clientX: START.clientX + x, clientY: START.clientY + y }),
  )
  expect(distances.at(-1)).toBe(out)
  expect(swipe.closes()).toBe(closes)
})
