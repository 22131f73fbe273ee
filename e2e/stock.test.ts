import { expect, test } from './driver'

test('lending packaging and taking back what was lent before, with one thumb', async ({ driver }) => {
  const { page, simulator } = driver
  const [route] = simulator.data.routes
  const bar = route!.stops.find(({ location }) => location?.description.includes('Duende'))
  const [earlier] = route!.consignedSkus
  earlier!.location = bar!.location!
  await driver.visitOnly('Duende')
  await driver.tap('Deliver')

  await driver.sees('Leave')
  await driver.tap('More')
  await driver.tap('Packaging Loan')
  await driver.tap('Loan')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Unit +1' }).click()
  await dialog.getByLabel('Unit', { exact: true }).first().selectOption('Case')
  await dialog.getByRole('button', { name: 'Unit +1' }).click()
  await driver.answer('Confirm')
  await driver.tap('Delete: 1 Unit')
  await driver.tap('Select')
  await driver.tap('Confirm')

  await driver.sees('Leave')
  await page.getByRole('tab', { name: 'Loan Management' }).click()
  await driver.button('Edit Quantity').last().click()
  for (let crate = 0; crate < 4; crate++) await dialog.getByRole('button', { name: 'Unit +1' }).click()
  await page.reload()
  await driver.answer('Confirm')
  await driver.sees('$1,000.00')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  await expect.poll(() => earlier).toMatchObject({ actualSize1: 4, amountReceived: 1000 })
  expect(route!.consignedSkus.at(-1)).toMatchObject({
    actualSize1: 1,
    size1Alias: { key: 'CS' },
    size2Alias: undefined,
  })
})

test('what the truck should hold, and how it came about', async ({ driver }) => {
  const { page, simulator } = driver
  simulator.control.configure({ allowDocumentsByDriver: true })
  const [route] = simulator.data.routes
  for (const { id } of route!.stops.slice(2)) simulator.control.removeStop(id)
  await driver.logIn()
  await driver.loadRoute(/LOAD-1/)
  await driver.startRoute()
  await driver.tap('More')
  await driver.tap('Stock')
  await driver.isOn('Stock')
  await page.getByRole('searchbox').fill('lager 1 l')
  await page.getByRole('button', { name: /Lager 1 L/ }).click()
  await driver.sees('Initial')
  await page.getByRole('tab', { name: 'Damaged' }).click()
  await driver.sees('Nothing found')
  await page.getByRole('tab', { name: 'Missing' }).click()
  await driver.sees(/Stout/)
  await driver.tap('Print Preview')
  await driver.isOn('Print Stock Report')
})
