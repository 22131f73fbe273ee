import { describe, expect, it, test } from 'vitest'
import type { Action } from '../store/action'
import {
  ADD_ORDER,
  addConsignedSkuToCart,
  changeOrderDetails,
  changeOrderDetailsWithMultipleUnits,
  changePickupOrderDetailsWithMultipleUnits,
  changeSelectedAdditionalMaterial,
  changeTransportSelection,
  cleanAdditionalMaterialList,
  cleanPickupOrderDetailsWithMultipleUnits,
  confirmAdditionalMaterialList,
  confirmPickupOrderDetailsWithMultipleUnits,
  DEPART_STOP,
  deliverItems,
  deliveryDetailActions,
  FETCH_HELPERS,
  FETCH_LOCATIONS_NEAR,
  firstValueChanged,
  saveSelfBilling,
  selectBulkStop,
  selectStop,
  setCurrentOrderClassId,
  setSelfBillingActive,
  updateHelperSearch,
  updateStopSearch,
} from './actions'
import { act, reduceAll } from './testRecords'

const pieces = { id: 1, key: 'UN' }

test('what is typed of a pickup counts once it is confirmed', () => {
  const count = changePickupOrderDetailsWithMultipleUnits(7, 'firstQuantity', 5)
  const pick = changeSelectedAdditionalMaterial({ id: 8 }, true)
  const confirm = [
    confirmPickupOrderDetailsWithMultipleUnits({ 7: { firstQuantity: 5, secondQuantity: 0 } }),
    confirmAdditionalMaterialList(),
  ]
  const drop = [cleanPickupOrderDetailsWithMultipleUnits(), cleanAdditionalMaterialList()]
  const see = (...actions: readonly Action[]) => {
    const { pickupProductsPage: page } = reduceAll(undefined, ...actions).stop
    return [
      page.newPickupOrderDetailsWithMultipleUnits?.[7]?.counted?.firstQuantity,
      page.additionalMaterialsList?.[8]?.picked,
    ]
  }
  expect(see(count, pick)).toEqual([undefined, undefined])
  expect(see(count, pick, ...confirm, ...drop)).toEqual([5, true])
  expect(see(count, pick, ...drop, confirmAdditionalMaterialList())).toEqual([undefined, undefined])
  expect(see(count, pick, ...confirm, deliverItems(1))).toEqual([5, true])
})

describe('what is typed at a stop', () => {
  const [first, second] = [selectStop({ id: 1, key: 'S1' }), selectStop({ id: 2, key: 'S2' })]
  const type = [
    changeOrderDetails(7, 3),
    changeOrderDetailsWithMultipleUnits(7, 'firstQuantity', 4, pieces),
    changePickupOrderDetailsWithMultipleUnits(8, 'firstQuantity', 5),
  ]
  const see = (...actions: readonly Action[]) => {
    const { newOrderDetails, newOrderDetailsWithMultipleUnits, pickupProductsPage } = reduceAll(
      undefined,
      ...actions,
    ).stop
    return [
      newOrderDetails[7],
      newOrderDetailsWithMultipleUnits[7]?.firstQuantity?.quantity,
      pickupProductsPage.newPickupOrderDetailsWithMultipleUnits?.[8]?.typed?.firstQuantity,
    ]
  }
  const nothing = [undefined, undefined, undefined]
  const named = selectStop({ id: 3, key: 'constructor' })
  const depart = act(DEPART_STOP.QUEUED, { args: { routeId: 1, stopKeys: ['S1'], actualDeparture: '' } })
  const order = { number: 'N', lineItems: [] }
  const addOrder = act(ADD_ORDER.QUEUED, {
    args: { routeId: 1, stopKey: 'S1', order, orderWithKeyEnabled: true },
  })

  it.each<[string, readonly Action[], readonly unknown[]]>([
    ['is not there at the next one', [first, ...type, second], nothing],
    ['is not there where another app named the stop', [first, ...type, named], nothing],
    ['is there when the driver comes back', [first, ...type, second, first], [3, 4, 5]],
    ['is gone when the stop is', [first, ...type, depart, selectStop(), first], nothing],
    ['is no longer needed for an order', [first, ...type, addOrder], [undefined, undefined, 5]],
    [
      'waits no longer for the answer to an order',
      [first, ...type, second, addOrder, first],
      [undefined, undefined, 5],
    ],
    [
      'stays with the class that it was typed for',
      [first, setCurrentOrderClassId(1), ...type, setCurrentOrderClassId(), setCurrentOrderClassId(1)],
      [3, 4, 5],
    ],
    [
      'is forgotten for another class',
      [first, setCurrentOrderClassId(1), ...type, setCurrentOrderClassId(), setCurrentOrderClassId(2)],
      [undefined, undefined, 5],
    ],
  ])('%s', (_, actions, expected) => {
    expect(see(...actions)).toEqual(expected)
  })
})

