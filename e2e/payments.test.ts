import { expect, test } from './driver'

test('money: two taps for cash, an amount corrected in its middle, and all of it brought back', async ({
  driver,
}) => {
  const { page, simulator } = driver
  const stop = await driver.visitOnly('La Puerta')
  const seesPayments = (...amounts: readonly string[]) =>
    expect(page.getByRole('table').filter({ visible: true }).locator('tbody td:nth-child(2)')).toHaveText(
      amounts,
    )

  await driver.tap('Edit')
  await driver.registerPayment()
  await seesPayments('$8,509.50')

  await driver.tap('Register Payments')
  const amount = page.getByLabel('Amount').filter({ visible: true }).first()
  await amount.press('ControlOrMeta+a')
  for (const digit of '350075') await amount.press(digit)
  await expect(amount).toHaveValue('3,500.75')
  for (let digit = 0; digit < 5; digit++) await amount.press('ArrowLeft')
  await amount.press('Backspace')
  await amount.press('2')
  await expect(amount).toHaveValue('3,200.75')
  await page.reload()

  await driver.addCheck('4711')
  await driver.tap('Register Payment')
  await seesPayments('$3,200.75', '$5,308.75')

  // Less is delivered than was paid for.
  await driver.tap(/^3900006/)
  await driver.button('Edit').last().click()
  await driver.tap(/−1/)
  await page.getByLabel('Reason').filter({ visible: true }).selectOption('Ordered too much')
  await driver.tap('Confirm')
  await driver.answer('Correct Payments')
  // The check is written, so it's the cash that is less.
  await driver.tap('Register Payment')
  await seesPayments('$2,712.75', '$5,308.75')
  await driver.tap('Deliver')
  await driver.tap('Leave')
  await driver.isOn('Stop List')

  // How the customer has paid can still be read.
  await driver.tap(/La Puerta/)
  await page.getByRole('tab', { name: 'Stop', exact: true }).click()
  await driver.tap('Order Summary')
  await driver.isOn('Deliver')
  await driver.sees(/^3900006/)
  await seesPayments('$2,712.75', '$5,308.75')
  await driver.tap('Previous')
  await driver.tap('Previous')

  await driver.tap('More')
  await driver.tap('Arrive at the Warehouse')
  await driver.isOn('Arriving at the Warehouse')
  await driver.tap('Complete Route')
  await driver.isOn('Financial Summary')
  await driver.tap(/^Cash/)
  await driver.sees('Returned value with a difference of $2,712.75')
  await page.getByLabel('Returned Value').pressSequentially('271275')
  await driver.tap('Complete Route')
  await driver.isOn('Load Route')
  expect(stop.orders[0]!.orderPayments).toMatchObject([
    { amount: 2712.75, paymentMethod: { key: 'CASH' } },
    { amount: 5308.75, documentKey: '4711' },
  ])
  const end = simulator.diary.find(({ call }) => call === 'completeRoute')
  expect(end?.body).toMatchObject({ amountReceived: 2712.75 })
})

test('a check: what is missing is one tap away, and the office gets it', async ({ driver }) => {
  driver.simulator.control.configure({ allowMultiplePaymentMethods: false })
  const stop = await driver.visitOnly('El Ancla')
  const tab = (name: string) => driver.page.getByRole('tab', { name, exact: true, selected: true })
  await driver.tap('Deliver')
  await expect(tab('Financial Summary')).toBeVisible()
  await driver.tap('Leave')
  await driver.isOn('Change Payment')
  await driver.tap('Check Information')
  await driver.fill('Check Number', '4711')
  await driver.answer('Save')
  await driver.tap('Register Payment')
  await driver.tap('Leave')
  await expect(() =>
    expect(stop.orders.map(({ orderPayments }) => orderPayments[0]?.documentKey)).toEqual([
      '4711',
      '4711',
      undefined,
    ]),
  ).toPass()
  expect(stop.actualDeparture).toBeDefined()
})
