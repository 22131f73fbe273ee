import IconChevronLeft from '@tabler/icons-react/icons/IconChevronLeft'
import IconChevronRight from '@tabler/icons-react/icons/IconChevronRight'
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import styles from './Carousel.module.css'
import { IconButton } from './IconButton'
import { snappedIndex } from './snappedIndex'

interface CarouselProps {
  readonly count: number
  readonly renderSlide: (index: number) => ReactNode
  readonly index: number
  /** For swipes and for taps on the marks below. */
  readonly onSwiped: (index: number) => void
}

/** More than these are told by numbers. */
const MAX_MARKS = 7
/** How many slides on each side are there for the next swipe. */
const NEIGHBOURS = 3
/** Scrolling has come to rest after this long, in ms. */
const REST = 100

export function Carousel({ count, renderSlide, index, onSwiped }: CarouselProps) {
  const track = useRef<HTMLDivElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isPlaced = useRef(false)

  useLayoutEffect(() => {
    const element = track.current
    if (!element) return
    const width = element.getBoundingClientRect().width
    element.scrollTo({ left: index * width, behavior: isPlaced.current ? 'smooth' : 'instant' })
    isPlaced.current = true
  }, [index])

  const reportAtRest = () => {
    const element = track.current
    if (!element) return
    const swipedTo = snappedIndex(element.scrollLeft, element.getBoundingClientRect().width)
    if (swipedTo !== undefined && swipedTo !== index) onSwiped(swipedTo)
  }

  return (
    <div className={styles.carousel}>
      <div
        ref={track}
        className={styles.track}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be in reach of the keyboard
        tabIndex={0}
        onScroll={() => {
          clearTimeout(timer.current)
          timer.current = setTimeout(reportAtRest, REST)
        }}
      >
        {Array.from({ length: count }, (_, slide) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a slide is its place
          <div key={slide} className={styles.slide} inert={slide !== index}>
            {Math.abs(slide - index) <= NEIGHBOURS && renderSlide(slide)}
          </div>
        ))}
      </div>
      {count > 1 && <Marks count={count} index={index} onTap={onSwiped} />}
    </div>
  )
}

interface MarksProps {
  readonly count: number
  readonly index: number
  readonly onTap: (index: number) => void
}

function Marks({ count, index, onTap }: MarksProps) {
  const nameOf = (slide: number) => `${slide + 1} / ${count}`
  if (count <= MAX_MARKS)
    return (
      <div className={styles.marks}>
        {Array.from({ length: count }, (_, slide) => (
          <button
            // biome-ignore lint/suspicious/noArrayIndexKey: a mark is its place
            key={slide}
            type="button"
            className={styles.mark}
            aria-label={nameOf(slide)}
            aria-current={slide === index}
            onClick={() => onTap(slide)}
          />
        ))}
      </div>
    )
  return (
    <div className={styles.marks}>
      <IconButton
        icon={<IconChevronLeft />}
        label={nameOf(index - 1)}
        isDisabled={index <= 0}
        onTap={() => onTap(index - 1)}
      />
      <span className={styles.position}>{nameOf(index)}</span>
      <IconButton
        icon={<IconChevronRight />}
        label={nameOf(index + 1)}
        isDisabled={index >= count - 1}
        onTap={() => onTap(index + 1)}
      />
    </div>
  )
}
