import { expect, test } from 'vitest'
import { createTestStore } from '../../app/testStore'
import {
  deliveryReasonsActions,
  FETCH_REASON_CODE_LIST,
  orderNotDeliveredReasonsActions,
  pickupReasonsActions,
} from '../../configuration/actions'
import { deliveryDetailActions, selectStop } from '../../route/actions'
import type { GroupRow, ItemRow } from '../../route/itemChecking/rows'
import { LINE_ITEM, ORDER } from '../../route/recordKinds'
import { act, load, makeRoute } from '../../route/testRecords'
import type { ReasonRecord } from '../../server/configurationRecords'
import type { Table } from '../../server/records'
import type { Sendable } from '../../store/sendable'
import { startRoutine } from '../../store/watch'
import { pushNavigation } from '../../ui/actions'
import { getNavigationStackComponents } from '../../ui/selectors'
import { deliveryDetailSelectors } from '../selectors'
import { askForItemReason, itemReasonRoutine } from './itemReasons'

const makeItem = (id: number): ItemRow => ({
  entity: { id },
  type: LINE_ITEM,
  rowId: `LINE_ITEM_${id}`,
  groupRowId: 'ORDER_10',
})
const [item, other] = [makeItem(100), makeItem(101)]
const order: GroupRow = {
  entity: { id: 10 },
  type: ORDER,
  rowId: 'ORDER_10',
  items: { [item.rowId]: item, [other.rowId]: other },
}

const ALWAYS = { id: 7, delivery: true, pickup: true, shorts: true }

/** The delivery list of a stop is open. */
function start(reasons: Table<ReasonRecord> = { 7: ALWAYS }) {
  const { store, routines } = createTestStore()
  routines.run(startRoutine, itemReasonRoutine)
  const send = (...sendables: Sendable[]) => store.dispatch(sendables as never)
  const { REQUESTED, SUCCEEDED } = deliveryDetailActions.BUILD_ITEM_CHECKING_GROUPS
  const args = { buildId: 'build' }
  send(
    act(FETCH_REASON_CODE_LIST.SUCCEEDED, { args: { reasonType: 'ReasonCode' }, data: reasons }),
    load(makeRoute()),
    selectStop({ id: 1, key: 'S1' }),
    act(REQUESTED, { args }),
    act(SUCCEEDED, { args, data: { [ORDER]: { groups: { [order.rowId]: order } } } }),
    pushNavigation('StopArrivalItemDetailsPage'),
  )
  return {
    send,
    page: () => getNavigationStackComponents(store.getState()).at(-1),
    checked: () => deliveryDetailSelectors.getCurrentValidations(store.getState()),
  }
}

test.each([
  ['delivered', deliveryReasonsActions, { reason1: 7 }],
  ['pickedUp', pickupReasonsActions, { reason1: 7 }],
  ['refused', orderNotDeliveredReasonsActions, 7],
] as const)('the picked reason is recorded for what was %s', (question, reasons, recorded) => {
  const { send, page, checked } = start()
  send(askForItemReason(question, item))
  expect(page()).toContain('Reason')
  send(reasons.toggleReasonSelection(7), reasons.finishItemSelecting())
  expect(checked()).toEqual({ [item.rowId]: recorded })
  expect(page()).toBe('StopArrivalItemDetailsPage')
})

test.each([
  ['delivered', true],
  ['pickedUp', true],
  ['refused', false],
] as const)('where the office has given no reasons, none is asked for what was %s', (question, recorded) => {
  const { send, page, checked } = start({})
  send(askForItemReason(question, item))
  expect(checked()).toEqual({ [item.rowId]: recorded })
  expect(page()).toBe('StopArrivalItemDetailsPage')
})

test('the reason for what is left of an order changes nothing about what was counted', () => {
  const { send, checked } = start()
  const counted = { quantity1: 8, quantity2: 0, quantity3: 0, reason1: 5 }
  send(deliveryDetailActions.editItem(item, counted), askForItemReason('delivered', order))
  send(deliveryReasonsActions.toggleReasonSelection(7), deliveryReasonsActions.finishItemSelecting())
  expect(checked()).toEqual({ [item.rowId]: counted, [other.rowId]: { reason1: 7 } })
})

test('a reason that the driver picked for another item, and left, does not count', () => {
  const { send, checked } = start()
  const reasons = orderNotDeliveredReasonsActions
  send(askForItemReason('refused', item), reasons.toggleReasonSelection(7))
  send(askForItemReason('refused', order), reasons.finishItemSelecting())
  expect(checked()).toEqual({})
})
