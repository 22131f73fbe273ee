import { expect, test } from 'vitest'
import { stateWith } from '../../app/testState'
import { createNewConsignedSkus, selectStop, setSkuCartData } from '../../route/actions'
import { getConsignedSkuCart, getSkusBeingConsignedCart } from '../../route/selectors'
import { load, makeRoute, makeStop, reduceAll } from '../../route/testRecords'
import { takeOut } from './editLoan'

test('packaging isn’t lent any more once all its quantities are taken out', () => {
  const units = { id: 2, key: 'UN' }
  const loan = {
    id: 7,
    sku: { id: 7 },
    actualSize1: 3,
    plannedSize1: 3,
    size1Alias: units,
    actualSize2: 1,
    size2Alias: units,
  }
  const lent = reduceAll(
    undefined,
    load(makeRoute([makeStop(1)])),
    selectStop({ id: 1, key: 'S1' }),
    createNewConsignedSkus(1, { 7: loan }),
  )
  const opened = reduceAll(lent, setSkuCartData(getSkusBeingConsignedCart(stateWith({ route: lent }))))
  const cartOf = (route: typeof lent) => getConsignedSkuCart(stateWith({ route }))
  const once = reduceAll(opened, takeOut(cartOf(opened)[7] ?? loan, 1))
  expect(cartOf(once)).toMatchObject({ 7: { actualSize1: undefined, actualSize2: 1 } })
  expect(cartOf(reduceAll(once, takeOut(cartOf(once)[7] ?? loan, 2)))).toEqual({})
})
