import { describe, expect, it } from 'vitest'
import { FAILURES } from '../simulator/failures'
import { hasPendingRequests, isPending } from '../src/calls/connectivity/selectors'
import { generateInvoiceBill } from '../src/documents/invoices/selectors'
import { confirmOrder } from '../src/orders/confirmOrder'
import { confirmPickups } from '../src/orders/confirmPickups'
import { typeSoldQuantity } from '../src/orders/typeQuantity'
import {
  changePickupOrderDetailsWithMultipleUnits,
  changeSelectedAdditionalMaterial,
  confirmAdditionalMaterialList,
  deliveryDetailActions,
  selectStop,
} from '../src/route/actions'
import {
  getDocumentBillingAppliedRules,
  getItemsRemainingOnEquipmentBySku,
  getNewOrderPrice,
  getNewPickupOrderDetailsWithMultipleUnits,
  getPendingStops,
  getSelectedStop,
  getSelectedStopOrders,
  getSelectedStopPaymentRows,
  getShoppingCartTotal,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
} from '../src/route/selectors'
import { getReportBillingAppliedRules } from '../src/route/selectors/orders/appliedBillingRules'
import { setFeatureToggles } from '../src/session/featureToggle/actions'
import { groupActions } from '../src/stopService/pages/items/rowActions'
import { getRowEntity } from '../src/stopService/pages/items/rowEntity'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { popNavigation, pushNavigation } from '../src/ui/actions'
import { app, changePhone, logIn, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import {
  arriveAndLook,
  deliver,
  drive,
  edit,
  isSent,
  leave,
  linesOf,
  openNewOrder,
  received,
  sellByWeight,
  skuNamed,
  typeWater,
} from './visit'

startEachTestAnew()

const EVENTS = ['addOrder', 'sendLineItemList', 'sendOrderList', 'departStop'] as const
const callsSince = (begin: number) =>
  received(...EVENTS)
    .slice(begin)
    .map(({ call }) => call)

/** The app dies without a network, and the next one finds it again. */
async function dieOffline() {
  await app.services.saved()
  await startApp()
  await until(isSent)
}

describe('a new order', () => {
  it.each<[string, boolean, number, number]>([
    ['in cases, at their price', false, 800, 800],
    ['in cases and bottles, with the tax on top', true, 1000, 1220],
  ])('made offline is known before the stop is left: %s', async (_, inAllUnits, withoutTax, total) => {
    Object.assign(simulator.data.lookups.DeliverySkuAvailability?.[0] ?? {}, {
      allowRouteChildSku: inAllUnits,
    })
    const [stop] = await drive('Duende', 'La Puerta')
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    await arriveAndLook()
    await until(isSent)
    app.phone.controls.setOnline(false)
    await openNewOrder()
    typeWater(2, 6)
    expect([app.read(getShoppingCartTotal), app.read(getNewOrderPrice)]).toEqual([withoutTax, total])
    app.send(confirmOrder)
    await until(() => app.page() === 'StopArrivalItemDetailsPage')
    // The paper asks for what the driver takes.
    expect(app.read(generateInvoiceBill).map(({ data }) => data.billTotal)).toEqual([total.toFixed(2)])
    leave()
    await until(() => app.page() === 'StopListPage')
    await dieOffline()
    expect(callsSince(0)).toEqual([
      'addOrder',
      'sendLineItemList',
      'sendOrderList',
      'sendLineItemList',
      'departStop',
    ])
    expect(stop.orders).toHaveLength(4)
    expect(stop.orders.at(-1)).toMatchObject({
      newOrder: true,
      lineItems: [
        { sku: { description: skuNamed('still water').description }, actualSize1: 2, totalPrice: total },
      ],
    })
  })

  it('left by mistake still holds its quantities', async () => {
    await drive('Duende', 'La Puerta')
    await arriveAndLook()
    await openNewOrder()
    typeWater(2)
    app.send(popNavigation())
    expect(app.read(getShoppingCartTotal)).toBe(800)
    await openNewOrder()
    expect(app.read(getShoppingCartTotal)).toBe(800)
    app.send(confirmOrder)
    await openNewOrder()
    expect(app.read(getShoppingCartTotal)).toBe(0)
  })

  it('is made while the one before is on its way', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    simulator.control.delay('addOrder', 1000)
    for (const cases of [1, 2]) {
      await openNewOrder()
      typeWater(cases)
      app.send(confirmOrder, confirmOrder)
      await until(() => app.read(state => isPending(state, 'addOrder')))
    }
    await until(isSent)
    expect(linesOf({ ...stop, orders: stop.orders.slice(3) })).toMatchObject([
      { actualSize1: 1 },
      { actualSize1: 2 },
    ])
  })

  it('without keys is made by the server, and what was typed stays until it is', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    app.send(setFeatureToggles({ orderWithKey: false }))
    await arriveAndLook()
    await openNewOrder()
    typeWater(2)
    simulator.control.refuse('addOrder', FAILURES['server error'])
    app.send(confirmOrder)
    await until(() => simulator.received.some(({ call, status }) => call === 'addOrder' && status !== 200))
    await until(() => !app.read(hasPendingRequests))
    expect([app.page(), app.read(getShoppingCartTotal)]).toEqual(['AddOrderPage', 800])
    app.send(confirmOrder, confirmOrder)
    await until(() => app.page() !== 'AddOrderPage' && isSent())
    expect(app.read(getShoppingCartTotal)).toBe(0)
    expect(stop.orders.slice(3)).toMatchObject([{ lineItems: [{ actualSize1: 2, totalPrice: 800 }] }])
    expect(app.read(getSelectedStop).actualSize1).toBe(8 + 5 + 2)
  })

  it.each([
    ['CREDIT', 3],
    ['DEBIT', 4],
  ])('above the limit of the customer is made unless it counts as %s', async (consolidation, orders) => {
    const rules = simulator.data.lookups.BillingAppliedRule as { billingAppliedRuleType: string }[]
    for (const rule of rules)
      if (rule.billingAppliedRuleType === 'REPORT') Object.assign(rule, { consolidation })
    Object.assign(route().stops[1]?.location ?? {}, { creditLimit: 799 })
    const [stop] = await drive('Duende', 'La Puerta')
    await until(() => app.read(getReportBillingAppliedRules).length > 0)
    await arriveAndLook()
    await openNewOrder()
    typeWater(2)
    app.send(confirmOrder)
    await until(() => isSent() && stop.orders.length === orders)
    expect(app.read(getShoppingCartTotal)).toBe(consolidation === 'CREDIT' ? 800 : 0)
  })

  it('is no reason to take the rest for refused after a new login on another phone', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    await openNewOrder()
    typeWater(2)
    app.send(confirmOrder)
    await until(() => stop.orders.length === 4 && isSent())
    await changePhone()
    await logIn(app, simulator)
    await until(() => app.read(getPendingStops).length > 0)
    app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
    await until(() => app.read(getSelectedStop).actualSize1 === 8 + 5 + 2)
  })
})

