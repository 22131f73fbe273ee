import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { routeField } from '../tables/read'

export const getEndings = routeField('endings')
/** Those that a manager has still to be asked about, or to answer. */
export const getEndingsToApprove = createSelector([getEndings], endings =>
  endings.filter(({ decision }) => !decision),
)
export const isWaitingForApproval = (state: RootState): boolean => getEndingsToApprove(state).length > 0
/** What the server calls the requests that wait for a manager. */
export const getRequestApprovalIds = createSelector([getEndingsToApprove], endings =>
  endings.flatMap(({ requestId }) => requestId ?? []),
)
/** A manager is looking into it. */
export const isApprovalRequestPaused = (state: RootState): boolean =>
  getEndingsToApprove(state).some(({ waiting }) => waiting.isPaused)
