import { ListRow, type ListRowProps } from '../../../kit/ListRow'
import styles from './ItemListRow.module.css'

/** A row inside the open group above it. */
export const ItemListRow = (row: ListRowProps) => (
  <div className={styles.item}>
    <ListRow {...row} />
  </div>
)
