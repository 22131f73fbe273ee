import { test as base } from '@playwright/test'
import { startSimulator } from '../simulator'
import { Driver, expect } from './driver'

base.use({ viewport: { width: 360, height: 640 }, hasTouch: true, isMobile: true })

base(
  'a stop of 300 is dragged further than the screen shows, and the office hears of it',
  async ({ page }) => {
    const simulator = await startSimulator({ seed: 300, files: 'dist' })
    for (const route of simulator.data.routes) route.status = 'DEPARTED_ORIGIN'
    const driver = new Driver(page, simulator)
    await driver.logIn('Stop List')
    await driver.tap('Reorder')

    const row = page.getByRole('listitem').filter({ hasText: /Kiosco 2\D/, visible: true })
    const { x = 0, y = 0, height = 0 } = (await row.boundingBox()) ?? {}
    const session = await page.context().newCDPSession(page)
    const touch = (type: 'touchStart' | 'touchMove', at: number) =>
      session.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: x + 16, y: at }] })
    await touch('touchStart', y + height / 2)
    await page.waitForTimeout(300)
    for (let at = y + height / 2; at < 545; at += 10) {
      await touch('touchMove', at)
      await page.waitForTimeout(16)
    }
    await expect(
      page.getByRole('listitem').filter({ hasText: 'Kiosco 20', visible: true }).first(),
    ).toBeVisible()
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await driver.tap('Save')

    const placeOf = (name: string) =>
      simulator.data.routes[0]?.stops.find(({ location }) => location?.description === name)
        ?.plannedSequenceNum
    await expect.poll(() => placeOf('Kiosco 2')).toBeGreaterThan(9)
    await simulator.close()
  },
)
