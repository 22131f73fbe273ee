import { cleanBulkArriveInfo } from '../route/actions'
import { isOnBulkArrivalMode } from '../route/selectors'
import type { Sendable } from '../store/sendable'
import type { RootState } from '../store/state'

/** What was chosen in the list is no longer to be served together, unless that has begun. */
export const forgetSelection: Sendable<RootState> = ({ state }) =>
  isOnBulkArrivalMode(state) ? [] : cleanBulkArriveInfo()
