import { expect, it, test } from 'vitest'
import type { Action } from '../../store/action'
import { createItemCheckingActions, createItemCheckingReducer } from './itemChecking'
import type { GroupRow, ItemRow } from './rows'

const actions = createItemCheckingActions('stop', 'deliveryDetail')
const reducer = createItemCheckingReducer(actions)

const row = (id: number): ItemRow => ({
  entity: { id, plannedSize1: 10 },
  type: 'LINE_ITEM',
  rowId: `${id}`,
  groupRowId: 'group',
})
const group: GroupRow = {
  entity: { id: 5, plannedSize1: 20 },
  type: 'ORDER',
  rowId: 'group',
  items: { 1: row(1), 2: row(2) },
}
const { validateItem, removeItem, editItem, deliveryItem } = actions

it.each<[string, readonly Action[], object]>([
  ['a tap checks a row', [validateItem(row(1))], { 1: true }],
  ['a second tap unchecks it', [validateItem(row(1)), validateItem(row(1))], {}],
  ['a tap takes a removal with a reason back', [removeItem(row(1), 7), validateItem(row(1))], {}],
  [
    'a tap checks a row that was removed without one',
    [removeItem(row(1), 0), validateItem(row(1))],
    { 1: true },
  ],
  ['a tap on a group checks what is left', [validateItem(row(1)), validateItem(group)], { 1: true, 2: true }],
  ['a tap on a checked group unchecks all', [removeItem(group, 7), validateItem(group)], {}],
  [
    'a reason goes to every item of a group',
    [deliveryItem(group, 3)],
    { 1: { reason1: 3 }, 2: { reason1: 3 } },
  ],
  ['an edit to nothing is a removal', [editItem(row(1), { quantity1: 0 })], { 1: false }],
  [
    '… unless it has a reason',
    [editItem(row(1), { quantity1: 0, reason1: 3 })],
    { 1: { quantity1: 0, reason1: 3 } },
  ],
  ['an edit to the plan is a check', [editItem(row(1), { quantity1: 10, quantity2: 0 })], { 1: true }],
  [
    '… also of a row that was counted before',
    [editItem(row(1), { quantity1: 8 }), editItem(row(1), { quantity1: 10, quantity2: 0 })],
    { 1: true },
  ],
  ['any other edit is kept', [editItem(row(1), { quantity1: 8 })], { 1: { quantity1: 8 } }],
])('%s', (_, taps, expected) => {
  expect(taps.reduce(reducer, reducer.initialState).currentValidations).toEqual(expected)
})

test('only the newest build of the rows counts, and none after a reset', () => {
  const { REQUESTED, SUCCEEDED, FAILED } = actions.BUILD_ITEM_CHECKING_GROUPS
  const rows = (name: string) => ({ [name]: { groups: {} } })
  const request = (buildId: string) => ({ type: REQUESTED, payload: { args: { buildId } } })
  const answer = (buildId: string) => ({
    type: SUCCEEDED,
    payload: { args: { buildId }, data: rows(buildId) },
  })
  const failure = (buildId: string) => ({ type: FAILED, payload: { args: { buildId }, error: {} } })

  const after = (...all: readonly Action[]) => all.reduce(reducer, reducer.initialState)
  expect(after(request('a'), request('b'), answer('a'))).toMatchObject({
    isBuildingGroups: true,
    groupings: {},
  })
  expect(after(request('a'), request('b'), answer('b'), answer('a')).groupings).toEqual(rows('b'))
  expect(after(request('a'), actions.resetGroupings(), answer('a')).groupings).toEqual({})
  expect(after(request('a'), request('b'), failure('a')).isBuildingGroups).toBe(true)
})

test('the types are those that stored states and other threads know', () => {
  expect([
    actions.VALIDATED_ITEM,
    actions.BUILD_ITEM_CHECKING_GROUPS.SUCCEEDED,
    actions.RESET_REDUCER_STATE,
    createItemCheckingActions('audit').VALIDATED_ITEM,
    createItemCheckingActions('audit').BUILD_ITEM_CHECKING_GROUPS.SUCCEEDED,
  ]).toEqual([
    'stop/DELIVERY_DETAIL_VALIDATED_ITEM',
    'stop/DELIVERY_DETAIL_BUILD_ITEM_CHECKING_GROUPS_SUCCEEDED',
    'stop/RESET_STOP_DELIVERY_DETAIL_REDUCER_STATE',
    'audit/VALIDATED_ITEM',
    'audit/BUILD_ITEM_CHECKING_GROUPS_SUCCEEDED',
  ])
})
