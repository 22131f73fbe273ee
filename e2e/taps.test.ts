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
  simulator.control.delay('arriveStop', 4000)
  simulator.control.refuse('arriveStop', FAILURES['lost session'], 99)
  const { x, y, width, height } = (await driver.button('Arrival').first().boundingBox())!
  // A page that has just appeared takes no taps.
  await page.waitForTimeout(500)
  for (const pause of [230, 400, 0]) {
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
