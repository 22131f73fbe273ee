import { expect, test } from './driver'

test('a day on the road, with the network gone in the middle', async ({ driver, context }) => {
  const { page, simulator } = driver
  const [route] = simulator.data.routes
  for (const { id } of route!.stops.slice(3)) simulator.control.removeStop(id)

  await driver.logIn()
  await driver.loadRoute(/LOAD-1/, /LOAD-2/)
  await page.reload()
  await driver.startRoute()

  const acted: { from: number; to: number }[] = []
  const act = async (name: string) => {
    const from = Date.now()
    await driver.tap(name)
    acted.push({ from, to: Date.now() })
  }
  for (const network of ['there', 'gone', 'back']) {
    await context.setOffline(network === 'gone')
    await act('Arrival')
    await driver.isOn('Deliver')
    await page.reload()
    await driver.tap('Deliver')
    await act('Leave')
    await driver.isOn('Stop List')
    await page.reload()
    await driver.isOn('Stop List')
  }

  await driver.tap('More')
  await driver.tap('Arrive at the Warehouse')
  await driver.isOn('Arriving at the Warehouse')
  await driver.tap('Complete Route')
  await driver.isOn('Financial Summary')
  await driver.tap(/Products/)
  await driver.isOn('Delivered Products')
  await driver.tap('OK')
  await driver.isOn('Financial Summary')
  await driver.tap('Complete Route')
  await driver.isOn('Load Route')

  const events = simulator.diary.filter(({ at, call }) => at && !/duty|hos/i.test(call))
  expect(events.map(({ call }) => call)).toEqual([
    'startRoute',
    'departOrigin',
    ...acted.map((_, index) => (index % 2 ? 'departStop' : 'arriveStop')),
    'arriveDestination',
    'completeRoute',
  ])
  // The time of the tap, however much later the server heard of it.
  for (const [index, { from, to }] of acted.entries()) {
    const event = events[index + 2]
    expect(event!.at).toBeGreaterThanOrEqual(from)
    expect(event!.at).toBeLessThan(to + 1000)
  }
})
