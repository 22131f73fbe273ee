import type { ApprovalRequestConfiguration } from '../server/configurationRecords'
import type { Id } from '../server/records'
import type { RootState } from '../store/state'
import { fieldsOf } from './fieldSelectors'

const NOTHING_TO_APPROVE: ApprovalRequestConfiguration = {}
const NO_REASONS: readonly Id[] = []

const getApprovalRequestConfiguration = ({ configuration }: RootState) =>
  configuration.approvalRequestConfiguration
const getApprovalRequestConfigurationIfEnabled = (state: RootState) => {
  const approval = getApprovalRequestConfiguration(state)
  return approval.enableConfigs ? approval : NOTHING_TO_APPROVE
}

const rule = fieldsOf(getApprovalRequestConfigurationIfEnabled, {
  approvingWaitingTime: 0,
  enableReasonsToCancelAStop: false,
  enableReasonsToCancelAllStops: false,
  enableAllReasonsToCancelStops: false,
  reasonsToCancelStops: NO_REASONS,
  enableReasonsToRedelivery: false,
  enableAllReasonsToRedelivery: false,
  reasonsToRedelivery: NO_REASONS,
  enableReasonsToUndeliverable: false,
  enableAllReasonsToUndeliverable: false,
  reasonsToUndeliverable: NO_REASONS,
  enableReasonsToCancelOrder: false,
  enableAllReasonsToCancelOrder: undefined,
})
export const getEnableReasonsToCancelAStop = rule('enableReasonsToCancelAStop')
export const getEnableReasonsToCancelAllStops = rule('enableReasonsToCancelAllStops')
export const getEnableAllReasonsToCancelStops = rule('enableAllReasonsToCancelStops')
export const getCancelReasonsCodeToBeApproved = rule('reasonsToCancelStops')
export const getEnableReasonsToRedelivery = rule('enableReasonsToRedelivery')
export const getEnableAllReasonsToRedelivery = rule('enableAllReasonsToRedelivery')
export const getRedeliveryReasonsCodeToBeApproved = rule('reasonsToRedelivery')
export const getEnableReasonsToUndeliverable = rule('enableReasonsToUndeliverable')
export const getEnableAllReasonsToUndeliverable = rule('enableAllReasonsToUndeliverable')
export const getUndeliverableReasonsCodeToBeApproved = rule('reasonsToUndeliverable')

const getWaitingMinutes = rule('approvingWaitingTime')
/** In seconds. */
export const getApprovingWaitingTime = (state: RootState) => 60 * getWaitingMinutes(state)
