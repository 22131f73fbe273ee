import { expect, it } from 'vitest'
import { confirmOrder } from '../src/orders/confirmOrder'
import { getSelectedStopOrders, getTotalAmount, getTotalAmountOfSelectedStop } from '../src/route/selectors'
import { app, changePhone, simulator, startEachTestAnew, until } from './driverApp'
import { countingEvents, events, isPaidNow, letHappen, planVisit, priceOf, sum } from './reckoning'
import { chooseSeeds, createDice } from './seeds'
import {
  arrive,
  followApp,
  hasRows,
  isSettled,
  leave,
  logInToRoute,
  openNewOrder,
  skuNamed,
  typeWater,
} from './visit'

// Phone, office and a second phone may agree on a wrong price. So what a customer owes is reckoned here once more, by
// the plan and what the driver says alone. Each visit follows from its seed: `VISITS=1000` tries so many new ones, and
// `SEED=123` repeats one.

startEachTestAnew()

it.each(chooseSeeds(9, process.env.VISITS))('a customer pays for what they got: visit %s', async seed => {
  const dice = createDice(seed)
  const detailLevel = ['LINEITEM', 'ORDER', 'STOP'][seed % 3]
  simulator.control.configure({ detailLevel })
  const goods = planVisit(dice, detailLevel)
  await logInToRoute()
  arrive()

  const happened = [detailLevel]
  const expectPrice = (price: number, of = goods, sold = 0) =>
    expect(price, happened.join(', ')).toBeCloseTo(sum(of.map(priceOf)) + sold)
  // A stop that's known only as a whole has nothing to count.
  const isCounted = detailLevel !== 'STOP'
  const possible = isCounted ? { ...events, ...countingEvents } : events
  const isReady = () => isSettled() && (hasRows() || !isCounted)
  await until(isReady)
  expectPrice(app.read(getTotalAmountOfSelectedStop))
  for (let step = 0; step < 5; step++) {
    happened.push(await letHappen(possible, dice, goods, isReady))
    expectPrice(app.read(getTotalAmountOfSelectedStop))
  }

  // A case of water from the truck.
  const sold = simulator.data.skuPrices.find(({ sku }) => sku === skuNamed('still water'))?.price
  await openNewOrder()
  typeWater(1)
  app.send(confirmOrder)
  await until(() => app.read(getSelectedStopOrders).some(({ newOrder }) => newOrder) && isSettled())
  followApp()
  leave()
  await until(() => app.page() === 'StopListPage' && isSettled())
  const paid = goods.filter(each => isPaidNow(each, goods))
  expectPrice(app.read(getTotalAmount), paid, sold)
  await changePhone()
  await logInToRoute()
  await until(isSettled)
  expectPrice(app.read(getTotalAmount), paid, sold)
})
