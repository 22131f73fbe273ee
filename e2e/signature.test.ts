import { expect, test } from './driver'

const PHONE = { width: 360, height: 640 }
const WITH_KEYBOARD = { width: 360, height: 340 }

test('a new receiver signs while the keyboard is open, and the driver sees it at the stop', async ({
  driver,
}) => {
  const { page, simulator } = driver
  simulator.control.configure({ mandatorySignature: true })
  const stop = await driver.visitOnly('Duende')
  await driver.tap('Deliver')
  // It only leads to what is missing.
  await driver.tap('Leave')
  // What nobody confirmed isn't there the next time, when another customer may sign.
  await driver.sign()
  await expect(driver.button('Sign')).not.toHaveAttribute('data-disabled')
  await driver.tap('Previous')
  await driver.tap('Tap to sign')
  await expect(driver.button('Sign')).toHaveAttribute('data-disabled')
  await driver.tap('3 / 4')
  await driver.fill("Customer's Comment", 'Very kind')

  await page.getByLabel("Receiver's Name").selectOption('Add New Receiver')
  await page.setViewportSize(WITH_KEYBOARD)
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Job Title').fill('Night shift')
  await dialog.getByLabel("Receiver's Name").fill('Ana-María Fernández de la Torre')
  await driver.answer('OK')
  await driver.sign()
  await page.setViewportSize(PHONE)
  // The finger comes right from a quick last stroke.
  await driver.button('Sign').tap()

  await driver.sees('Ana-María Fernández de la Torre - Night shift')
  await expect(page.getByRole('img', { name: 'Signature' })).toBeVisible()
  await page.getByText('Verification Code').scrollIntoViewIfNeeded()
  await driver.tap('Leave')
  await expect
    .poll(() => stop.signature)
    .toMatchObject({
      name: 'Ana-María Fernández de la Torre - Night shift',
      rating: 3,
      comment: 'Very kind',
      hashCode: expect.stringMatching(/^[0-9a-f]{64}$/),
    })
})

test('a customer who has to sign may refuse to, also where nobody rates', async ({ driver }) => {
  const { page, simulator } = driver
  simulator.control.configure({ mandatorySignature: true, customersCanRateDelivery: false })
  const stop = await driver.visitOnly('Duende')
  await driver.tap('Deliver')
  await expect(driver.button('4 / 4')).toHaveCount(0)
  await driver.tap('No Signature')
  await page.getByRole('listitem').filter({ visible: true }).first().click()
  await driver.tap('Select')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  expect(stop).toMatchObject({ signatureReasonCode: { id: expect.any(Number) } })
})
