import { asSent } from '../answers'
import { path, post, query } from '../operation'
import { createFilters, where } from '../query'
import type { Id, Ref, Time } from '../records'

/** What the driver wants to do and a manager must allow. */
export interface ApprovalRequest {
  readonly action: 'CANCEL_ONE_STOP' | 'CANCEL_ALL_STOPS' | 'REDELIVERY_STOP' | 'UNDELIVERY_STOP'
  readonly cancelCode?: Ref
  readonly undeliverableCode?: Ref
  readonly route: Ref
  readonly driver: Ref
  readonly stop?: Ref
  readonly status: 'PENDING'
}

/** An approval that was given on the phone, without the server. */
interface OfflineApproval extends Omit<ApprovalRequest, 'action' | 'status'> {
  readonly action?: ApprovalRequest['action']
  readonly status: 'TOKEN_APPROVED' | 'OFFLINE_APPROVED'
  /** The code that the manager gave. */
  readonly token?: string
  readonly isOfflineModeActive?: boolean
}

interface ApprovalState {
  readonly id?: Id
  readonly action?: ApprovalRequest['action']
  /** "PENDING", "PAUSED", or the decision, which contains "APPROVED" when it's a yes. */
  readonly status?: string
  /** In ms. */
  readonly timePassed?: number
  readonly resumeDate?: Time
}

interface Requested {
  readonly requestId: Id
}

export const approvalOperations = {
  requestForApproval: post(
    '/ManagersApprovalRequest',
    ({ payload }: { readonly payload: ApprovalRequest }) => payload,
    asSent<ApprovalState | undefined>,
  ),
  requestForOfflineApproval: post(
    '/ManagersApprovalRequest',
    ({ payload }: { readonly payload: OfflineApproval }) => payload,
  ),
  fetchForPausedRequests: query(
    'ManagersApprovalRequest',
    createFilters(['status', 'timePassed', 'resumeDate']),
    ({ requestId }: Requested) => where({ attr: 'id', eq: requestId }),
    asSent<readonly ApprovalState[] | undefined>,
  ),
  /** Nobody decided in time. */
  approveTimeoutRequest: post(
    ({ requestId }: Requested) =>
      path`/ManagersApprovalRequest/Approve/${requestId}?approvingStatus=TIMEOUT_APPROVED`,
    () => ({}),
  ),
  cancelRequest: post(
    ({ requestId }: Requested) => path`/ManagersApprovalRequest/Cancel/${requestId}`,
    () => ({}),
  ),
}
