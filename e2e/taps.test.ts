import { FAILURES } from '../simulator/failures'
import type { SimulatedPhone } from '../src/platform/phone/simulated/simulatedPhone'
import { expect, test } from './driver'

test('a hasty tap changes nothing on the next page, and the way back is never blocked', async ({
  driver,
}) => {
  const { page, simulator } = driver
  await driver.logIn()
  await driver.loadRoute(/LOAD-1/)
  await driver.startRoute()

  simulator.control.refuse('login', FAILURES['wrong password'], 99)
  simulator.control.delay('arriveStop', 8000)
  simulator.control.refuse('arriveStop', FAILURES['lost session'], 99)
  const { x, y, width, height } = (await driver.button('Arrival').first().boundingBox())!
  // A page that has just appeared takes no taps.
  await page.waitForTimeout(500)
  const first = Date.now()
  for (const pause of [230, 400, 0]) {
    // On a busy machine the last one may come so late that it counts.
    if (Date.now() > first + 900) break
    await page.touchscreen.tap(x + width - 20, y + height / 2)
    await page.waitForTimeout(pause)
  }
  await driver.isOn('Deliver')
  await expect(page.locator('[data-status="ok"]')).toHaveCount(0)

  // The session is lost while a dialog of the page is open.
  await driver.tap(/Group/)
  await driver.isOn('Login')
  const pressBack = () =>
    page.evaluate(() =>
      (globalThis as unknown as { simulatedPhone: SimulatedPhone }).simulatedPhone.controls.pressBack(),
    )
  await pressBack()
  await expect(page.getByRole('dialog')).toBeVisible()
  await pressBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await driver.isOn('Deliver')
})

test('a second tap on a main button does not hit the next one, and nobody else has to wait', async ({
  driver,
}) => {
  const { page, simulator } = driver
  const { key } = await driver.visitOnly('Puerta')
  const { x, y, width, height } = (await driver.button('Deliver').boundingBox())!
  /** Late enough for any page that has just appeared. */
  const tapThere = async () => {
    await page.waitForTimeout(450)
    await page.touchscreen.tap(x + width / 2, y + height / 2)
  }
  const hasLeft = () =>
    simulator.diary.some(({ call, stops }) => call === 'departStop' && stops.includes(key))

  await tapThere()
  await driver.button('Leave').waitFor()
  await tapThere()
  await page.waitForTimeout(1000)
  expect(hasLeft()).toBe(false)

  // Who counts taps on the same thing again and again.
  await driver.tap('More')
  await driver.tap('New Order')
  const more = driver.button('Case +1').first()
  for (let count = 0; count < 3; count++) await more.tap()
  await expect(page.getByLabel('Case', { exact: true }).filter({ visible: true }).first()).toHaveValue('3')
  await driver.tap('Previous')

  await driver.tap('Leave')
  await expect.poll(hasLeft).toBe(true)
})

test('a swipe to the side does not leave the app', async ({ driver }) => {
  const { page, simulator } = driver
  await page.goto(simulator.origin)
  await driver.fill('Server', simulator.url)
  await driver.tap('Save')
  await driver.sees('1 of 4')
  const session = await page.context().newCDPSession(page)
  for (const y of [150, 400]) {
    await page.waitForTimeout(500)
    for (const x of [70, 110, 150, 190, 230, 270, 310])
      await session.send('Input.dispatchTouchEvent', {
        type: x === 70 ? 'touchStart' : 'touchMove',
        touchPoints: [{ x, y }],
      })
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  await page.waitForTimeout(500)
  await driver.sees('1 of 4')
})

test('a grey button says what is missing, or leads there', async ({ driver }) => {
  const { page, simulator } = driver
  simulator.control.configure({ confirmDeliveriesBeforeDepart: true, mandatorySignature: true })
  await driver.logIn()
  await driver.tap('Load Route')
  await driver.sees('This field is required')
  await driver.fill('Equipment Key', 'TRUCK-1')
  await driver.tap('Load Route')
  await driver.isOn('Transport Selection')
  await driver.tap('Load')
  await driver.sees('Select an option')
  // Once it was read, what the driver does next ends it.
  await page.waitForTimeout(1000)
  await driver.tap(/LOAD-1/)
  await expect(page.getByText('Select an option')).toBeHidden({ timeout: 2000 })
  await driver.tap('Load')
  await driver.answer('Now')

  await driver.sees('Load Audit')
  await page.getByRole('tab', { name: 'Route Map' }).click()
  await driver.tap('Leave the Warehouse')
  await expect(page.getByRole('tab', { name: 'Load Audit', selected: true })).toBeVisible()
  await driver.tap('Leave the Warehouse')
  await driver.isOn('Leaving the Warehouse')
  await driver.tap('Leave the Warehouse')
  await driver.answer('Now')

  // Two customers at once: the goods of the first come before the signature.
  await driver.chooseStops(2)
  await driver.tap('Bulk Arrival')
  await driver.tap('Arrive All')
  await driver.tap('Depart from all')
  await driver.tap('Leave')
  await driver.isOn('Deliver')
  await driver.tap('Deliver')
  await driver.sees('Tick all items first.')
  const open = page.locator('[data-status="open"]').filter({ visible: true })
  while ((await open.count()) > 0) await open.first().click()
  await driver.tap('Deliver')
  await driver.tap('Leave')
  await driver.sees('Sign here')
})
