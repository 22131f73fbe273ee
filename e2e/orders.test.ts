import { expect, test } from './driver'

test('selling and counting what comes back, without a network and with a reload in the middle', async ({
  driver,
  context,
}) => {
  const { page } = driver
  const bar = await driver.visitOnly('Duende')
  await driver.tap('Deliver')

  await context.setOffline(true)
  await driver.fillNewOrder(/still water/, /Ice/)
  await driver.sees('$550.00')
  await page.waitForTimeout(500)
  await page.reload()
  await driver.isOn('New Order')
  await driver.sees('$550.00')
  await driver.tap('Confirm')

  await driver.sees('Leave')
  await driver.tap('More')
  await driver.tap('Pickup Items')
  const beer = page.getByRole('listitem').filter({ hasText: 'Empty beer', visible: true })
  await expect(beer.getByLabel('Case', { exact: true })).toHaveValue('8')
  await beer.getByRole('button', { name: 'Case −1' }).click()
  await driver.tap('Confirm')
  await driver.sees('Leave')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  await context.setOffline(false)

  await expect.poll(() => bar.actualDeparture).toBeTruthy()
  expect(bar.orders.slice(3)).toMatchObject([
    {
      lineItems: [
        { actualSize1: 1, totalPrice: 400 },
        { actualSize2: 1, totalPrice: 150 },
      ],
    },
    { lineItems: [{ actualSize1: 1 }] },
  ])
})
