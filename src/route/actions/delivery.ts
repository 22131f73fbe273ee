import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import { createItemCheckingActions } from '../itemChecking/itemChecking'
import type { ItemCheckingRow, ItemEdit } from '../itemChecking/rows'
import type { Id } from '../records'

// Checking and handing over what was ordered.

const answers = createAnswers('stop')
const define = createPlainActions('stop')

export const deliveryDetailActions = createItemCheckingActions('stop', 'deliveryDetail')
/** All items of the stop are handed over. */
export const [DELIVER_ITEMS, deliverItems] = define('DELIVER_ITEMS', (stopId: Id) => stopId)
export const [TOGGLE_EDIT_MODE, toggleEditMode] = define('TOGGLE_EDIT_MODE')
export const [CHECK_PRICES_AFTER_EDIT_ITEM, checkPricesAfterEditItem] = define(
  'CHECK_PRICES_AFTER_EDIT_ITEM',
  (item: ItemCheckingRow, validation: ItemEdit) => ({ item, validation }),
)
export const [CHECK_PRICES_AFTER_TOGGLE_ITEM, checkPricesAfterToggleItem] = define(
  'CHECK_PRICES_AFTER_TOGGLE_ITEM',
  (item: ItemCheckingRow) => ({ item }),
)
export const SEND_ORDER_LIST = answers('SEND_ORDER_LIST')
export const SEND_LINE_ITEM_LIST = answers('SEND_LINE_ITEM_LIST')

export type DocumentKind = 'stopDocument' | 'orderInvoice'

const ofDocument = (type: DocumentKind, documentItem: Id) => ({ type, documentItem })
export const [SELECT_DOCUMENT_DELIVERY, selectDocumentDelivery] = define(
  'SELECT_DOCUMENT_DELIVERY',
  ofDocument,
)
/** The driver takes the answer back: the document is neither handed over nor refused. */
export const [SELECT_DOCUMENT_UNDELIVERY, selectDocumentUndelivery] = define(
  'SELECT_DOCUMENT_UNDELIVERY',
  ofDocument,
)
export const [CANCEL_DOCUMENT_DELIVERY, cancelDocumentDelivery] = define(
  'CANCEL_DOCUMENT_DELIVERY',
  ofDocument,
)
export const SEND_DOCUMENT = answers('SEND_DOCUMENT')
