import { type ReactNode, useEffect } from 'react'
import { useIntl } from 'react-intl'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import type { TextKey } from '../../i18n/messages'
import { DateRangeFilter } from '../../kit/DateRangeFilter'
import type { DateRange } from '../../kit/dateRanges'
import { SearchList } from '../../kit/SearchList'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { getToday } from '../../ui/today'

const OPTIONS = [
  'filterDate.yesterday',
  'filterDate.thisWeek',
  'filterDate.thisMonth',
  'filterDate.lastWeek',
  'filterDate.lastMonth',
  'filterDate.range',
] as const

interface Report<Row> {
  readonly title: TextKey
  readonly getRows: (state: RootState) => readonly Row[]
  readonly getKey: (row: Row) => string | number
  readonly renderRow: (row: Row, index: number) => ReactNode
  readonly getRange: (state: RootState) => DateRange
  readonly getOption: (state: RootState) => { readonly index: number } | undefined
  readonly isFilterOpen: (state: RootState) => boolean
  /** Asks for the days that are chosen. */
  readonly fetch: Sendable
  readonly selectOption: (index: number, label: string) => Sendable
  readonly selectRange: (range: DateRange) => Sendable
  readonly openFilter: Sendable
  readonly closeFilter: Sendable
}

/** Makes a page on which the driver looks back over some days. */
export const createReportPage = <Row,>({ title, getKey, renderRow, ...report }: Report<Row>) =>
  bind(
    {
      rows: report.getRows,
      range: report.getRange,
      option: report.getOption,
      isFilterOpen: report.isFilterOpen,
      today: getToday,
    },
    {
      fetch: () => report.fetch,
      selectOption: report.selectOption,
      selectRange: report.selectRange,
      toggleFilter: (isOpen: boolean) => (isOpen ? report.closeFilter : report.openFilter),
    },
  )(({ rows, range, option, isFilterOpen, today, fetch, selectOption, selectRange, toggleFilter }) => {
    const { formatMessage, locale } = useIntl()
    useEffect(fetch, [fetch])
    return (
      <PageWithToolbars title={formatMessage({ id: title })}>
        <SearchList
          header={
            <DateRangeFilter
              labels={OPTIONS.map(id => formatMessage({ id }))}
              option={option?.index}
              range={range}
              onOption={selectOption}
              onRange={selectRange}
              isOpen={isFilterOpen}
              onToggle={() => toggleFilter(isFilterOpen)}
              locale={locale}
              today={today}
            />
          }
          rows={rows}
          getKey={getKey}
          renderRow={renderRow}
          rowHeight={68}
          emptyText={formatMessage({ id: 'list.noResults' })}
        />
      </PageWithToolbars>
    )
  })
