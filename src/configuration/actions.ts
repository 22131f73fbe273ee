import { createReasonSelectionActions } from '../fragments/reasonSelection'
import { createAnswers, createCallSet } from '../server/callSet'
import { type ActionType, action } from '../store/action'
import { createRequestActionSet } from '../store/requestActionSet'

const answers = createAnswers('configuration')

export const FETCH_USER_CONFIGURATION = answers('FETCH_USER_CONFIGURATION')
export const FETCH_GLOBAL_CONFIGURATION = answers('FETCH_GLOBAL_CONFIGURATION')
export const FETCH_NODE_CONFIGURATION = answers('FETCH_NODE_CONFIGURATION')
export const FETCH_MAP_CONFIGURATION = answers('FETCH_MAP_CONFIGURATION')
export const FETCH_APPROVAL_REQUEST_CONFIGURATION = answers('FETCH_APPROVAL_REQUEST_CONFIGURATION')
export const FETCH_DELIVERY_SKU_AVAILABILITY = answers('FETCH_DELIVERY_SKU_AVAILABILITY')
export const FETCH_HOS_SERVICE_TYPE_LIST = answers('FETCH_HOS_SERVICE_TYPE_LIST')
export const FETCH_HOS_SERVICE_TYPE_DAYS_LIST = answers('FETCH_HOS_SERVICE_TYPE_DAYS_LIST')
export const FETCH_REASON_DELAY_TYPES = answers('FETCH_REASON_DELAY_TYPES')
/** This call brings three lists of reasons, each on a set of its own. */
export const FETCH_REASON_CODE_LIST = answers('FETCH_REASON_CODE_LIST')
export const FETCH_UNDELIVERABLE_CODE_LIST = createCallSet<'fetchReasonCodeList'>(
  'configuration',
  'FETCH_UNDELIVERABLE_CODE_LIST',
)
export const FETCH_CANCEL_CODE_LIST = createCallSet<'fetchReasonCodeList'>(
  'configuration',
  'FETCH_CANCEL_CODE_LIST',
)

/** Answers the copy of the user's configuration for the phone's own parts. */
export const STORE_CONFIGURATION = createRequestActionSet<unknown, unknown>(
  'configuration',
  'STORE_CONFIGURATION',
)

export const RESET_CONFIGURATION_REDUCER_STATE =
  'configuration/RESET_CONFIGURATION_REDUCER_STATE' as ActionType
export const resetConfigurationReducerState = action(RESET_CONFIGURATION_REDUCER_STATE)

/** The driver has logged in again: what is known holds until the server has been asked. */
export const OUTDATED_CONFIGURATION = 'configuration/OUTDATED_CONFIGURATION' as ActionType
export const outdateConfiguration = action(OUTDATED_CONFIGURATION)

const reasonSelection = (name: string) => createReasonSelectionActions('configuration', name)

export const canceledReasonsActions = reasonSelection('canceledReasonsFragment')
export const undeliverableReasonsActions = reasonSelection('undeliverableReasonsFragment')
export const redeliveryReasonsActions = reasonSelection('redeliveryReasonsFragment')
export const deliveryReasonsActions = reasonSelection('deliveryReasonsFragment')
export const pickupReasonsActions = reasonSelection('pickupReasonsFragment')
export const orderNotDeliveredReasonsActions = reasonSelection('orderNotDeliveredReasonsFragment')
export const signatureReasonsActions = reasonSelection('signatureReasonsFragment')
export const routeDelayReasonsActions = reasonSelection('routeDelayReasonsActions')
export const stopDelayReasonsActions = reasonSelection('stopDelayReasonsActions')
export const hosTypesSelectionActions = reasonSelection('hosTypesSelection')
