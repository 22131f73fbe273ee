import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import { requestApiCall } from '../../calls/connectivity/actions'
import { FETCH_HOS_SUMMARY, selectHosSummaryOption, selectHosSummaryRange } from '../../driver/actions'
import type { HosSummaryDay } from '../../driver/hosSummary'
import { toDay, toPeriod } from '../../driver/reportDays'
import {
  getHosSumary,
  getHosSummaryResourcesByEventType,
  getId,
  getSelectedHosSummaryOption,
  getSelectedHosSummaryRange,
} from '../../driver/selectors'
import { DATE_WEEKDAY_AND_SHORT_MONTH_CONFIG_UTC, TIME_HOUR_AN_MINUTE_CONFIG } from '../../i18n/formats'
import { DataRow } from '../../kit/DataRow'
import { ListRow } from '../../kit/ListRow'
import { RowFields } from '../../kit/RowFields'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import {
  changeHosSummarySelection,
  cleanHosSummarySelection,
  hideHosSummaryPopover,
  showHosSummaryPopover,
} from '../../ui/actions'
import { isHosSummaryPopoverOpen, isHosSummarySelected } from '../../ui/selectors'
import { createReportPage } from './createReportPage'

const DayRow = bind(
  { isOpen: isHosSummarySelected },
  { toggle: changeHosSummarySelection },
)<{ day: HosSummaryDay; index: number }>(({ day, index, isOpen, toggle }) => {
  const { formatMessage, formatDate, formatTime } = useIntl()
  return (
    <ListRow
      title={formatDate(toDay(day.date), DATE_WEEKDAY_AND_SHORT_MONTH_CONFIG_UTC)}
      subtitle={`${day.events.length} ${formatMessage({ id: 'hos.notation' })}`}
      isExpanded={isOpen}
      onTap={() => toggle(index, !isOpen)}
    >
      <RowFields>
        <div>
          {day.events.map(({ eventType, eventTime }) => (
            <DataRow
              key={`${eventType} ${eventTime}`}
              label={formatMessage({ id: getHosSummaryResourcesByEventType(eventType) })}
              value={formatTime(eventTime, TIME_HOUR_AN_MINUTE_CONFIG)}
            />
          ))}
        </div>
      </RowFields>
    </ListRow>
  )
})

const fetchSummary: Sendable = ({ state }) => {
  const driverId = getId(state)
  if (driverId === undefined) return []
  const period = toPeriod(getSelectedHosSummaryRange(state))
  return requestApiCall('fetchHosSummary', { driverId, ...period }, FETCH_HOS_SUMMARY)
}

/** The driver's working hours, day by day. */
export const HosSummaryPage = createReportPage<HosSummaryDay>({
  title: 'hosSummary',
  getRows: createSelector([getHosSumary], days => Object.values(days)),
  getKey: ({ date }) => date,
  renderRow: (day, index) => <DayRow day={day} index={index} />,
  getRange: getSelectedHosSummaryRange,
  getOption: getSelectedHosSummaryOption,
  isFilterOpen: isHosSummaryPopoverOpen,
  fetch: fetchSummary,
  selectOption: (index, label) => [cleanHosSummarySelection(), selectHosSummaryOption(index, label)],
  selectRange: range => [selectHosSummaryRange(range), fetchSummary],
  openFilter: showHosSummaryPopover(),
  closeFilter: hideHosSummaryPopover(),
})
