import { type ComponentType, useRef } from 'react'
import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import type { TextKey } from '../../../i18n/messages'
import { Tabs } from '../../../kit/Tabs'
import { shouldShowStopSummaryCarousel } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { setStopArrivalDetailsView } from '../../../ui/actions'
import { getStopArrivalDetailsView } from '../../../ui/selectors'
import { StopArrivalDetailsMainView } from './StopArrivalDetailsMainView'
import styles from './StopDetailsCarousel.module.css'
import { StopFinancialSummaryView } from './StopFinancialSummaryView'
import { getSwipe, type Point } from './swipe'

interface View {
  readonly label: TextKey
  readonly isOffered: (state: RootState) => boolean
  readonly Content: ComponentType
}

/** Their places are known to others: a view that isn't offered keeps its own. */
const views: readonly View[] = [
  { label: 'loader.stop', isOffered: () => true, Content: StopArrivalDetailsMainView },
  {
    label: 'driver.financial.summary',
    isOffered: shouldShowStopSummaryCarousel,
    Content: StopFinancialSummaryView,
  },
]

const getOfferedViews = createSelector(
  views.map(({ isOffered }) => isOffered),
  (...isOffered) => views.filter((_, place) => isOffered[place]),
)

/** What is known of the stop, side by side: a swipe or a tap on its name leads to the next view. */
export const StopDetailsCarousel = bind(
  { offered: getOfferedViews, place: getStopArrivalDetailsView },
  { show: (view: View) => setStopArrivalDetailsView(views.indexOf(view)) },
)(({ offered, place, show }) => {
  const { formatMessage } = useIntl()
  const touch = useRef<Point>(undefined)
  const active = Math.max(
    0,
    offered.findIndex(view => views.indexOf(view) === place),
  )
  const showAt = (index: number) => {
    const view = offered[index]
    if (view && index !== active) show(view)
  }
  if (offered.length === 1) return <StopArrivalDetailsMainView />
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
        tabs={offered.map(({ label, Content }) => ({
          key: label,
          label: formatMessage({ id: label }),
          content: <Content />,
        }))}
        active={active}
        onChange={showAt}
      />
    </div>
  )
})
