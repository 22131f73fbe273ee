import { createSearchList } from '../../../frame/createSearchList'
import { doneStopsTabActions, pendingStopsTabActions } from '../../../route/actions'
import { doneStopsTabSelectors, type GroupedStop, pendingStopsTabSelectors } from '../../../route/selectors'
import type { StopRecord } from '../../../server/records'
import { DoneStopRow } from './DoneStopRow'
import { PendingStopRow } from './PendingStopRow'

export const PendingStopsList = createSearchList<GroupedStop | StopRecord>({
  selectors: pendingStopsTabSelectors,
  actions: pendingStopsTabActions,
  getKey: ({ id }) => id,
  renderRow: (stop, index) => <PendingStopRow stop={stop} index={index} />,
  rowHeight: 176,
  gap: 8,
})

export const DoneStopsList = createSearchList<GroupedStop>({
  selectors: doneStopsTabSelectors,
  actions: doneStopsTabActions,
  getKey: ({ id }) => id,
  renderRow: stop => <DoneStopRow stop={stop} />,
  rowHeight: 110,
  gap: 8,
})
