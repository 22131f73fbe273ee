import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { LocationRecord, TimeWindowRecord } from '../../../server/records'
import { selectStop } from '../../actions'
import {
  getSelectedStop,
  getSelectedStopId,
  getSelectedStopKeys,
  getSelectedStopLineItems,
  getSelectedStopOrders,
  getSelectedStopTimeWindows,
  getSignatureFilename,
  isDetails,
  isSelectedStopDone,
} from '../../selectors'
import { load, makeRoute, makeStop, reduceAll } from '../../testRecords'
import { filterStopGroupOptions } from '../goods/checkedItems'

const withSelected = (stop: { id: number; key: string } | undefined, stops = [makeStop(1), makeStop(2)]) =>
  stateWith({ route: reduceAll(undefined, load(makeRoute(stops)), selectStop(stop)) })

describe('the selected stop', () => {
  it.each<[string, { id: number; key: string } | undefined, id: number, keys: readonly string[]]>([
    ['is found by its key', { id: 1, key: 'S2' }, 2, ['S2']],
    ['or else by its id', { id: 1, key: 'gone' }, 1, ['S1']],
    ['may be missing', { id: 7, key: 'gone' }, 7, []],
    ['may be none', undefined, 0, []],
  ])('%s', (_, stop, id, keys) => {
    const state = withSelected(stop)
    expect(getSelectedStopId(state)).toBe(id)
    expect(getSelectedStopKeys(state)).toEqual(keys)
  })

  test('counts as one that is only looked at while there is none', () => {
    const state = withSelected(undefined)
    expect([getSelectedStop(state), isSelectedStopDone(state), isDetails(state)]).toEqual([{}, false, true])
  })

  test('has orders and line items of its own', () => {
    const state = withSelected({ id: 2, key: 'S2' })
    expect(getSelectedStopOrders(state).map(({ id }) => id)).toEqual([20])
    expect(getSelectedStopLineItems(state).map(({ id }) => id)).toEqual([200])
  })
})

describe('when the customer is open today', () => {
  const morning = { tw1Open: '08:00', tw1Close: '12:00' }
  const always = { monday: true, friday: true }
  const ofType = (enabled: boolean, ...timeWindowTypeDays: TimeWindowRecord[]) => ({
    timeWindowType: { id: 1, enabled, timeWindowTypeDays },
  })
  it.each<[string, Partial<LocationRecord>, object | undefined]>([
    [
      'of its type',
      ofType(true, { id: 5, ...always, ...morning }),
      { 1: { start: '08:00', finish: '12:00' } },
    ],
    ['not of a disabled type', ofType(false, { id: 5, ...always, ...morning }), undefined],
    ['not on other days', ofType(true, { id: 5, monday: true, ...morning }), undefined],
    [
      'of the customer first, though the ids are the same',
      {
        ...ofType(true, { id: 5, ...always, ...morning }),
        locationOverrideTimeWindows: [{ id: 5, ...always, tw2Open: '14:00', tw2Close: '15:00' }],
      },
      { 2: { start: '14:00', finish: '15:00' } },
    ],
  ])('%s', (_, location, timeWindowData) => {
    const state = {
      ...withSelected({ id: 1, key: 'S1' }, [makeStop(1, { location: { id: 501, ...location } })]),
      // A Friday.
      today: new Date(2024, 4, 10).getTime(),
    }
    expect(getSelectedStopTimeWindows(state)).toEqual(timeWindowData ? [{ id: 5, timeWindowData }] : [])
  })
})

test('a signature is filed under the customer, who signs, and the moment', () => {
  const state = withSelected({ id: 1, key: 'S1' })
  const signed = {
    ...state,
    route: {
      ...state.route,
      stop: { ...state.route.stop, selectedConsignee: { 1: { name: 'Ann Lee', jobTitle: 'Manager' } } },
    },
  }
  const now = Date.UTC(2024, 4, 10, 8, 0, 0, 123)
  expect(getSignatureFilename(state, now)).toBe('C1__123')
  expect(getSignatureFilename(signed, now)).toBe('C1_AnnLee_Manager_123')
})

it.each<[Parameters<typeof filterStopGroupOptions>, readonly string[]]>([
  [
    ['LINE_ITEM', [{}], [{ sku: { id: 7, brand: 'Spring' } }]],
    ['ORDER', 'BRAND', 'SKU', 'STOP'],
  ],
  [
    ['LINE_ITEM', [{}], [{ sku: { id: 7 } }]],
    ['ORDER', 'SKU', 'STOP'],
  ],
  [
    ['LINE_ITEM', [{}], [{}]],
    ['ORDER', 'STOP'],
  ],
  [['LINE_ITEM', [], []], ['STOP']],
  [['ORDER', [{}], [{ sku: { id: 7, brand: 'Spring' } }]], ['STOP']],
  [['STOP', [{}], []], []],
])('items can be grouped by what they have: %j', (args, options) => {
  expect(filterStopGroupOptions(...args)).toEqual(options)
})
