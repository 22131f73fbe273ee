import { expect, test } from './driver'

test('what is missing on the truck at the end of the day is billed, and on paper', async ({ driver }) => {
  const { page, simulator } = driver
  simulator.control.configure({ allowDocumentsByDriver: true })
  await driver.visitOnly('Duende')
  await driver.tap('Deliver')
  await driver.tap('Leave')
  await driver.isOn('Stop List')

  await driver.tap('More')
  await driver.tap('Cargo Reconciliation')
  await driver.isOn('Cargo Reconciliation')
  await driver.tap('Adjust')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: '+1' }).first().click()
  await dialog.getByLabel('Difference').selectOption('Missing')
  await dialog.getByLabel('Reason').selectOption('Missing from the load')
  await driver.answer('Confirm')
  await driver.sees('Missing from the load')
  await driver.tap('Confirm')
  await driver.isOn('Reconciliation Summary')
  await driver.tap('Create Documents')
  await driver.answer('Confirm')
  await driver.isOn('Print Documents')
  await driver.sees('No documents were printed')

  await driver.tap('Print')
  await driver.answer('Confirm')
  await driver.tap('Printed')
  await driver.sees('All documents were printed')
  const billed = simulator.data.routes[0]!.stops.find(({ stopType }) => stopType?.type === 'CARGO_BILLING')
  await expect
    .poll(() => billed?.orders.flatMap(({ orderInvoices }) => orderInvoices))
    .toMatchObject([{ generatedFormId: 'L0000413' }])
  await driver.tap('Previous')
  await driver.isOn('Stop List')

  // One more customer is still served.
  const stop = simulator.control.addStop()
  await driver.tap('Arrival')
  await driver.isOn('Deliver')
  await driver.tap('Deliver')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  await expect.poll(() => stop.actualDeparture).toBeDefined()
})
