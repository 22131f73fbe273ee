import { DragDropProvider, DragOverlay } from '@dnd-kit/react'
import { isSortable, useSortable } from '@dnd-kit/react/sortable'
import IconArrowBarToDown from '@tabler/icons-react/icons/IconArrowBarToDown'
import IconArrowBarToUp from '@tabler/icons-react/icons/IconArrowBarToUp'
import IconGripVertical from '@tabler/icons-react/icons/IconGripVertical'
import { useIntl } from 'react-intl'
import { IconButton } from '../../../kit/IconButton'
import { LazyList } from '../../../kit/LazyList'
import type { GroupedStop } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { PendingStopCard } from './PendingStopCard'
import styles from './ReorderList.module.css'
import { getReorderedStops, moveStop } from './stopOrder'

interface SortableStopProps {
  readonly stop: GroupedStop
  readonly index: number
}

const SortableStop = bind(
  { lastIndex: (state: RootState) => getReorderedStops(state).length - 1 },
  { moveStop },
)<SortableStopProps>(({ stop, index, lastIndex, moveStop }) => {
  const { formatMessage } = useIntl()
  const { ref, handleRef, isDragging } = useSortable({ id: stop.id, index })
  return (
    <div ref={ref}>
      <PendingStopCard
        stop={stop}
        number={index + 1}
        mark={<IconGripVertical />}
        handleRef={handleRef}
        isDimmed={isDragging}
        control={
          <div className={styles.moves}>
            <IconButton
              icon={<IconArrowBarToUp />}
              label={formatMessage({ id: 'driver.reoderStops.moveToFirst' })}
              isDisabled={index === 0}
              onTap={() => moveStop(index, 0)}
            />
            <IconButton
              icon={<IconArrowBarToDown />}
              label={formatMessage({ id: 'driver.reoderStops.moveToLast' })}
              isDisabled={index === lastIndex}
              onTap={() => moveStop(index, lastIndex)}
            />
          </div>
        }
      />
    </div>
  )
})
const renderStop = (stop: GroupedStop, index: number) => <SortableStop stop={stop} index={index} />

/** The pending stops, to be dragged by their numbers. */
export const ReorderList = bind(
  { stops: getReorderedStops },
  { moveStop },
)(({ stops, moveStop }) => (
  <DragDropProvider
    onDragOver={event => {
      const { source, target } = event.operation
      // The list itself moves the rows. So the one under the finger is always among those that are drawn.
      event.preventDefault()
      if (isSortable(source) && isSortable(target)) moveStop(source.index, target.index)
    }}
  >
    <LazyList rows={stops} getKey={({ id }) => id} renderRow={renderStop} rowHeight={126} gap={8} />
    <DragOverlay className={styles.dragged}>
      {({ id }) => {
        const stop = stops.find(one => one.id === id)
        return stop && <PendingStopCard stop={stop} mark={<IconGripVertical />} />
      }}
    </DragOverlay>
  </DragDropProvider>
))
