import { expect, test } from 'vitest'
import { createStore } from '../../app/createStore'
import type { RootState } from '../../app/modules'
import { pushNavigation } from '../../app/ui/actions'
import { getNavigationStackComponents } from '../../app/ui/selectors'
import {
  deliveryReasonsActions,
  orderNotDeliveredReasonsActions,
  pickupReasonsActions,
} from '../../configuration/actions'
import type { GroupRow, ItemRow } from '../../fragments/itemChecking'
import { deliveryDetailActions, selectStop } from '../../route/actions'
import { LINE_ITEM, ORDER } from '../../route/constants'
import { act, load, makeRoute } from '../../route/testing/records'
import type { Sendable } from '../../store/sendable'
import { startRoutine } from '../../store/watch'
import { deliveryDetailSelectors } from '../selectors'
import { askForReason, itemReasonRoutine } from './itemReasons'

const item: ItemRow = { entity: { id: 100 }, type: LINE_ITEM, rowId: 'LINE_ITEM_100', groupRowId: 'ORDER_10' }
const order: GroupRow = { entity: { id: 10 }, type: ORDER, rowId: 'ORDER_10', items: { [item.rowId]: item } }

/** The delivery list of a stop is open. */
function start() {
  const { store, routines } = createStore({
    clock: { now: () => 0 },
    recorder: { record: () => {}, actions: () => [] },
    onError: error => {
      throw error
    },
  })
  routines.run(startRoutine, itemReasonRoutine)
  const send = (...sendables: Sendable<RootState>[]) => store.dispatch(sendables as never)
  const { REQUESTED, SUCCEEDED } = deliveryDetailActions.BUILD_ITEM_CHECKING_GROUPS
  const args = { buildId: 'build' }
  send(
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
  send(askForReason(question, item))
  expect(page()).toContain('Reason')
  send(reasons.toggleReasonSelection(7), reasons.finishItemSelecting())
  expect(checked()).toEqual({ [item.rowId]: recorded })
  expect(page()).toBe('StopArrivalItemDetailsPage')
})

test('a reason that the driver picked for another item, and left, does not count', () => {
  const { send, checked } = start()
  const reasons = orderNotDeliveredReasonsActions
  send(askForReason('refused', item), reasons.toggleReasonSelection(7))
  send(askForReason('refused', order), reasons.finishItemSelecting())
  expect(checked()).toEqual({})
})
