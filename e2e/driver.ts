import { test as base, expect, type Locator, type Page } from '@playwright/test'
import { type Simulator, startSimulator } from '../simulator'

/** What the app may take for one tap when it comes twice, in ms and px. */
const SECOND_TAP_MS = 1000
const SAME_PLACE = 60
/** Nobody is faster: to see a new page, and to tap. */
const REACTION_MS = 100

/** A phone in the driver's hand, as the screen shows it. */
export class Driver {
  private readonly tappedAt = new Map<string, number>()
  private last = { x: 0, y: 0 }

  constructor(
    readonly page: Page,
    readonly simulator: Simulator,
  ) {}

  button(name: string | RegExp) {
    return this.page.getByRole('button', { name, exact: typeof name === 'string' }).filter({ visible: true })
  }

  /** Whoever looks at the screen doesn't tap twice at one place, or on one button, without a pause. */
  private async click(button: Locator, name: string | RegExp) {
    await button.click({ trial: true })
    const { x = 0, y = 0, width = 0, height = 0 } = (await button.boundingBox()) ?? {}
    const place = { x: x + width / 2, y: y + height / 2 }
    const isNear = Math.hypot(place.x - this.last.x, place.y - this.last.y) < SAME_PLACE
    const early = (this.tappedAt.get(String(name)) ?? 0) + SECOND_TAP_MS - Date.now()
    await this.page.waitForTimeout(isNear ? SECOND_TAP_MS : Math.max(early, REACTION_MS))
    await button.click()
    this.last = place
    this.tappedAt.set(String(name), Date.now())
  }

  async tap(name: string | RegExp) {
    await this.click(this.button(name).first(), name)
  }

  /** Taps a button of the dialog that is open, or about to open. */
  async answer(name: string) {
    await this.click(this.page.getByRole('dialog').getByRole('button', { name, exact: true }), name)
  }

  async fill(label: string, text: string) {
    await this.page.getByLabel(label, { exact: true }).filter({ visible: true }).fill(text)
  }

  async sees(text: string | RegExp) {
    await expect(this.page.getByText(text).filter({ visible: true }).first()).toBeVisible()
  }

  async isOn(title: string | RegExp) {
    await expect(this.page.getByRole('heading', { level: 1, name: title })).toBeVisible()
  }

  /** From a new phone to the page on which the day begins. */
  async logIn(firstPage = 'Load Route') {
    await this.page.goto(this.simulator.origin)
    await this.fill('Server', this.simulator.url)
    await this.tap('Save')
    await this.tap('Got it!')
    await this.answer('Quit Tour')
    await this.fill('User Name', 'lucia')
    await this.fill('Password', 'Camion-12')
    await this.tap('Login')
    await this.isOn(firstPage)
  }

  /** Up to the countdown before the start, with the goods of these loads on the truck. */
  async loadRoute(...loads: readonly RegExp[]) {
    await this.fill('Equipment Key', 'TRUCK-1')
    await this.tap('Load Route')
    for (const load of loads) await this.tap(load)
    await this.tap('Load')
    await this.sees('Starting the route in...')
  }

  /** From the countdown to the list of stops. */
  async startRoute() {
    await this.answer('Now')
    await this.tap('Leave the Warehouse')
    await this.isOn('Leaving the Warehouse')
    await this.tap('Leave the Warehouse')
    await this.answer('Now')
    await this.isOn('Stop List')
  }

  /** The first ones of the list, to be served together; `label` is what that's called. */
  async chooseStops(count: number, label = 'Bulk Arrival') {
    for (let place = 1; place <= count; place++) await this.button(`${label} ${place}`).click()
  }

  /** From a new phone to the goods of this customer, the only one of the day. */
  async visitOnly(customer: string) {
    const stops = this.simulator.data.routes[0]?.stops ?? []
    const stop = stops.find(({ location }) => location?.description.includes(customer))
    if (!stop) throw new Error(`No stop at ${customer}`)
    for (const { id } of stops) if (id !== stop.id) this.simulator.control.removeStop(id)
    await this.logIn()
    await this.loadRoute(/LOAD-1/)
    await this.startRoute()
    await this.tap('Arrival')
    await this.isOn('Deliver')
    return stop
  }

  /** A finger goes over the pad, up and down. */
  async sign(label = 'Sign here') {
    const pad = this.page.getByRole('img', { name: label }).filter({ visible: true })
    await pad.click({ trial: true })
    const { x = 0, y = 0, width = 0, height = 0 } = (await pad.boundingBox()) ?? {}
    const session = await this.page.context().newCDPSession(this.page)
    const touch = (
      type: 'touchStart' | 'touchMove' | 'touchEnd',
      ...touchPoints: { x: number; y: number }[]
    ) => session.send('Input.dispatchTouchEvent', { type, touchPoints })
    const pointAt = (part: number) => ({
      x: x + width * (0.15 + 0.7 * part),
      y: y + height * (0.5 + 0.25 * Math.sin(part * 20)),
    })
    await touch('touchStart', pointAt(0))
    for (let step = 1; step <= 40; step++) await touch('touchMove', pointAt(step / 40))
    await touch('touchEnd')
    await session.detach()
  }

  /** At a stop, of what is left on the truck: a case or a unit of each of these products, up to the confirmation. */
  async fillNewOrder(...products: readonly RegExp[]) {
    await this.sees('Leave')
    await this.tap('More')
    await this.tap('New Order')
    await this.page.getByLabel('Order Class').selectOption({ label: 'SALE Sale' })
    for (const product of products) {
      const row = this.page.getByRole('listitem').filter({ hasText: product, visible: true })
      await row.getByRole('button', { name: '+1' }).first().click()
    }
  }

  /** Where payments are split: a check for what is left. */
  async addCheck(number: string) {
    await this.page.getByLabel('Select a payment method').selectOption('Bank check')
    await this.fill('Check Number', number)
    await this.page.getByLabel('Due Date').pressSequentially('12312029')
    await this.answer('Save')
  }

  /** Where the goods are edited: the customer pays all of them as the office has planned. */
  async registerPayment() {
    await this.tap('Register Payments')
    await this.tap('Register Payment')
    await this.isOn('Deliver')
  }
}

/** A server of its own for each test, which serves the built app too. */
export const test = base.extend<{ driver: Driver }>({
  driver: async ({ page }, use) => {
    const simulator = await startSimulator({ files: 'dist' })
    await use(new Driver(page, simulator))
    await simulator.close()
  },
})
export { expect }
