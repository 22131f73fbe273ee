import { createItemsFilterActions } from '../../fragments/itemsFilter'
import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import type { Id, SizeSlot } from '../records'

/** What the driver is billed for, or credited with. */
export const TYPE_SELF_BILLING_MISSING = 'TYPE_SELF_BILLING_MISSING'
export const TYPE_SELF_BILLING_EXCEEDING = 'TYPE_SELF_BILLING_EXCEEDING'

const answers = createAnswers('selfBilling')
const define = createPlainActions('selfBilling')

/** Makes the stop at which the driver pays for what is missing. */
export const ADD_SELF_BILLING_STOP = answers('ADD_SELF_BILLING_STOP')
export const [ADD_SELF_BILLING_STOP_REQUEST, addSelfBillingStopRequest] = define(
  'ADD_SELF_BILLING_STOP_REQUEST',
)
/** Under which key the stop will be asked for. */
export const [PREPARE_SELF_BILLING_STOP, prepareSelfBillingStop] = define(
  'PREPARE_SELF_BILLING_STOP',
  (routeId: Id, stopKey: string) => ({ routeId, stopKey }),
)

export const [SET_SELF_BILLING_ACTIVE, setSelfBillingActive] = define(
  'SET_SELF_BILLING_ACTIVE',
  (id: Id, isPlanned: boolean) => ({ id, isPlanned }),
)
export type SelfBillingType = typeof TYPE_SELF_BILLING_MISSING | typeof TYPE_SELF_BILLING_EXCEEDING
export const [TYPE_SELF_BILLING_CHANGED, typeSelfBillingChanged] = define(
  'TYPE_SELF_BILLING_CHANGED',
  (type?: SelfBillingType) => type,
)
export const [SELECT_SELF_BILLING_REASON_CODE, selectSelfBillingReasonCode] = define(
  'SELECT_SELF_BILLING_REASON_CODE',
  (reasonId?: Id) => reasonId,
)

const quantity = (value: number, preferredSize?: SizeSlot) => ({ value, preferredSize })
export const [FIRST_VALUE_CHANGED, firstValueChanged] = define('FIRST_VALUE_CHANGED', quantity)
export const [SECOND_VALUE_CHANGED, secondValueChanged] = define('SECOND_VALUE_CHANGED', quantity)
export const [THIRD_VALUE_CHANGED, thirdValueChanged] = define('THIRD_VALUE_CHANGED', quantity)
export const [CLEAN_VALUES_CHANGED, cleanValuesChanged] = define('CLEAN_VALUES_CHANGED')

export const [SAVE_SELF_BILLING, saveSelfBilling] = define('SAVE_SELF_BILLING')
export const [DELETE_SELF_BILLING, deleteSelfBilling] = define('DELETE_SELF_BILLING', (skuId: Id) => skuId)
export const [RESET_SELF_BILLING_REDUCER_STATE, resetSelfBillingReducerState] = define(
  'RESET_SELF_BILLING_REDUCER_STATE',
)

export const allBillingsActions = createItemsFilterActions('selfBilling', 'allBillings')
