import { useVirtualizer } from '@tanstack/react-virtual'
import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import styles from './LazyList.module.css'
import { findScroller } from './Scroller'

export interface LazyListProps<Row> {
  readonly rows: readonly Row[]
  readonly getKey: (row: Row) => string | number
  readonly renderRow: (row: Row, index: number) => ReactNode
  /** About how high a row is in px. What's drawn is measured. */
  readonly rowHeight: number
  /** Between the rows, in px. */
  readonly gap?: number
}

interface DrawnRowProps<Row> extends Pick<LazyListProps<Row>, 'renderRow'> {
  readonly row: Row
  readonly index: number
}

/** Stays as it is while the list scrolls. */
const DrawnRow = memo(<Row,>({ row, index, renderRow }: DrawnRowProps<Row>) => renderRow(row, index)) as <
  Row,
>(
  props: DrawnRowProps<Row>,
) => ReactNode

/** Draws only the rows in view. It scrolls with all that lies in the same `Scroller`. */
export function LazyList<Row>({ rows, getKey, renderRow, rowHeight, gap = 0 }: LazyListProps<Row>) {
  const list = useRef<HTMLUListElement>(null)
  // How much content lies above the list.
  const [top, setTop] = useState(0)
  useLayoutEffect(() => {
    const scroller = findScroller(list.current)
    if (!scroller?.firstElementChild) return
    const measure = () => {
      if (!list.current) return
      const distance = list.current.getBoundingClientRect().top - scroller.getBoundingClientRect().top
      setTop(Math.round(distance + scroller.scrollTop))
    }
    const observer = new ResizeObserver(measure)
    observer.observe(scroller.firstElementChild)
    measure()
    return () => observer.disconnect()
  }, [])

  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => findScroller(list.current),
    estimateSize: () => rowHeight,
    getItemKey: index => {
      const row = rows[index]
      return row === undefined ? index : getKey(row)
    },
    scrollMargin: top,
    gap,
    overscan: 5,
    // A phone's, until the real one is known.
    initialRect: { width: 360, height: 640 },
  })
  const drawn = virtualizer.getVirtualItems()
  const above = (drawn[0]?.start ?? top) - top
  const below = virtualizer.getTotalSize() - ((drawn.at(-1)?.end ?? top) - top)
  return (
    <ul ref={list} className={styles.list} style={{ paddingTop: above, paddingBottom: below, gap }}>
      {drawn.map(({ key, index }) => {
        const row = rows[index]
        return (
          row !== undefined && (
            <li key={String(key)} ref={virtualizer.measureElement} data-index={index}>
              <DrawnRow row={row} index={index} renderRow={renderRow} />
            </li>
          )
        )
      })}
    </ul>
  )
}
