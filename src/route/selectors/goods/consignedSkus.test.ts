import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { ConsignedSkuRecord } from '../../../server/records'
import {
  addConsignedSkuToCart,
  createNewConsignedSkus,
  receivedConsignedSKU,
  selectConsignedSku,
  selectStop,
} from '../../actions'
import {
  getNewSelectedConsignedSku,
  getSelectedStopConsignedSkus,
  getSkusBeingConsignedCart,
} from '../../selectors'
import { load, makeRoute, makeStop, reduceAll } from '../../testRecords'

const market = { id: 501, key: 'C1' }
const crate = { id: 7, key: '0007', description: 'Crate' }
const cases = { id: 1, key: 'CS', preferredSize: 1 } as const
/** The customer has ten crates, worth 50. */
const loan = { id: 7, location: market, sku: crate, size1Alias: cases, plannedSize1: 10, amount: 50 }

const atStop = (...consignedSkus: ConsignedSkuRecord[]) =>
  reduceAll(
    undefined,
    load(makeRoute([makeStop(1, { location: market }), makeStop(2)], { consignedSkus })),
    selectStop({ id: 1, key: 'S1', location: market }),
  )

describe('what came back of a loan', () => {
  it.each([
    [0, '', 0],
    [4, 'EDITED', 20],
    [10, 'OK', 50],
  ])('%d of 10', (actualSize1, status, amountReceived) => {
    const route = reduceAll(atStop(loan), receivedConsignedSKU({ id: 7, actualSize1 }))
    expect(getSelectedStopConsignedSkus(stateWith({ route }))).toMatchObject([
      { id: 7, sku: { description: 'Crate' }, status, amountReceived },
    ])
  })
})

const lend = createNewConsignedSkus(1, {
  7: { id: 7, sku: crate, size1Alias: cases, plannedSize1: 2, actualSize1: 2, newRouteConsignedSku: true },
})

test('a new loan stands beside an earlier one with the same id', () => {
  const elsewhere = { ...loan, id: 8, location: { id: 502 } }
  const route = reduceAll(atStop(loan, elsewhere), lend)
  expect(getSelectedStopConsignedSkus(stateWith({ route })).map(({ status }) => status)).toEqual(['NEW', ''])
})

test('what was lent today is listed once after a reload', () => {
  const route = reduceAll(atStop({ ...loan, id: 90, newRouteConsignedSku: true, actualSize1: 2 }), lend)
  expect(getSelectedStopConsignedSkus(stateWith({ route }))).toMatchObject([{ id: 7, status: 'NEW' }])
})

test('the cart begins with what is lent already', () => {
  const route = reduceAll(atStop(loan), lend)
  expect(getSkusBeingConsignedCart(stateWith({ route }))).toMatchObject({
    7: { actualSize1: 2, size1Alias: cases, sku: { key: '0007' } },
  })
})

test('the SKU being edited is found in the cart, until another stop is selected', () => {
  const newLoan = { id: 7, sku: crate, location: 501 }
  const route = reduceAll(
    atStop(loan),
    addConsignedSkuToCart(newLoan, { actualSize1: 3 }),
    selectConsignedSku(newLoan, false),
  )
  expect(getNewSelectedConsignedSku(stateWith({ route }))).toMatchObject({ actualSize1: 3 })
  const left = reduceAll(route, selectStop({ id: 2, key: 'S2' }))
  expect(getNewSelectedConsignedSku(stateWith({ route: left }))).toEqual({})
})
