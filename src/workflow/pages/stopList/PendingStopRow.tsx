import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconCircle from '@tabler/icons-react/icons/IconCircle'
import IconMapPinCheck from '@tabler/icons-react/icons/IconMapPinCheck'
import IconNavigation from '@tabler/icons-react/icons/IconNavigation'
import { useIntl } from 'react-intl'
import type { ActionItem } from '../../../kit/ActionItem'
import { selectBulkStop, selectStop } from '../../../route/actions'
import { getFirstActualSize } from '../../../route/rules/sizes'
import { isStopInProgress } from '../../../route/rules/stopStatus'
import {
  type GroupedStop,
  getArriveAllDate,
  getSpecialStopType,
  hasBulkStopSelection,
  isOnBulkArrivalMode,
  makeIsStopSelectedForBulkSelector,
  shouldEnableArriveStopButton,
} from '../../../route/selectors'
import type { StopRecord } from '../../../server/records'
import { findMissingInGroup } from '../../../stopService/beforeLeaving/bulkDeparture'
import { getStopMark } from '../../../stopService/pages/stopMarks'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { pushNavigation } from '../../../ui/actions'
import { arriveAtStop, openStop } from './arriveAtStop'
import { PendingStopCard } from './PendingStopCard'

interface PendingStopRowProps {
  /** Before the route is loaded it can only be looked at. */
  readonly stop: GroupedStop | StopRecord
  readonly index: number
}

/** At a stop whose group has arrived. */
const findMissing = (state: RootState, { stop }: PendingStopRowProps) =>
  isOnBulkArrivalMode(state) && getArriveAllDate(state) !== undefined && 'stopKeys' in stop
    ? findMissingInGroup(state, stop)
    : undefined

/** Of a group the driver opens only the stops of which there's something to say. */
const goesAsPlanned = (state: RootState, { stop }: PendingStopRowProps) =>
  getArriveAllDate(state) !== undefined &&
  getFirstActualSize(stop) === 0 &&
  !state.route.stop.deliveredItemsByStopId[stop.id]

export const PendingStopRow = bind(
  {
    canArrive: shouldEnableArriveStopButton,
    /** Of the page with the stops that are served together. */
    isInGroup: isOnBulkArrivalMode,
    hasGroupArrived: (state: RootState) => getArriveAllDate(state) !== undefined,
    isChoosing: hasBulkStopSelection,
    goesAsPlanned,
    isSelected: makeIsStopSelectedForBulkSelector(),
    missing: findMissing,
  },
  {
    select: selectBulkStop,
    open: openStop,
    showWay: (stop: GroupedStop) => [pushNavigation('StopDirectionsPage'), selectStop(stop)],
    arrive: arriveAtStop,
  },
)<PendingStopRowProps>(props => {
  const { stop, index, canArrive, isInGroup, isSelected, missing } = props
  const { select, open, showWay, arrive } = props
  const intl = useIntl()
  const row = 'stopKeys' in stop ? stop : undefined
  const isInProgress = isStopInProgress(stop) || (isInGroup && props.hasGroupArrived)
  const isChoosing = props.isChoosing && !isInGroup
  const selectable = row && !isInGroup && !isInProgress && !getSpecialStopType(row) ? row : undefined
  const actions: ActionItem[] = []
  if (row?.location && !isInGroup) {
    actions.push({
      key: 'directions',
      icon: <IconNavigation />,
      label: intl.formatMessage({ id: 'stopList.tabs.directions' }),
      onTap: () => showWay(row),
    })
  }
  if (row && canArrive && !isInProgress) {
    actions.push({
      key: 'arrival',
      icon: <IconMapPinCheck />,
      label: intl.formatMessage({ id: 'route.inlinemenu.arrival' }),
      // Where several are served together, that comes next.
      isNext: index === 0 && !isInGroup && !props.isChoosing,
      onTap: () => arrive(row),
    })
  }
  return (
    <PendingStopCard
      stop={stop}
      isPlan={!isInProgress || props.goesAsPlanned}
      number={isChoosing && selectable ? undefined : index + 1}
      mark={isChoosing && selectable ? isSelected ? <IconCheck /> : <IconCircle /> : getStopMark(stop)}
      isSelected={isChoosing && isSelected}
      select={
        selectable && {
          label: `${intl.formatMessage({ id: 'stop.bulkArrive' })} ${index + 1}`,
          onTap: () => select(selectable),
        }
      }
      status={
        isInProgress
          ? {
              tone: missing ? 'warning' : 'active',
              text: intl.formatMessage({ id: missing ?? 'status.arrived' }),
            }
          : undefined
      }
      onTap={row && (() => open(row))}
      actions={actions}
    />
  )
})
