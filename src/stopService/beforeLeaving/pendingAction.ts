import type { TextKey } from '../../i18n/messages'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'

/** Something that may have to be done at a stop before the driver leaves it. */
export interface PendingAction {
  readonly name: string
  readonly label: TextKey
  /** Where it's done. */
  readonly open: Sendable
  readonly isNeeded: (state: RootState) => boolean
  readonly isDone: (state: RootState) => boolean
}
