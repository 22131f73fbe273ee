/*
 * Connects the kit's `SearchList` to a filter in the store. Typing sends `filter`, the reducer
 * keeps it, and the selectors bring back the new filter and the rows that match. Call it once,
 * outside of rendering: each call makes a new component, which React would mount afresh.
 */
import type { ComponentProps } from 'react'
import { useIntl } from 'react-intl'
import type { createItemsFilterActions } from '../fragments/itemsFilter'
import type { TextKey } from '../i18n/messages'
import { SearchList } from '../kit/SearchList'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'

/**
 * The three left out are filled in below, from the store and the messages.
 */
type ListProps<Row> = Omit<ComponentProps<typeof SearchList<Row>>, 'search' | 'rows' | 'emptyText'>

interface SearchListConfig<Row> extends ListProps<Row> {
  readonly selectors: {
    readonly getFilter: (state: RootState) => string
    /**
     * Must come filtered already: the rows are shown as they are.
     */
    readonly getFilteredItems: (state: RootState) => readonly Row[]
  }
  readonly actions: Pick<ReturnType<typeof createItemsFilterActions>, 'filter'>
  /** Where the list has its own words for that there is nothing. */
  readonly emptyText?: TextKey
}

/** Makes a list with a search of its own, which the store keeps. */
export const createSearchList = <Row,>({ selectors, actions, emptyText, ...list }: SearchListConfig<Row>) =>
  bind(
    { filter: selectors.getFilter, rows: selectors.getFilteredItems },
    { search: actions.filter },
  )(({ filter, rows, search }) => {
    // For an empty list the list's own words win, even while a search is on. Otherwise a filter
    // gives "no results", and no filter "nothing found".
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
        emptyText={formatMessage({ id: emptyText ?? (filter ? 'list.noResults' : 'loader.nothing.found') })}
      />
    )
  })
