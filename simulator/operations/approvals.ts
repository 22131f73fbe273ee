import { conflict } from '../failures'
import { ask, byId, get, type Operations, post, type ServerCall } from '../operation'
import { type QueryBody, query } from '../query'
import type { ApprovalRequest, Ref, Time } from '../records'

type SentRequest = Pick<ApprovalRequest, 'action' | 'status' | 'token'> & { stop?: Ref; route?: Ref }

export const isWaiting = ({ status }: ApprovalRequest) => status === 'PENDING' || status === 'PAUSED'

/** How long the driver has waited; the time stands still while a manager looks into it. */
const withTime = (request: ApprovalRequest, now: Time): ApprovalRequest => ({
  ...request,
  timePassed:
    request.timePassed +
    (request.status === 'PENDING' ? Date.parse(now) - Date.parse(request.resumeDate) : 0),
})

export function decide(request: ApprovalRequest, status: string, now: Time) {
  Object.assign(request, withTime(request, now), { status, resumeDate: now })
}

function add({ data, body, now }: ServerCall<SentRequest>): ApprovalRequest {
  const request = { ...body, id: data.nextId('approvalRequest'), timePassed: 0, resumeDate: now }
  data.approvalRequests.push(request)
  return request
}

/** What was approved needs no second request. */
function requestApproval(call: ServerCall<SentRequest>) {
  const { action, stop, route } = call.body
  const isAttended = call.data.approvalRequests.some(
    known =>
      known.action === action &&
      known.stop?.id === stop?.id &&
      known.route?.id === route?.id &&
      known.status.includes('APPROVED'),
  )
  if (isAttended) throw conflict(`${action} of stop ${stop?.id} is approved`)
  return add(call)
}

/** The driver goes on after the waiting time, unless a manager has decided meanwhile. */
function approveAfterTimeout({ data, params, query, now }: ServerCall) {
  const request = byId('Approval request', data.approvalRequests, params.requestId)
  if (!isWaiting(request)) throw conflict(`Request ${request.id} is ${request.status}`)
  decide(request, query.approvingStatus ?? 'TIMEOUT_APPROVED', now)
}

const required = ['action', 'status'] as const

export const approvalOperations = {
  fetchApprovalRequestConfiguration: get(
    '/ManagersApprovalRequestConfiguration/Organization/:id',
    ({ data }) => data.approvalConfiguration,
  ),
  requestForOfflineApproval: post('/ManagersApprovalRequest', add, required, {
    appliesTo: ({ body }) => body.status !== 'PENDING',
  }),
  requestForApproval: post('/ManagersApprovalRequest', requestApproval, required),
  fetchForPausedRequests: ask<QueryBody>(
    '/ManagersApprovalRequest/restrictions',
    ({ data, body, criteria, now, isTerse }) =>
      query(
        data.approvalRequests.map(request => withTime(request, now)),
        body,
        criteria,
        isTerse,
      ),
  ),
  approveTimeoutRequest: post('/ManagersApprovalRequest/Approve/:requestId', approveAfterTimeout),
  cancelRequest: post('/ManagersApprovalRequest/Cancel/:requestId', ({ data, params, now }) => {
    decide(byId('Approval request', data.approvalRequests, params.requestId), 'CANCELED', now)
  }),
} satisfies Operations
