import type { Order } from '../simulator/records'
import { expect, test } from './driver'

test('all is on paper: a credit note for what is missing, and the stock at the end of the day', async ({
  driver,
}) => {
  const { page, simulator } = driver
  simulator.control.configure({ allowDocumentsByDriver: true, confirmDeliveriesBeforeDepart: true })
  const [route] = simulator.data.routes
  const stop = route!.stops.find(({ location }) => location?.description.includes('Duende'))!
  for (const { id } of route!.stops.filter(other => other !== stop)) simulator.control.removeStop(id)
  const name = '<b onclick="alert(1)">Duende</b>'
  Object.assign(stop.location!, { description: name })

  await driver.logIn()
  await driver.loadRoute(/LOAD-1/, /LOAD-2/)
  await driver.startRoute()
  await driver.tap('Arrival')
  await driver.isOn('Deliver')
  await driver.tap('Edit')
  await driver.tap('Refuse')
  await driver.tap('Broken')
  await driver.tap('Select')
  for (const { number } of stop.orders.slice(1)) await driver.tap(String(number))
  await driver.tap('Deliver')
  await driver.tap('Leave')
  await driver.answer('View Documents')
  await driver.sees('No documents were printed')
  // Whatever a customer is called, it's text.
  await expect(page.frameLocator('[title="Credit note"]').getByText(name)).toBeVisible()

  await driver.tap('Print')
  for (const [way, answer] of [
    ['Not installed', 'Install the VL Printer app to print documents'],
    ['Failed', 'No connection to the printer'],
    ['Printed', 'All documents were printed'],
  ] as const) {
    await driver.answer('Confirm')
    await driver.tap(way)
    await driver.sees(answer)
  }

  // The office adds goods to the order that is on paper.
  const [{ lineItems }] = stop.orders as [Order]
  const ids = { id: simulator.data.nextId('lineItem'), key: 'added', lineItemID: 'added' }
  lineItems.push({ ...lineItems[0]!, ...ids })
  simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)

  await driver.tap('Send by Email')
  await driver.fill('Email', 'ana@duende.example')
  await driver.answer('Send')
  await driver.sees('Emailed')

  await driver.tap('Previous')
  await driver.tap('Delivered Products')
  await driver.tap('3900003 ✎')
  await driver.tap('Deliver')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  await expect.poll(() => stop.actualDeparture).toBeDefined()
  expect(stop.orders.flatMap(({ orderInvoices }) => orderInvoices)).toMatchObject([
    { printedFormId: '00001', generatedFormId: 'L0000413' },
  ])
  expect(simulator.data.submissions.emails).toMatchObject([{ to: ['ana@duende.example'] }])

  await driver.tap('More')
  await driver.tap('Print reports')
  await expect(page.frameLocator('[title="Document Report"]').getByText('L0000413')).toBeVisible()
  await driver.tap('Previous')
  await driver.tap('More')
  await driver.tap('Arrive at the Warehouse')
  await driver.tap('Complete Route')
  await driver.isOn('Financial Summary')
  await driver.tap('Complete Route')
  await driver.answer('Print')
  await driver.tap('Printed')
  await driver.isOn('Load Route')
})

test('a customer who was given up by mistake gets the goods, and no credit note', async ({ driver }) => {
  driver.simulator.control.configure({ allowDocumentsByDriver: true })
  await driver.visitOnly('La Puerta')
  await driver.tap('Previous')
  await driver.tap('More')
  await driver.tap('Undeliverable')
  await driver.tap('Nobody there')
  await driver.tap('Select')
  await driver.answer('Cancel')
  await driver.tap('View Documents')
  await driver.sees('No documents were printed')
  await driver.tap('Previous')
  await driver.tap('Clone Stop')
  await driver.tap('Arrive')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  const [, second] = driver.simulator.data.routes[0]!.stops
  await expect.poll(() => second?.actualDeparture).toBeDefined()
  expect(second?.orders.flatMap(({ orderInvoices }) => orderInvoices)).toEqual([])
})

test('of customers who are served together it is plain whose papers are missing', async ({ driver }) => {
  const { page, simulator } = driver
  simulator.control.configure({ allowDocumentsByDriver: true })
  const rules = simulator.data.lookups.BillingAppliedRule as { filter: string }[]
  const note = { filter: '!isNewOrder', consolidation: 'DEBIT' }
  Object.assign(rules.find(({ filter }) => filter.includes('isCancelled')) ?? {}, note)
  await driver.logIn()
  await driver.loadRoute(/LOAD-1/)
  await driver.startRoute()
  await driver.chooseStops(2)
  await driver.tap('Bulk Arrival')
  await driver.tap('Arrive All')
  await driver.tap('Depart from all')
  await driver.sees('Some documents of this stop have not been printed or sent yet.')
  await expect(page.getByText('Trébol').filter({ visible: true }).first()).toBeInViewport()
})
