import type { ReactNode } from 'react'

/** One of several actions side by side, each an icon over a word. */
export interface ActionItem {
  readonly key: string
  readonly icon: ReactNode
  readonly label: string
  /** What comes next, in the colour of main buttons. */
  readonly isNext?: boolean
  readonly isDisabled?: boolean
  readonly explain?: () => void
  readonly onTap: () => void
}
