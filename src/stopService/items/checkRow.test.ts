import { expect, test } from 'vitest'
import { stateWith } from '../../app/testState'
import { DEPART_STOP, selectStop } from '../../route/actions'
import type { GroupRow, ItemRow, ItemValidation } from '../../route/itemChecking/rows'
import { LINE_ITEM, ORDER } from '../../route/recordKinds'
import { reducer } from '../../route/reducer'
import { act, load, makeRoute, reduceAll } from '../../route/testRecords'
import type { Table } from '../../server/records'
import type { Action } from '../../store/action'
import { sendAll } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { PUSHED_NAVIGATION } from '../../ui/actions'
import { REQUEST_NOTIFICATION } from '../../ui/notification/actions'
import { checkRow } from './checkRow'

const makeItem = (id: number): ItemRow => ({
  entity: { id, plannedSize1: 10 },
  type: LINE_ITEM,
  rowId: `${id}`,
  groupRowId: 'order',
})
const [water, cola, ice] = [makeItem(1), makeItem(2), makeItem(3)]
const order: GroupRow = {
  entity: { id: 10, plannedSize1: 30 },
  type: ORDER,
  rowId: 'order',
  items: { 1: water, 2: cola, 3: ice },
}
const short: ItemValidation = { quantity1: 8, quantity2: 0, quantity3: 0 }

const atStop = reduceAll(undefined, load(makeRoute()), selectStop({ id: 1, key: 'S1' }))

/** Taps a mark: what is checked then, and what the driver sees beside it. */
function tap(
  row: ItemRow | GroupRow,
  checked: Table<ItemValidation>,
  { route = atStop, mandatoryReasonForDelivery = false } = {},
) {
  const { deliveryDetail } = route.stop
  const before = {
    ...route,
    stop: { ...route.stop, deliveryDetail: { ...deliveryDetail, currentValidations: checked } },
  }
  const state: RootState = stateWith({ route: before })
  const configured: RootState = {
    ...state,
    configuration: {
      ...state.configuration,
      userConfiguration: { mandatoryReasonForDelivery },
      reasonCodeReasons: { 7: { id: 7, delivery: true } },
    },
  }
  const actions: Action[] = []
  sendAll(
    checkRow(row),
    () => ({ state: configured, now: '' }),
    action => actions.push(action),
  )
  return {
    checked: actions.reduce(reducer, before).stop.deliveryDetail.currentValidations,
    types: actions.map(({ type }) => type),
  }
}

test('one tap on the mark of an order checks all of it, and another one nothing', () => {
  const all = tap(order, {}).checked
  expect(all).toEqual({ 1: true, 2: true, 3: true })
  expect(tap(order, all).checked).toEqual({})
})

test('what was counted or refused stays when the rest of its order is checked', () => {
  expect(tap(order, { 1: short, 2: 7 }).checked).toEqual({ 1: short, 2: 7, 3: true })
})

test('a counted item goes back to the plan by a tap on its own mark', () => {
  expect(tap(water, { 1: short, 2: true }).checked).toEqual({ 2: true })
})

test.each([
  ['an item', water, {}],
  ['an order that is half checked', order, { 1: short }],
])('where a reason is wanted, the first tap on the mark of %s asks for it', (_, row, before) => {
  const { checked, types } = tap(row, before, { mandatoryReasonForDelivery: true })
  expect(checked).toEqual(before)
  expect(types).toContain(PUSHED_NAVIGATION)
})

test('nothing changes any more once the stop was left', () => {
  const args = { routeId: 1, stopKeys: ['S1'], actualDeparture: '2026-05-04T10:00:00.000Z' }
  const route = reduceAll(atStop, act(DEPART_STOP.QUEUED, { args }))
  expect(tap(water, {}, { route })).toEqual({ checked: {}, types: [REQUEST_NOTIFICATION] })
})
