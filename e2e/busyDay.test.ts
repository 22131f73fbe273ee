import { Driver, expect, test } from './driver'

/** What follows by itself from what the driver does. */
const BY_ITSELF = /Geolocation$|^send(LineItem|Order)List$|^updateDriverSequence$/
/** Not in line with the others: signatures go first, pictures when there's time. */
const OUT_OF_LINE = ['sendStopSignature', 'uploadPhoto']
const HOUR = 60 * 60_000
/** Between a tap in a test and its time, on a busy machine. */
const SOON = 15_000

// The longest one: by the name of this file it starts first.
test('a whole day with everything in it, on which the phone ends the app three times', async ({
  driver: first,
  context,
}) => {
  const { simulator } = first
  const { control, data } = simulator
  const [route] = data.routes
  let driver = first

  const did: { readonly call: string; readonly time: number }[] = []
  /** A tap that the office hears of, by one call or several. */
  const act = async (calls: readonly string[], tap: () => Promise<unknown>) => {
    const time = await driver.page.evaluate(() => Date.now())
    did.push(...calls.map(call => ({ call, time })))
    await tap()
  }
  /** The driver looks at something else, and the phone needs the memory. */
  const die = async () => {
    const { page } = driver
    await page.evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: true })
      document.dispatchEvent(new Event('visibilitychange'))
    })
    await page.waitForTimeout(1000)
    const crash = page.waitForEvent('crash')
    const session = await context.newCDPSession(page)
    session.send('Page.crash').catch(() => {})
    await crash
    await page.close()
    driver = new Driver(await context.newPage(), simulator)
    await driver.page.goto(simulator.origin)
  }
  const print = async () => {
    await driver.answer('View Documents')
    await driver.tap('Print')
    await driver.answer('Confirm')
    await act(['addOrderInvoices'], () => driver.tap('Printed'))
    await driver.sees('All documents were printed')
    await driver.tap('Previous')
  }
  const sign = async (button: string) => {
    await driver.tap(button)
    await driver.sign()
    await driver.tap('Sign')
  }

  control.configure({ allowDocumentsByDriver: true, mandatorySignature: true })
  control.requireApprovals(true)
  control.releaseSurveys(true, ['ROUTE_START_ROUTE'])
  for (const { id, location } of route!.stops) {
    if (!/Duende|La Puerta/.test(location?.description ?? '')) control.removeStop(id)
  }
  const [bar, shop] = route!.stops
  await context.clock.install()

  // A crew, and the office's questions, in the middle of which the app dies.
  await driver.logIn()
  await driver.fill('Equipment Key', 'TRUCK-1')
  await driver.tap('Load Route')
  await driver.tap(/LOAD-1/)
  await driver.tap(/LOAD-2/)
  await driver.tap('More')
  await driver.tap('Helpers')
  await driver.tap('Add Helper')
  await act(['assignHelper'], () => driver.tap(/Darío Luna/))
  await driver.tap('OK')
  await driver.sees('Darío Luna')
  await driver.tap('Previous')
  await driver.tap('Load')
  await driver.sees('Starting the route in...')
  await act(['startRoute'], () => driver.answer('Now'))
  await driver.isOn('Survey')
  await driver.page.getByLabel(/Kilometres/).fill('84210')
  await driver.tap('Next')
  await driver.page.getByLabel(/Tyres/).selectOption('Good')
  await driver.tap('Next')
  await driver.sees('Anything to repair?')
  await die()
  await driver.fill('Anything to repair?', 'Left mirror')
  await act(['submitSurveyApplied'], () => driver.tap('Submit'))
  await driver.tap('Leave the Warehouse')
  await driver.isOn('Leaving the Warehouse')
  await driver.tap('Leave the Warehouse')
  await act(['departOrigin'], () => driver.answer('Now'))
  await driver.isOn('Stop List')

  // An hour without a network: a signature, a sale, empties, a loan, and paper for what was sold.
  await context.setOffline(true)
  await act(['arriveStop'], () => driver.tap('Arrival'))
  await driver.isOn('Deliver')
  await driver.tap('Deliver')
  await sign('Tap to sign')
  await driver.fillNewOrder(/still water/)
  await act(['addOrder'], () => driver.tap('Confirm'))
  await driver.sees('Leave')
  await driver.tap('More')
  await driver.tap('Pickup Items')
  const beer = driver.page.getByRole('listitem').filter({ hasText: 'Empty beer', visible: true })
  await beer.getByRole('button', { name: 'Case −1' }).click()
  await driver.tap('Confirm')
  await driver.sees('Leave')
  await driver.tap('More')
  await driver.tap('Packaging Loan')
  await driver.tap('Loan')
  await driver.page.getByRole('dialog').getByRole('button', { name: 'Unit +1' }).click()
  await driver.answer('Confirm')
  await driver.tap('Select')
  await driver.tap('Confirm')
  await driver.sees('Leave')
  await context.clock.fastForward(HOUR)
  await die()
  await driver.tap('Leave')
  await print()
  // Pickups and loans are told when the stop is left.
  await act(['addOrder', 'departStop', 'addConsignedSku'], () => driver.tap('Leave'))
  await driver.isOn('Stop List')
  await context.setOffline(false)

  // Two payments, one of them with a check, and a photo.
  await act(['arriveStop'], () => driver.tap('Arrival'))
  await driver.isOn('Deliver')
  await driver.tap('Edit')
  await driver.tap('Register Payments')
  const amount = driver.page.getByLabel('Amount').filter({ visible: true }).first()
  await amount.press('ControlOrMeta+a')
  for (const digit of '320075') await amount.press(digit)
  await driver.addCheck('4711')
  await driver.tap('Register Payment')
  await driver.tap('Deliver')
  await sign('Tap to sign')
  await driver.sees('Leave')
  await driver.tap('More')
  await driver.tap('Photo')
  await driver.tap('Take a picture')
  await driver.isOn('Photo Album')
  await driver.tap('Previous')
  await driver.answer('Leave and send')
  await die()
  await act(['departStop'], () => driver.tap('Leave'))
  await driver.isOn('Stop List')

  // The office sends the driver to one more customer. The road is closed, and a manager agrees.
  const { location } = control.addStop()
  await driver.tap(new RegExp(location!.description))
  await driver.tap('More')
  await driver.tap('Cancel Stop')
  await driver.tap(/Road closed/)
  await act(['requestForApproval', 'cancelStop'], () => driver.tap('Select'))
  await expect.poll(() => data.approvalRequests.length).toBe(1)
  control.decideApprovals('APPROVED')
  await print()
  await driver.tap('Previous')
  await driver.isOn('Stop List')

  // Back to the first customer, who waves from the kerb.
  await driver.tap('More')
  await driver.tap('Add Stop')
  await driver.isOn('Add Stop')
  await driver.page.getByPlaceholder('Near Locations').fill('Duende')
  await driver.sees(/Duende/)
  await driver.tap('Add Stop')
  await driver.isOn('Stop Types')
  await driver.page.getByRole('button', { name: /DELIVERY/ }).click()
  await act(['addStop'], () => driver.tap('Select'))
  await driver.isOn('New Order')
  await driver.tap('Previous')
  await act(['arriveStop'], () => driver.tap('Arrive'))
  await sign('Signature')
  await act(['departStop'], () => driver.tap('Leave'))
  await driver.isOn('Stop List')

  await driver.tap('More')
  await act(['arriveDestination'], () => driver.tap('Arrive at the Warehouse'))
  await driver.isOn('Arriving at the Warehouse')
  await driver.tap('Complete Route')
  await driver.isOn('Financial Summary')
  await driver.tap('Complete Route')
  await driver.answer('Print')
  await act(['completeRoute'], () => driver.tap('Printed'))
  await driver.isOn('Load Route')

  // The office has each thing once, in its order, and with the time of the tap.
  const events = simulator.diary.filter(({ call }) => !BY_ITSELF.test(call))
  const inLine = events.filter(({ call }) => !OUT_OF_LINE.includes(call))
  expect(inLine.map(({ call }) => call)).toEqual(did.map(({ call }) => call))
  for (const [index, { call, time }] of did.entries()) {
    const at = inLine[index]?.at
    // A loan was made before the stop was left.
    if (at === undefined || call === 'addConsignedSku') continue
    expect(at, call).toBeGreaterThanOrEqual(time)
    expect(at, call).toBeLessThan(time + SOON)
  }
  expect(OUT_OF_LINE.map(name => events.filter(({ call }) => call === name).length)).toEqual([3, 1])

  expect(shop!.orders[0]!.orderPayments).toMatchObject([
    { amount: 3200.75, paymentMethod: { key: 'CASH' } },
    { amount: 5308.75, documentKey: '4711' },
  ])
  expect(bar!.orders.flatMap(({ orderInvoices }) => orderInvoices)).toHaveLength(1)
  expect(Date.parse(bar!.actualDeparture!) - Date.parse(bar!.actualArrival!)).toBeGreaterThan(HOUR)
  expect(simulator.reports).toEqual([])
})
