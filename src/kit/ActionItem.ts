import type { ReactNode } from 'react'

/** One of several actions side by side, each an icon over a word. */
export interface ActionItem {
  readonly key: string
  readonly icon: ReactNode
  readonly label: string
  readonly isDisabled?: boolean
  readonly debounceMs?: number
  readonly onTap: () => void
}
