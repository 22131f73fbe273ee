import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { SearchList } from '../../../kit/SearchList'
import { doneStopsTabActions, pendingStopsTabActions } from '../../../route/actions'
import { doneStopsTabSelectors, type GroupedStop, pendingStopsTabSelectors } from '../../../route/selectors'
import type { StopRecord } from '../../../server/records'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { DoneStopRow } from './DoneStopRow'
import { PendingStopRow } from './PendingStopRow'

interface StopListConfig<Stop> {
  readonly selectors: {
    readonly getFilter: (state: RootState) => string
    readonly getFilteredItems: (state: RootState) => readonly Stop[]
  }
  readonly actions: Pick<typeof pendingStopsTabActions, 'filter'>
  readonly renderRow: (stop: Stop, index: number) => ReactNode
  readonly rowHeight: number
}

/** A list of stops with its own search. */
const createStopList = <Stop extends { readonly id: number }>(config: StopListConfig<Stop>) =>
  bind(
    { filter: config.selectors.getFilter, stops: config.selectors.getFilteredItems },
    { search: config.actions.filter },
  )(({ filter, stops, search }) => {
    const { formatMessage } = useIntl()
    return (
      <SearchList
        search={{
          value: filter,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: search,
        }}
        rows={stops}
        getKey={({ id }) => id}
        renderRow={config.renderRow}
        rowHeight={config.rowHeight}
        gap={8}
        emptyText={formatMessage({ id: filter ? 'list.noResults' : 'loader.nothing.found' })}
      />
    )
  })

export const PendingStopsList = createStopList<GroupedStop | StopRecord>({
  selectors: pendingStopsTabSelectors,
  actions: pendingStopsTabActions,
  renderRow: (stop, index) => <PendingStopRow stop={stop} index={index} />,
  rowHeight: 176,
})

export const DoneStopsList = createStopList<GroupedStop>({
  selectors: doneStopsTabSelectors,
  actions: doneStopsTabActions,
  renderRow: stop => <DoneStopRow stop={stop} />,
  rowHeight: 110,
})
