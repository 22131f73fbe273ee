import type { ReactNode } from 'react'
import { LazyList, type LazyListProps } from './LazyList'
import { Placeholder } from './Placeholder'
import { SearchField, type SearchFieldProps } from './SearchField'
import styles from './SearchList.module.css'

interface SearchListProps<Row> extends LazyListProps<Row> {
  readonly search?: SearchFieldProps
  /** Icon buttons beside the search field. */
  readonly tools?: ReactNode
  /** Above the rows, such as a `ListHeader`. */
  readonly header?: ReactNode
  /** While the rows are on their way. */
  readonly loadingText?: string
  readonly emptyText?: string
  /** What may help when there's nothing. */
  readonly emptyAction?: ReactNode
}

export const SearchList = <Row,>({
  search,
  tools,
  header,
  loadingText,
  emptyText = '',
  emptyAction,
  ...list
}: SearchListProps<Row>) => (
  <div className={styles.list}>
    {(search || tools) && (
      <div className={styles.search}>
        {search && <SearchField {...search} />}
        {tools}
      </div>
    )}
    {header}
    {loadingText !== undefined ? (
      <Placeholder isLoading text={loadingText} />
    ) : list.rows.length === 0 ? (
      <Placeholder text={emptyText} action={emptyAction} />
    ) : (
      <LazyList {...list} />
    )}
  </div>
)
