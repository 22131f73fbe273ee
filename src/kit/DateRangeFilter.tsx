import IconCalendar from '@tabler/icons-react/icons/IconCalendar'
import { useState } from 'react'
import styles from './DateRangeFilter.module.css'
import { DATE_RANGE_OPTIONS, type DateRange, getDateRange, isCompleteRange } from './dateRanges'
import { ListRow } from './ListRow'
import { RowFields } from './RowFields'
import { SelectField } from './SelectField'
import { TextField } from './TextField'

interface DateRangeFilterProps {
  /** A text for each of `DATE_RANGE_OPTIONS`. */
  readonly labels: readonly string[]
  /** Place of the chosen one. */
  readonly option?: number
  readonly range: DateRange
  readonly onOption: (option: number, label: string) => void
  /** Only with two dates in their order. */
  readonly onRange: (range: DateRange) => void
  readonly isOpen: boolean
  readonly onToggle: () => void
  readonly locale: string
  /** Any time of today, in ms. */
  readonly today: number
}

const OWN_RANGE = DATE_RANGE_OPTIONS.indexOf('range')

/** The days that a report covers: last week and the like, or any two dates. */
export function DateRangeFilter({
  labels,
  option = OWN_RANGE,
  range,
  onOption,
  onRange,
  isOpen,
  onToggle,
  locale,
  today,
}: DateRangeFilterProps) {
  // What was typed stands until another option is chosen, also while it's no range yet or one that's refused.
  const [typed, setTyped] = useState<DateRange>()
  const [from, to] = typed ?? range
  const label = labels[option] ?? ''

  const choose = (index: number) => {
    setTyped(undefined)
    onOption(index, labels[index] ?? '')
    const chosen = getDateRange(DATE_RANGE_OPTIONS[index] ?? 'range', new Date(today))
    if (chosen) onRange(chosen)
  }
  const type = (next: DateRange) => {
    setTyped(next)
    if (option !== OWN_RANGE) onOption(OWN_RANGE, labels[OWN_RANGE] ?? '')
    if (isCompleteRange(next)) onRange(next)
  }

  const { format } = new Intl.DateTimeFormat(locale, { timeZone: 'UTC' })
  return (
    <ListRow
      icon={<IconCalendar />}
      title={range.map(day => format(new Date(day))).join(' - ')}
      subtitle={label}
      isExpanded={isOpen}
      onTap={onToggle}
    >
      <RowFields>
        <SelectField
          label={labels[OWN_RANGE] ?? ''}
          options={labels.map((text, index) => ({ value: String(index), label: text }))}
          value={String(option)}
          onChange={index => choose(Number(index))}
        />
        <div className={styles.dates}>
          {/* The end is chosen after the beginning: what lies between the new one and the old end isn't meant. */}
          <TextField
            type="date"
            aria-label={`${labels[OWN_RANGE]} 1 / 2`}
            value={from}
            onChange={day => type([day, ''])}
          />
          <TextField
            type="date"
            aria-label={`${labels[OWN_RANGE]} 2 / 2`}
            value={to}
            min={from}
            error={to !== '' && to < from}
            onChange={day => type([from, day])}
          />
        </div>
      </RowFields>
    </ListRow>
  )
}