it('what was sold counts in the evening as it was corrected, also where whole orders are checked', async () => {
  simulator.control.configure({ detailLevel: 'ORDER' })
  await drive('La Puerta')
  await arriveAndLook()
  const before = app.read(getTotalAmount)
  await openNewOrder()
  typeWater(3)
  app.send(confirmOrder)
  await until(() => app.read(getTotalAmount) > before && isSent())
  edit(app.read(getSelectedStopOrders).at(-1), { quantity1: 5 })
  expect(app.read(getSelectedStopPaymentRows).at(-1)).toMatchObject({ key: 'new-orders', total: 5 * 400 })
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(app.read(getTotalAmount)).toBe(before + 5 * 400)
})

it('broken goods are told as such, also where whole orders are checked', async () => {
  simulator.control.configure({ detailLevel: 'ORDER' })
  const [stop] = await drive('Brasil')
  await arriveAndLook()
  deliver()
  await until(isSent)
  expect(stop.orders.at(-1)).toMatchObject({ actualPickupSize1: 2, damagedSize1: 2 })
})

it('a new order can be deleted, and the driver reads why when it cannot', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  await arriveAndLook()
  const planned = app.read(getTotalAmountOfSelectedStop)
  await openNewOrder()
  typeWater(2)
  app.send(confirmOrder)
  await until(() => stop.orders.length === 4 && isSent())
  app.send(deliveryDetailActions.startItemChecking())
  const findGroup = () =>
    app.read(deliveryDetailSelectors.getGroups).filter(row => getRowEntity(row).newOrder)
  await until(() => findGroup().length > 0)
  const groups = findGroup()
  const tapDelete = async () => {
    const [remove] = groupActions.filter(({ key }) => key === 'delete')
    app.send(groups.map(group => remove?.tap({ group }) ?? []))
    await until(() => !app.read(hasPendingRequests))
    return app.read(({ notification }) => notification.notice?.props)
  }
  simulator.control.refuse('deleteOrder', FAILURES['server error'])
  expect(await tapDelete()).toMatchObject({ id: 'driver.new.order.notDeleted' })
  expect(app.read(getSelectedStopOrders)).toHaveLength(4)
  // The answer is lost, and the second try finds nothing to delete.
  simulator.control.loseAnswer('deleteOrder')
  await tapDelete()
  await tapDelete()
  expect([stop.orders.length, app.read(getSelectedStopOrders).length]).toEqual([3, 3])
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(planned)
})

