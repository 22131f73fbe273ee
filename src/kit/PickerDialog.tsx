import { useState } from 'react'
import { Dialog, type DialogProps } from './Dialog'
import { ListRow } from './ListRow'
import styles from './PickerDialog.module.css'
import { SearchList } from './SearchList'
import type { Option } from './SelectField'

export interface PickerDialogProps extends Omit<DialogProps, 'text' | 'children'> {
  readonly options: readonly Option[]
  readonly value?: string
  readonly onPick: (value: string) => void
  /** With it the list can be searched. */
  readonly searchPlaceholder?: string
  readonly emptyText?: string
}

/** A tap on a row answers at once. */
export function PickerDialog({
  options,
  value,
  onPick,
  searchPlaceholder,
  emptyText,
  ...dialog
}: PickerDialogProps) {
  const [filter, setFilter] = useState('')
  const wanted = filter.trim().toLocaleUpperCase()
  return (
    <Dialog {...dialog} isTall={searchPlaceholder !== undefined}>
      <div className={styles.list}>
        <SearchList
          search={
            searchPlaceholder === undefined
              ? undefined
              : { placeholder: searchPlaceholder, value: filter, onChange: setFilter }
          }
          rows={options.filter(({ label }) => label.toLocaleUpperCase().includes(wanted))}
          getKey={option => option.value}
          rowHeight={56}
          emptyText={emptyText}
          renderRow={option => (
            <ListRow
              title={option.label}
              isSelected={option.value === value}
              onTap={() => onPick(option.value)}
            />
          )}
        />
      </div>
    </Dialog>
  )
}
