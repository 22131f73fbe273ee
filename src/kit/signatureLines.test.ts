import { produce } from 'immer'
import { expect, test } from 'vitest'
import { getFrame, placeLines, type SignatureLine } from './signatureLines'

const LOOK = {
  penColor: 'black',
  dotSize: 0,
  minWidth: 1,
  maxWidth: 2,
  velocityFilterWeight: 0.7,
  compositeOperation: 'source-over',
} as const

const at = (x: number, y: number) => ({ x, y, pressure: 0.5, time: 1 })

// As the store keeps them: frozen to the last point.
const LINES: readonly SignatureLine[] = produce([] as SignatureLine[], lines => {
  lines.push({ ...LOOK, points: [at(100, 40), at(300, 60)] }, { ...LOOK, points: [at(50, 90)] })
})

test('the pad may write into what it gets of frozen lines', () => {
  const [line] = placeLines(LINES)
  line?.points.push(at(1, 1))
  expect(line?.points).toHaveLength(3)
  expect(LINES[0]?.points).toHaveLength(2)
})

test('lines drawn on a smaller pad come back in the size of the others', () => {
  const smaller = placeLines(LINES, { scale: 0.5 })
  expect(smaller[0]).toMatchObject({ maxWidth: 1, points: [{ x: 50, y: 20 }, { x: 150 }] })
  expect(placeLines(smaller, { scale: 2 })).toEqual(LINES)
})

test('the picture begins where the drawing does, wherever on the pad that was', () => {
  const { left, top, right, bottom } = getFrame(LINES)
  expect({ left, top, right, bottom }).toEqual({ left: 44, top: 34, right: 306, bottom: 96 })
  expect(placeLines(LINES, { left, top })[1]?.points).toMatchObject([{ x: 6, y: 56 }])
})
