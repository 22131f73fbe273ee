import { expect, test } from './driver'

test('a second tab waits until the first is closed, as both would write over the same work', async ({
  driver,
  context,
}) => {
  await driver.logIn()
  const second = await context.newPage()
  await second.goto(driver.simulator.origin)
  await expect(second.getByText(/another window/)).toBeVisible()
  await driver.page.close()
  await expect(second.getByRole('heading', { level: 1, name: 'Load Route' })).toBeVisible()
})

test('a start that fails says so, and can be tried again', async ({ driver }) => {
  const { page, simulator } = driver
  await page.route(/first-/, route => route.abort())
  await page.goto(simulator.origin)
  await driver.sees(/couldn't start/)
  await page.unroute(/first-/)
  await driver.tap('Try Again')
  await driver.isOn('Settings')
})
