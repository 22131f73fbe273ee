import { expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { LineItemRecord } from '../../../server/records'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'
import { getItemsForStockReport, orderItemsToPrint } from './stockReport'

const CS = { id: 1, key: 'CS', preferredSize: 1 } as const
const PL = { id: 3, key: 'PL', preferredSize: 3 } as const
const UN = { id: 2, key: 'UN', preferredSize: 2 } as const

test('the lists for printing are in order of type and key', () => {
  const row = (id: number, type?: number, isAdditionalMaterial = false) => ({
    id,
    key: `000${id}`,
    skuType: type ? { id: type } : undefined,
    isAdditionalMaterial,
  })
  const rows = [row(10, 2), row(3, 1, true), row(9, 2), row(7), row(5, 1)]
  expect(orderItemsToPrint(rows).map(({ id }) => id)).toEqual([5, 9, 10, 7, 3])
})

test('the report says what is left, what broke, and in which units', () => {
  const line = (id: number, sku: object, sizes: Partial<LineItemRecord>) =>
    makeLineItem(id, { sku: { id, key: `0${id}`, description: `Drink ${id}`, ...sku }, ...sizes })
  const lineItems = [
    line(
      1,
      { baseUnit: UN, secondaryUnit: CS, secondaryQty: 12, tertiaryUnit: PL },
      { plannedSize1: 10, actualSize1: 3, plannedSize3: 2 },
    ),
    line(2, { baseUnit: CS }, { plannedSize1: 5, actualSize1: 0 }),
    line(
      3,
      { baseUnit: CS },
      { plannedSize1: 0, plannedPickupSize1: 5, actualPickupSize1: 5, damagedSize1: 2 },
    ),
  ]
  const route = reduceAll(
    undefined,
    load(makeRoute([makeStop(1, { orders: [makeOrder(10, { lineItems })] })], { date: '2024-05-10' })),
  )
  expect(getItemsForStockReport(stateWith({ route }))).toMatchObject({
    routeKey: 'R1',
    routeDate: '2024-05-10',
    intactSkuList: [
      { key: '01', desc: 'Drink 1', unid: '7 CS / 0 UN / 2 PL' },
      { key: '02', unid: '5 CS / 0 ' },
      { key: '03', unid: '3 CS / 0 ' },
    ],
    damagedSkuList: [{ key: '03', unid: '2 CS' }],
    notLoadedSkuList: [],
  })
})
