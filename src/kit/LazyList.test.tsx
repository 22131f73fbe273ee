import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { LazyList } from './LazyList'

test('of a long list only what fits on a screen is drawn, and the rest keeps its place', () => {
  const html = renderToStaticMarkup(
    <LazyList
      rows={Array.from({ length: 10_000 }, (_, row) => row)}
      getKey={row => row}
      renderRow={row => `row ${row}`}
      rowHeight={64}
    />,
  )
  const drawn = html.match(/row \d+/g) ?? []
  expect(drawn.slice(0, 2)).toEqual(['row 0', 'row 1'])
  expect(drawn.length).toBeGreaterThanOrEqual(640 / 64)
  expect(drawn.length).toBeLessThan(30)
  expect(html).toContain(`padding-bottom:${(10_000 - drawn.length) * 64}px`)
})
