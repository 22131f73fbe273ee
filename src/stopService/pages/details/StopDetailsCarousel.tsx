import { type ReactNode, useRef } from 'react'
import { useIntl } from 'react-intl'
import type { TextKey } from '../../../i18n/messages'
import { Cards } from '../../../kit/Card'
import { Tabs } from '../../../kit/Tabs'
import { bind } from '../../../store/bind'
import { getOffered } from '../../../store/offered'
import type { RootState } from '../../../store/state'
import { setStopArrivalDetailsView } from '../../../ui/actions'
import { getStopArrivalDetailsView } from '../../../ui/selectors'
import styles from './StopDetailsCarousel.module.css'
import { getSwipe, type Point } from './swipe'

export interface StopView {
  readonly label: TextKey
  readonly isOffered: (state: RootState) => boolean
  /** From top to bottom. Each knows by itself when it has something to show. */
  readonly cards: ReactNode
}

interface CarouselProps {
  /** Their places are known to others: a view that isn't offered keeps its own. */
  readonly views: readonly StopView[]
}

/** What is known of the stop, side by side: a swipe or a tap on its name leads to the next view. */
export const StopDetailsCarousel = bind(
  {
    offered: (state: RootState, { views }: CarouselProps) => getOffered(views, state),
    place: getStopArrivalDetailsView,
  },
  { show: setStopArrivalDetailsView },
)<CarouselProps>(({ views, offered, place, show }) => {
  const { formatMessage } = useIntl()
  const touch = useRef<Point>(undefined)
  const active = Math.max(
    0,
    offered.findIndex(view => views.indexOf(view) === place),
  )
  const showAt = (index: number) => {
    const view = offered[index]
    if (view && index !== active) show(views.indexOf(view))
  }
  if (offered.length === 1) return <Cards>{offered[0]?.cards}</Cards>
  return (
    <div
      className={styles.views}
      onTouchStart={({ touches }) => {
        touch.current = touches.length === 1 ? touches[0] : undefined
      }}
      onTouchEnd={({ changedTouches }) => {
        showAt(active + getSwipe(touch.current, changedTouches[0]))
      }}
    >
      <Tabs
        tabs={offered.map(({ label, cards }) => ({
          key: label,
          label: formatMessage({ id: label }),
          content: <Cards>{cards}</Cards>,
        }))}
        active={active}
        onChange={showAt}
      />
    </div>
  )
})
