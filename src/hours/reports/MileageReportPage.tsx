import { useIntl } from 'react-intl'
import { requestApiCall } from '../../calls/connectivity/actions'
import {
  FETCH_MILEAGE_REPORT,
  selectMileageReportOption,
  selectMileageReportRange,
} from '../../driver/actions'
import type { MileageReport, MileageReportDay } from '../../driver/mileageReport'
import { countDays, toPeriod } from '../../driver/reportDays'
import {
  getMileageReport,
  getSelectedMileageReportOption,
  getSelectedMileageReportRange,
} from '../../driver/selectors'
import { DATE_WEEKDAY_AND_SHORT_MONTH_CONFIG_UTC, DISTANCE_CONFIG } from '../../i18n/formats'
import { getBigDistanceUnit } from '../../i18n/selectors'
import { DataRow } from '../../kit/DataRow'
import { ListRow } from '../../kit/ListRow'
import { RowFields } from '../../kit/RowFields'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import {
  changeMileageReportSelection,
  hideMileageReportPopover,
  showMileageReportPopover,
} from '../../ui/actions'
import { hint } from '../../ui/notification/actions'
import { isMileageReportPopoverOpen, isMileageReportSelected } from '../../ui/selectors'
import { divide } from '../../util/decimal'
import { createReportPage } from './createReportPage'

const METRES = { mi: 1609.344, km: 1000 }

const Distance = bind({ unit: getBigDistanceUnit })<{ metres: number }>(({ metres, unit }) => {
  const { formatNumber } = useIntl()
  return `${formatNumber(divide(metres, METRES[unit]), DISTANCE_CONFIG)}${unit}`
})

function TotalRow({ metres }: { readonly metres: number }) {
  const { formatMessage } = useIntl()
  const distance = <Distance metres={metres} />
  return (
    <ListRow
      title={formatMessage({ id: 'mileageReport.totals' })}
      subtitle={
        <>
          {distance} {formatMessage({ id: 'mileageReport.driven' })}
        </>
      }
      right={distance}
    />
  )
}

/** Where the driver began, or went. */
function StopRow({ stop }: { readonly stop: MileageReportDay['stops'][number] }) {
  const { formatMessage } = useIntl()
  const metres = Number(stop.distance)
  return (
    <DataRow
      label={[
        stop.arrivalLocationDescription ||
          formatMessage({ id: 'mileageReport.stopWithoutLocationDescription' }),
        ...(stop.arrivalLocationKey ? [stop.arrivalLocationKey] : []),
      ].join(' · ')}
      value={
        stop.distance === 'Start'
          ? formatMessage({ id: 'mileageReport.start' })
          : Number.isFinite(metres) && <Distance metres={metres} />
      }
    />
  )
}

const DayRow = bind(
  { isOpen: isMileageReportSelected },
  { toggle: changeMileageReportSelection },
)<{ day: MileageReportDay; index: number }>(({ day, index, isOpen, toggle }) => {
  const { formatMessage, formatDate } = useIntl()
  const count = day.stops.length - 1
  return (
    <ListRow
      title={formatDate(day.date, DATE_WEEKDAY_AND_SHORT_MONTH_CONFIG_UTC)}
      subtitle={`${count} ${formatMessage({ id: count === 1 ? 'mileageReport.stop' : 'mileageReport.stops' })}`}
      right={<Distance metres={day.total} />}
      isExpanded={isOpen}
      onTap={() => toggle(index, !isOpen)}
    >
      <RowFields>
        <div>
          {day.stops.map((stop, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the way of a day is as it was
            <StopRow key={place} stop={stop} />
          ))}
        </div>
      </RowFields>
    </ListRow>
  )
})

const fetchReport: Sendable = ({ state }) =>
  requestApiCall('fetchMileageReport', toPeriod(getSelectedMileageReportRange(state)), FETCH_MILEAGE_REPORT)

const LONGEST_RANGE_DAYS = 31

/** How far the driver went on which day. */
export const MileageReportPage = createReportPage<MileageReport[number]>({
  title: 'mileageReport',
  getRows: getMileageReport,
  getKey: row => (typeof row === 'number' ? 'total' : row.date),
  renderRow: (row, index) =>
    typeof row === 'number' ? <TotalRow metres={row} /> : <DayRow day={row} index={index} />,
  getRange: getSelectedMileageReportRange,
  getOption: getSelectedMileageReportOption,
  isFilterOpen: isMileageReportPopoverOpen,
  fetch: fetchReport,
  selectOption: (index, label) => [changeMileageReportSelection(), selectMileageReportOption(index, label)],
  selectRange: range =>
    countDays(range) > LONGEST_RANGE_DAYS
      ? hint('mileageReport.rangeTooBig')
      : [selectMileageReportRange(range), fetchReport],
  openFilter: showMileageReportPopover(),
  closeFilter: hideMileageReportPopover(),
})
