import { expect, it } from 'vitest'
import { FAILURES } from '../simulator/failures'
import type { Stop } from '../simulator/records'
import { pushItem } from '../src/calls/queue/actions'
import { confirmOrder } from '../src/orders/confirmOrder'
import { typeSoldQuantity } from '../src/orders/typeQuantity'
import {
  arriveDestinationIfPossible,
  selectStop,
  setCurrentOrderClassId,
  syncRoute,
  UNDELIVER_STOP,
} from '../src/route/actions'
import { SLOTS } from '../src/route/rules/sizes'
import {
  getDamagedItemsForStock,
  getItemsForStockReport,
  getItemsRemainingOnEquipmentBySku,
  getPendingStops,
  getRawPlannedConsignedSkus,
  getSelectedStopConsignedSkus,
  getSelectedStopKeys,
  getShortDeliveredLineItemsGroupedBySku,
  intactItemsTabSelectors,
  loanPackagingPageSelectors,
} from '../src/route/selectors'
import type { RouteStockSnapshot } from '../src/server/operations/routeLifeCycle'
import { confirmLoans, confirmQuantities, editReturned, lend } from '../src/stock/loans/editLoan'
import { openLoanPage } from '../src/stock/loans/openLoanPage'
import { changeLoanSkuPopupData, pushNavigation } from '../src/ui/actions'
import { app, changePhone, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import {
  arriveAndLook,
  classNamed,
  deliver,
  drive,
  edit,
  isSent,
  leave,
  linesOf,
  logInToRoute,
  received,
  skuNamed,
} from './visit'

startEachTestAnew()

const unitNamed = (key: string) => {
  const unit = (simulator.data.lookups.SizeAlias ?? []).find(each => each.key === key)
  if (!unit) throw new Error(`No ${key}`)
  return unit
}

/** Three crates and some cases of them. Ten for 2,500 were lent here before, of which four come back. */
async function lendAndTakeBack(cases = 1) {
  const [crate] = app.read(loanPackagingPageSelectors.getFilteredItems)
  if (!crate) throw new Error('No packaging')
  app.send(openLoanPage, lend(crate))
  app.send(changeLoanSkuPopupData({ actualSize1: 3, size2Alias: unitNamed('CS'), actualSize2: cases }))
  app.send(confirmQuantities, confirmLoans)
  const earlier = app.read(getSelectedStopConsignedSkus).find(({ status }) => status !== 'NEW')
  if (!earlier) throw new Error('No loan')
  app.send(editReturned(earlier), changeLoanSkuPopupData({ actualSize1: 4 }), confirmQuantities)
  return { crate, earlier }
}

const LOANS = ['departStop', 'undeliverStop', 'addConsignedSku', 'resolveConsignedSku'] as const
const reported = () => received(...LOANS).map(({ call }) => call)

it('packaging that was lent and given back offline reaches the office once, with its value', async () => {
  await drive('Ancla', 'Palermo')
  await arriveAndLook()
  deliver()
  await until(isSent)
  app.phone.controls.setOnline(false)
  const { crate, earlier } = await lendAndTakeBack()
  leave()
  await until(() => app.page() === 'StopListPage')
  await app.services.saved()
  await startApp()
  await until(isSent)
  expect(reported()).toEqual(['departStop', 'addConsignedSku', 'resolveConsignedSku'])
  expect(route().consignedSkus.find(({ id }) => id === earlier.id)).toMatchObject({
    actualSize1: 4,
    amountReceived: 1000,
  })
  expect(route().consignedSkus.at(-1)).toMatchObject({
    sku: { id: crate.id },
    actualSize1: 3,
    size1Alias: { key: 'UN' },
    actualSize2: 1,
    size2Alias: { key: 'CS' },
    size3Alias: undefined,
  })
})

it('packaging is lent once, though the office refuses how the stop had ended', async () => {
  const [stop] = await drive('Ancla', 'Palermo')
  await arriveAndLook()
  await lendAndTakeBack()
  simulator.control.refuse('undeliverStop', FAILURES.conflict)
  app.send(({ state, now: actualDeparture }) => {
    const stopKeys = getSelectedStopKeys(state)
    const args = { routeId: route().id, stopKeys, actualDeparture, undeliverableCodeId: 1 }
    return pushItem('undeliverStop', args, UNDELIVER_STOP)
  })
  await until(isSent)
  await until(() => app.read(getPendingStops).some(({ key }) => key === stop.key))
  app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
  leave()
  await until(() => isSent() && stop.actualDeparture)
  expect(reported()).toEqual(['addConsignedSku', 'resolveConsignedSku', 'departStop'])
})

it('packaging that was lent is off the truck on each phone, also once the office knows of it', async () => {
  await drive('Ancla', 'Palermo')
  await arriveAndLook()
  deliver()
  await until(isSent)
  const { crate } = await lendAndTakeBack(0)
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  const left = () => app.read(getItemsRemainingOnEquipmentBySku).find(({ id }) => id === crate.id)
  const isKnown = () =>
    Object.values(app.read(getRawPlannedConsignedSkus)).some(loan => loan.newRouteConsignedSku)
  expect(left()?.plannedSize1).toBe(1)
  app.send(syncRoute())
  await until(isKnown)
  expect(left()?.plannedSize1).toBe(1)
  await changePhone()
  await logInToRoute()
  expect(left()?.plannedSize1).toBe(1)
})

const done = async (stop: Stop) => {
  leave()
  await until(() => app.page() === 'StopListPage' && isSent() && stop.actualDeparture)
}

/**
 * The bar is visited twice. Cases hold 12 bottles of what comes in glass, and 6 of Costa Cola:
 *
 *                planned      delivered           left
 * Lager          8 cases      6                   2 cases
 * Keg            2            0, then 1 is sold   1
 * Ice            6, 10 more   0                   16
 * Costa Cola     4 cases, 3   3 cases, 5          1 case less 2 bottles: 4 bottles
 * Grapefruit     3 cases      2                   1 case, which was never loaded
 * Empty beer     7 cases back, 2 of them broken   5 × 12 and, for the lager, 6 × 12: 132 bottles
 * Empty cola     3 cases back                     3 × 12 and, for 9 cases in glass, 9 × 12: 144 bottles
 * Crates         2 are left, those of the lager, and 6 are used: by the lager and by both kinds of empties. Only the
 *                office reads of fewer than none
 */
async function sellAllDay() {
  const [bar, corner, again] = (await drive('Duende', 'La Puerta')) as readonly Stop[]
  if (!bar || !corner || !again) throw new Error('No stops')
  const [lager, , keg, ice, emptyBeer] = linesOf(bar)
  const [cola, grapefruit] = linesOf(corner)

  await arriveAndLook()
  edit(lager, { quantity1: 6 })
  edit(keg, { quantity2: 0 })
  edit(ice, { quantity2: 0 })
  edit(emptyBeer, { quantity1: 7, damaged1: 2 })
  deliver()
  await until(isSent)
  await lendAndTakeBack()
  await done(bar)

  await arriveAndLook()
  edit(cola, { quantity1: 3, quantity2: 5 })
  edit(grapefruit, { quantity1: 2 })
  deliver()
  await until(isSent)
  app.send(pushNavigation('AddOrderPage'), setCurrentOrderClassId(classNamed('SALE')))
  const kegId = skuNamed('Lager keg').id
  await until(() => app.read(getShortDeliveredLineItemsGroupedBySku).some(({ id }) => id === kegId))
  app.send(typeSoldQuantity(kegId, 'firstQuantity', 1), confirmOrder)
  await until(() => isSent() && corner.orders.length === 2)
  await done(corner)

  await arriveAndLook()
  await done(again)
}

type Quantity = readonly [quantity?: number, unit?: { readonly id?: number }]
/** By product, such as "2 CS 4 UN". */
const toTable = <Row>(
  rows: readonly Row[],
  idOf: (row: Row) => number,
  quantitiesOf: (row: Row) => Quantity[],
) =>
  Object.fromEntries(
    rows.map(row => {
      const { description = '' } = simulator.data.skus.find(({ id }) => id === idOf(row)) ?? {}
      const keyOf = (unit: Quantity[1]) =>
        simulator.data.lookups.SizeAlias?.find(({ id }) => id === unit?.id)?.key
      const text = quantitiesOf(row).flatMap(([size, unit]) => (size ? `${size} ${keyOf(unit)}` : []))
      return [description, text.join(' ')]
    }),
  )

it('the stock of a day is what was worked out by hand, on the page, at the office and on paper', async () => {
  const stopAt = (name: string) => route().stops.find(({ location }) => location?.description.includes(name))
  const bar = stopAt('Duende')
  for (const record of [route().consignedSkus[0], stopAt('Tango')])
    Object.assign(record ?? {}, { location: bar?.location })
  const sku = skuNamed('Grapefruit')
  route().notLoadedSkus = [{ id: 1, sku, quantity: 1, sizeAlias: unitNamed('CS') }]
  await sellAllDay()
  // In the evening broken empties count too, and all are in the units in which they came.
  const inTheEvening = {
    'Cerro Alto Lager 1 L returnable': '2 CS',
    'Cerro Alto Lager keg 30 L': '1 UN',
    'Costa Cola 2.25 L': '4 UN',
    'Ice cubes 5 kg': '16 UN',
    'Serrana still water 600 ml': '5 CS',
    'Empty beer bottle 1 L': '7 CS 72 UN',
    'Empty cola bottle 1 L': '3 CS 108 UN',
  }
  const getRemaining = () =>
    toTable(
      app.read(getItemsRemainingOnEquipmentBySku),
      ({ id }) => id,
      item => SLOTS.map(slot => [item[`plannedSize${slot}`], item[`size${slot}AliasConfig`]]),
    )
  expect(getRemaining()).toEqual(inTheEvening)
  await changePhone()
  await logInToRoute()
  expect(getRemaining()).toEqual(inTheEvening)

  app.send(arriveDestinationIfPossible())
  await until(() => route().status === 'ARRIVED_ORIGIN')

  // Loans change nothing.
  const everywhere = {
    'Cerro Alto Lager 1 L returnable': '2 CS',
    'Cerro Alto Lager keg 30 L': '1 UN',
    'Costa Cola 2.25 L': '4 UN',
    'Costa Cola 1 L returnable': '',
    'Prado Viejo Tannat 750 ml': '',
    'Serrana sparkling water 1.5 L': '',
    'Empty beer bottle 1 L': '2 CS 108 UN',
    'Empty cola bottle 1 L': '2 CS 120 UN',
  }
  const onPage = toTable(
    app.read(intactItemsTabSelectors.getFilteredItems),
    ({ id }) => id,
    entry => [
      [entry.stockSize1, entry.size1AliasConfig],
      [entry.stockSize2, entry.size2AliasConfig],
      [entry.stockSize3, entry.size3AliasConfig],
    ],
  )
  expect(onPage).toEqual({
    ...everywhere,
    'Costa Grapefruit 1.5 L': '',
    'Ice cubes 5 kg': '16 UN',
    'Serrana still water 600 ml': '5 CS',
  })

  const stocks = route().stocks as readonly RouteStockSnapshot[]
  expect(stocks).toMatchObject([
    { snapshotDate: route().actualArrival, transport: { id: bar?.transport?.id } },
  ])
  const atOffice = toTable(
    stocks[0]?.routeStockSnapshotItems ?? [],
    item => item.sku.id,
    item => [
      [item.size1, item.size1AliasConfig],
      [item.size2, item.size2AliasConfig],
      [item.size3, item.size3AliasConfig],
    ],
  )
  expect(atOffice).toEqual({
    ...everywhere,
    'Crate for 12 bottles': '-4 UN',
    'Costa Grapefruit 1.5 L': '1 CS',
    'Ice cubes 5 kg': '6 UN',
    'Serrana still water 600 ml': '',
  })

  const { intactSkuList, damagedSkuList, notLoadedSkuList } = app.read(getItemsForStockReport)
  const print = (rows: typeof intactSkuList) => rows.map(({ desc, unid }) => `${desc}: ${unid}`)
  expect(print(intactSkuList)).toEqual([
    'Cerro Alto Lager 1 L returnable: 2 CS / 0 UN',
    'Cerro Alto Lager keg 30 L: 1 UN',
    'Costa Cola 2.25 L: 0 CS / 4 UN',
    'Empty beer bottle 1 L: 2 CS / 108 UN',
    'Empty cola bottle 1 L: 2 CS / 120 UN',
    'Serrana still water 600 ml: 5 CS / 0 UN',
    'Ice cubes 5 kg: 16 UN',
  ])
  expect(print(damagedSkuList)).toEqual(['Empty beer bottle 1 L: 2 CS / 0 UN'])
  expect(print(notLoadedSkuList)).toEqual(['Costa Grapefruit 1.5 L: 1 CS'])
})

it('broken goods are damaged on each phone, also where the driver has left without a word', async () => {
  await drive('Brasil', 'Blanqueada')
  await arriveAndLook()
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  await changePhone()
  await logInToRoute()
  expect(app.read(getDamagedItemsForStock)).toMatchObject([
    { id: skuNamed('Costa Cola 2.25').id, damagedSize1: 2 },
  ])
})
