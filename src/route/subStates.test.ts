import { describe, expect, it, test } from 'vitest'
import type { Action } from '../store/action'
import {
  addConsignedSkuToCart,
  changeOrderDetailsWithMultipleUnits,
  changePickupOrderDetailsWithMultipleUnits,
  changeSelectedAdditionalMaterial,
  changeTransportSelection,
  cleanPickupOrderDetailsWithMultipleUnits,
  confirmAdditionalMaterialList,
  confirmPickupOrderDetailsWithMultipleUnits,
  deliveryDetailActions,
  firstValueChanged,
  initAdditionalMaterialList,
  initPickupOrderDetailsWithMultipleUnits,
  REQUEST_APPROVAL,
  saveSelfBilling,
  selectBulkStop,
  selectStop,
  setSelfBillingActive,
} from './actions'
import { act, reduceAll } from './testRecords'

const cases = { id: 1, key: 'CS', sizeDecimalPlaces: 0 }

describe('a quantity typed in one of several units', () => {
  const type = (key: 'firstQuantity' | 'secondQuantity', quantity: number, limit?: number) =>
    changeOrderDetailsWithMultipleUnits(7, key, quantity, cases, limit, 12)
  it.each([
    ['without a limit', [type('firstQuantity', 50)], { firstQuantity: 50 }],
    ['below the limit', [type('firstQuantity', 24), type('secondQuantity', 5, 20)], { secondQuantity: 5 }],
    ['above the limit', [type('firstQuantity', 24), type('secondQuantity', 30, 20)], { secondQuantity: 18 }],
    [
      'counting the other unit',
      [type('secondQuantity', 2), type('firstQuantity', 10, 30)],
      { firstQuantity: 6 },
    ],
  ] as [string, Action[], object][])('%s', (_, typed, expected) => {
    const { newOrderDetailsWithMultipleUnits: details } = reduceAll(undefined, ...typed).stop
    for (const [key, quantity] of Object.entries(expected))
      expect(details[7]).toMatchObject({ [key]: { quantity } })
  })
})

test('what is typed of a pickup counts once it is confirmed', () => {
  const typed = reduceAll(
    undefined,
    initPickupOrderDetailsWithMultipleUnits({ 7: { id: 7, plannedSize1: 3 } }),
    initAdditionalMaterialList({ 8: { id: 8 } }),
    changePickupOrderDetailsWithMultipleUnits(7, 'firstQuantity', 5, cases),
    changeSelectedAdditionalMaterial({ id: 8 }, true),
  )
  const see = ({ stop: { pickupProductsPage: page } }: typeof typed) => [
    page.newPickupOrderDetailsWithMultipleUnits?.[7]?.firstQuantity?.quantity,
    page.additionalMaterialsList?.[8]?.picked,
  ]
  expect(see(typed)).toEqual([3, false])
  const confirm = [confirmPickupOrderDetailsWithMultipleUnits(), confirmAdditionalMaterialList()]
  expect(see(reduceAll(typed, ...confirm))).toEqual([5, true])
  expect(see(reduceAll(typed, cleanPickupOrderDetailsWithMultipleUnits(), ...confirm))).toEqual([3, true])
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

test('a request that someone has decided already is attended; another failure is remembered', () => {
  const payload = {
    action: 'CANCEL_ONE_STOP',
    route: { id: 1 },
    driver: { id: 2 },
    status: 'PENDING',
  } as const
  const fail = (status: number) => act(REQUEST_APPROVAL.FAILED, { args: { payload }, error: { status } })
  expect(reduceAll(undefined, fail(409))).toMatchObject({ requestApprovalDetails: { isAttended: true } })
  expect(reduceAll(undefined, fail(409)).lastApprovalRequestType).toBeUndefined()
  expect(reduceAll(undefined, fail(500)).lastApprovalRequestType).toBe('CANCEL_ONE_STOP')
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
