import type { RootState } from '../../../store/state'
import { routeField } from '../tables/read'

const getDetails = routeField('requestApprovalDetails')

/** What was asked for when the last request failed. */
export const getLastApprovalRequestType = routeField('lastApprovalRequestType')
export const getRequestApprovalAction = (state: RootState) => getDetails(state)?.action
export const getRequestApprovalId = (state: RootState) => getDetails(state)?.id
export const getRequestApprovalTimePassed = (state: RootState) => getDetails(state)?.timePassed ?? 0
export const getRequestApprovalResumeDate = (state: RootState) => getDetails(state)?.resumeDate
/** A manager has decided, or it's too late. */
export const isApprovalRequestAttended = (state: RootState): boolean => getDetails(state)?.isAttended ?? false
export const isApprovalRequestPaused = routeField('isApprovalRequestPaused')