it.each([true, false])(
  'pickups that came otherwise than expected are told once, before the stop is left (with keys: %s)',
  async withKeys => {
    const [stop] = await drive('Duende', 'La Puerta')
    app.send(setFeatureToggles({ orderWithKey: withKeys }))
    await arriveAndLook()
    const [beer, crate, ice] = [skuNamed('Empty beer'), skuNamed('Crate'), skuNamed('Ice')]
    const rowOf = ({ id }: { id: number }) =>
      app.read(getNewPickupOrderDetailsWithMultipleUnits).find(row => row.id === id)
    app.send(pushNavigation('PickupProductsPage'))
    // Eight cases of beer bring as many of bottles.
    await until(() => rowOf(beer)?.firstQuantity === 8)
    app.send(
      changeSelectedAdditionalMaterial(crate, true),
      changeSelectedAdditionalMaterial(ice, true),
      confirmAdditionalMaterialList(),
      changePickupOrderDetailsWithMultipleUnits(beer.id, 'firstQuantity', 7),
      changePickupOrderDetailsWithMultipleUnits(beer.id, 'secondQuantity', 11),
      changePickupOrderDetailsWithMultipleUnits(crate.id, 'firstQuantity', 3),
      // Some of a sack: what is weighed has decimals.
      changePickupOrderDetailsWithMultipleUnits(ice.id, 'firstQuantity', 0.75),
      confirmPickups,
    )
    deliver()
    await until(isSent)
    const begin = received(...EVENTS).length
    app.phone.controls.setOnline(false)
    leave()
    await until(() => app.page() === 'StopListPage')
    await dieOffline()
    const quantities = ['sendLineItemList', 'sendOrderList']
    expect(callsSince(begin)).toEqual(
      withKeys
        ? ['addOrder', ...quantities, 'addOrder', ...quantities, 'departStop']
        : // The server has to name the orders first.
          ['addOrder', 'addOrder', 'departStop', ...quantities, ...quantities],
    )
    expect(stop.orders.slice(3)).toMatchObject([
      {
        lineItems: [
          { sku: { id: crate.id }, actualPickupSize1: 0, actualPickupSize2: 3 },
          { sku: { id: ice.id }, actualPickupSize1: 0, actualPickupSize2: 0.75 },
        ],
      },
      { lineItems: [{ sku: { id: beer.id }, actualSize1: 0, actualSize2: 1 }] },
    ])
  },
)

it('cases and kilos in one order are told apart, whether they are sold or picked up', async () => {
  sellByWeight()
  simulator.control.configure({ detailLevel: 'ORDER' })
  const [ice, beer] = [skuNamed('Ice'), skuNamed('Empty beer')]
  for (const material of route().additionalMaterials)
    if (material.sku === ice) Object.assign(material, { sizeAlias: ice.baseUnit })
  const [stop] = await drive('La Puerta')
  await arriveAndLook()
  await openNewOrder()
  typeWater(2)
  app.send(typeSoldQuantity(ice.id, 'firstQuantity', 1.5), confirmOrder)
  await until(() => stop.orders.length === 2 && isSent())
  app.send(
    changeSelectedAdditionalMaterial(beer, true),
    changeSelectedAdditionalMaterial(ice, true),
    confirmAdditionalMaterialList(),
    changePickupOrderDetailsWithMultipleUnits(beer.id, 'firstQuantity', 3),
    changePickupOrderDetailsWithMultipleUnits(ice.id, 'firstQuantity', 0.75),
    confirmPickups,
  )
  leave()
  await until(() => stop.actualDeparture && isSent())
  expect(stop.orders.slice(1)).toMatchObject([
    { lineItems: [{ actualSize1: 2 }, { sku: { id: ice.id }, actualSize1: 1.5 }] },
    { lineItems: [{ actualPickupSize1: 3 }, { sku: { id: ice.id }, actualPickupSize1: 0.75 }] },
  ])
  expect(app.read(getItemsRemainingOnEquipmentBySku).find(({ id }) => id === ice.id)).toMatchObject({
    plannedSize1: 10 - 1.5 + 0.75,
    size1AliasConfig: { key: 'KG' },
  })
})
