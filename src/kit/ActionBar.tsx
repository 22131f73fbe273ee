import styles from './ActionBar.module.css'
import type { ActionItem } from './ActionItem'
import { Button } from './Button'

/** What can be done with a row or card, side by side under it. */
export const ActionBar = ({ actions }: { readonly actions: readonly ActionItem[] }) => (
  <div className={styles.bar}>
    {actions.map(({ key, ...action }) => (
      <Button key={key} variant="flat" {...action} />
    ))}
  </div>
)