test('a loan stays in the cart while it has a quantity', () => {
  const add = (actualSize1: number) => addConsignedSkuToCart({ id: 7 }, { actualSize1 })
  expect(reduceAll(undefined, add(3)).stop.consignedSkuCart).toEqual({ 7: { id: 7, actualSize1: 3 } })
  expect(reduceAll(undefined, add(3), add(0)).stop.consignedSkuCart).toEqual({})
})

test('stops join and leave a bulk arrival by their keys', () => {
  const toggle = (...stopKeys: string[]) => selectBulkStop({ stopKeys })
  const { stop } = reduceAll(undefined, toggle('A', 'B'), toggle('A', ''), toggle('C', 'C'))
  expect(stop.bulkArrivalStops).toEqual(['B'])
})

test('transports are selected by route', () => {
  const select = (transportId: number, selection: boolean) =>
    changeTransportSelection(1, transportId, selection)
  const { transport } = reduceAll(undefined, select(4, true), select(5, true), select(4, false))
  expect(transport.transportsSelected).toEqual({ 1: { 5: true } })
})

test('a self-billing entry is saved under its product', () => {
  const typed = reduceAll(
    undefined,
    setSelfBillingActive(7, true),
    firstValueChanged(3, 1),
    saveSelfBilling(),
  )
  expect(typed.selfBilling.selfBillings[7]).toMatchObject({
    sku: 7,
    firstValue: { value: 3, preferredSize: 1 },
  })
})

test('the answer to a slow search never replaces that to what was typed since', () => {
  const place = (query: string, id: number) =>
    act(FETCH_LOCATIONS_NEAR.SUCCEEDED, {
      args: { query, latitude: 0, longitude: 0 },
      data: { [id]: { id, distanceInMeters: 1 } },
    })
  const helper = (query: string, id: number) =>
    act(FETCH_HELPERS.SUCCEEDED, {
      args: { query, driversAndHelpersId: [] },
      data: { entities: { drivers: { [id]: { id } } }, result: [id] },
    })
  const { entities } = reduceAll(
    undefined,
    updateStopSearch('market'),
    updateHelperSearch('ana'),
    place('market', 7),
    helper('ana', 8),
    place('ma', 1),
    helper('a', 2),
  )
  expect([entities.locationsNear, entities.helpersFromSearch].map(found => Object.keys(found))).toEqual([
    ['7'],
    ['8'],
  ])
})

test('what the driver searched for at one stop hides nothing at the next', () => {
  const { changeFilter, expandAll } = deliveryDetailActions
  const see = (...actions: readonly Action[]) => {
    const { filter, globalCollapse } = reduceAll(undefined, ...actions).stop.deliveryDetail
    return [filter, globalCollapse]
  }
  expect(see(changeFilter('cola'))).toEqual(['cola', false])
  expect(see(changeFilter('cola'), selectStop({ id: 2, key: 'S2' }))).toEqual(['', true])
  expect(see(expandAll(), selectStop({ id: 2, key: 'S2' }))).toEqual(['', false])
})
