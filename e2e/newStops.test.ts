import { expect, test } from './driver'

test('adding a stop for a customer who was recorded a moment ago, and visiting one again', async ({
  driver,
}) => {
  const { page, simulator } = driver
  const [route] = simulator.data.routes
  const [, bar, ...others] = route!.stops
  for (const { id } of [route!.stops[0]!, ...others]) simulator.control.removeStop(id)
  await driver.logIn()
  await driver.loadRoute(/LOAD-1/)
  await driver.startRoute()

  await driver.tap('More')
  await driver.tap('New Location')
  await driver.isOn('Add Location')
  await driver.fill('Description', 'Kiosk at the bridge')
  await driver.tap('OK')
  await driver.sees('Fields in red are mandatory')
  await page.getByLabel('Organization').selectOption({ index: 1 })
  await page.getByLabel('Location Type').selectOption({ index: 1 })
  await page.getByText('Friday').click()
  await driver.tap('OK')
  await driver.isOn('Stop List')

  await driver.tap('Arrival')
  await driver.isOn('Deliver')
  await driver.tap('Deliver')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  await driver.tap('More')
  await driver.tap('Add Stop')
  await driver.isOn('Add Stop')
  await page.getByPlaceholder('Near Locations').click()
  await page.getByPlaceholder('Near Locations').fill('kiosk at')
  await driver.sees(/Kiosk at the bridge/)
  await driver.tap('Add Stop')
  await driver.isOn('Stop Types')
  await page.getByRole('button', { name: /DELIVERY/ }).click()
  await driver.tap('Select')
  await driver.sees(/Kiosk at the bridge/)
  expect(route!.stops.at(-1)).toMatchObject({ location: { description: 'Kiosk at the bridge' } })
  await driver.tap('Previous')
  await driver.isOn('Stop List')
  await page.getByRole('tab', { name: /Done/ }).click()
  await page.getByText(bar!.location!.description).filter({ visible: true }).first().click()
  await driver.tap('Clone Stop')
  await expect.poll(() => route!.stops.at(-1)?.key).toMatch(/^clone-/)
})

test('the server suggests a stop, and the driver chooses another one', async ({ driver }) => {
  const { page, simulator } = driver
  simulator.control.suggestNextStops(true)
  await driver.logIn()
  await driver.loadRoute(/LOAD-1/)
  await driver.startRoute()
  await driver.sees('Calculating the best route')
  await page.getByText('Your next stop will be').waitFor({ timeout: 15_000 })
  await driver.answer('Select other stop')
  await driver.isOn('Select your next stop')
  await driver.fill('Search...', 'Ancla')
  await driver.tap('Go')
  await driver.isOn('Stop List')
  await expect(page.getByRole('listitem').filter({ visible: true }).first()).toContainText('Ancla')
})
