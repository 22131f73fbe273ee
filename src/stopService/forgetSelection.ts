import { cleanBulkArriveInfo } from '../route/actions'
import { isOnBulkArrivalMode } from '../route/selectors'
import type { Sendable } from '../store/sendable'

/** What was chosen in the list is no longer to be served together, unless that has begun. */
export const forgetSelection: Sendable = ({ state }) =>
  isOnBulkArrivalMode(state) ? [] : cleanBulkArriveInfo()
