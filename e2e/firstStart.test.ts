import { expect, test } from './driver'

test('a new phone: settings, tour and login, and a reload at any moment', async ({ driver, context }) => {
  const { page, simulator } = driver
  await page.goto(simulator.origin)
  await driver.isOn('Settings')

  await driver.fill('Server', 'http://localhost:1/nobody')
  await driver.tap('Save')
  await driver.sees(/Unable to check this server/)

  await driver.fill('Server', simulator.url)
  await driver.tap('Save')
  await driver.sees('1 of 4')
  await page.reload()
  await driver.sees('1 of 4')
  await driver.tap('Got it!')
  await driver.sees('Take the tour later?')
  await page.reload()
  await driver.answer('Quit Tour')

  await driver.fill('User Name', 'lucia')
  await driver.fill('Password', 'wrong')
  await driver.tap('Login')
  await driver.sees(/Login unsuccessful/)
  await driver.fill('Password', 'Camion-12')
  await driver.tap('Login')
  await driver.isOn('Load Route')

  // The browser keeps the app's files, so that it opens without a network.
  await page.waitForFunction(async () => (await caches.keys()).length > 0)
  await context.setOffline(true)
  await page.reload()
  await driver.isOn('Load Route')
})

test('a set-up code brings a new phone to its truck at a tap', async ({ driver }) => {
  const { page, simulator } = driver
  const code = {
    server: simulator.url,
    login: 'lucia',
    password: 'Camion-12',
    equipment: 'TRUCK-1',
    auto: true,
  }
  await page.goto(simulator.origin)
  await driver.tap('Phone')
  await page.getByPlaceholder('Text of a code').fill(JSON.stringify(code))
  await driver.tap('Scan next')
  await driver.tap('Close')

  await driver.tap('Scan items')
  await driver.isOn('Load Route')
  await expect(page.getByLabel('Equipment Key')).toHaveValue('TRUCK-1')
})
