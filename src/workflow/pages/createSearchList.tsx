import type { ComponentProps } from 'react'
import { useIntl } from 'react-intl'
import { SearchList } from '../../kit/SearchList'
import type { pendingStopsTabActions } from '../../route/actions'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'

type ListProps<Row> = Omit<ComponentProps<typeof SearchList<Row>>, 'search' | 'rows' | 'emptyText'>

interface SearchListConfig<Row> extends ListProps<Row> {
  readonly selectors: {
    readonly getFilter: (state: RootState) => string
    readonly getFilteredItems: (state: RootState) => readonly Row[]
  }
  readonly actions: Pick<typeof pendingStopsTabActions, 'filter'>
}

/** Makes a list with a search of its own, which the store keeps. */
export const createSearchList = <Row,>({ selectors, actions, ...list }: SearchListConfig<Row>) =>
  bind(
    { filter: selectors.getFilter, rows: selectors.getFilteredItems },
    { search: actions.filter },
  )(({ filter, rows, search }) => {
    const { formatMessage } = useIntl()
    return (
      <SearchList
        {...list}
        search={{
          value: filter,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: search,
        }}
        rows={rows}
        emptyText={formatMessage({ id: filter ? 'list.noResults' : 'loader.nothing.found' })}
      />
    )
  })
