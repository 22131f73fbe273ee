import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import type { ConsignedSkuInWork, Table } from '../records'

// Packaging that customers borrow and give back.

const answers = createAnswers('stop')
const define = createPlainActions('stop')

export const ADD_CONSIGNED_SKU = answers('ADD_CONSIGNED_SKU')
export const RESOLVE_CONSIGNED_SKU = answers('RESOLVE_CONSIGNED_SKU')
export const [SELECT_CONSIGNED_SKU, selectConsignedSku] = define(
  'SELECT_CONSIGNED_SKU',
  (consignedSku: ConsignedSkuInWork, isRecovering: boolean) => ({ consignedSku, isRecovering }),
)
export const [ADDED_CONSIGNED_SKU_TO_CART, addConsignedSkuToCart] = define(
  'ADDED_CONSIGNED_SKU_TO_CART',
  (consignedSku: ConsignedSkuInWork, values: Partial<ConsignedSkuInWork>) => ({ consignedSku, values }),
)
export const [SET_CONSIGNED_SKU_CART, setSkuCartData] = define(
  'SET_CONSIGNED_SKU_CART',
  (data: Table<ConsignedSkuInWork>) => ({ data }),
)
/** What came back of a loan, and what didn't. */
export const [RECEIVED_CONSIGNED_SKU, receivedConsignedSKU] = define(
  'RECEIVED_CONSIGNED_SKU',
  (consignedSku: ConsignedSkuInWork) => consignedSku,
)
export const [MISSED_CONSIGNED_SKU, missedConsignedSKU] = define(
  'MISSED_CONSIGNED_SKU',
  (consignedSku: ConsignedSkuInWork) => consignedSku,
)
/** Called without a value it changes yes to no, and no to yes. */
export const [TOGGLE_IS_NEW_SKU_LOAN_CONFIRMED, toggleIsNewSkuLoanConfirmed] = define(
  'TOGGLE_IS_NEW_SKU_LOAN_CONFIRMED',
  (isConfirmed?: boolean) => isConfirmed,
)
