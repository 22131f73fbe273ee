import { expect, test } from './driver'

/** What the driver did that day, as the server got it. */
const WRITES = [
  'startRoute',
  'departOrigin',
  'arriveStop',
  'sendLineItemList',
  'departStop',
  'arriveDestination',
  'completeRoute',
]

test('a day on the road, with the network gone in the middle', async ({ driver, context }) => {
  const { page, simulator } = driver
  const [route] = simulator.data.routes
  for (const { id } of route!.stops.slice(3)) simulator.control.removeStop(id)

  await driver.logIn()
  await driver.fill('Equipment Key', 'TRUCK-1')
  await driver.tap('Load Route')
  await driver.tap(/LOAD-1/)
  await driver.tap(/LOAD-2/)
  await driver.tap('Load')
  await driver.sees('Starting the route in...')
  await page.reload()
  await driver.answer('Now')
  await driver.tap('Leave the Warehouse')
  await driver.isOn('Leaving the Warehouse')
  await driver.tap('Leave the Warehouse')
  await driver.answer('Now')
  await driver.isOn('Stop List')

  for (const network of ['there', 'gone', 'back']) {
    await context.setOffline(network === 'gone')
    await driver.tap('Arrival')
    await driver.isOn('Deliver')
    await page.reload()
    await driver.tap('Deliver')
    await driver.tap('Leave')
    await driver.isOn('Stop List')
    await page.reload()
    await driver.isOn('Stop List')
  }

  await driver.tap('Arrive at the Warehouse')
  await driver.tap('Complete')
  await driver.isOn('Load Route')

  const written = simulator.received.filter(({ call = '' }) => WRITES.includes(call))
  expect(written.map(({ call, status }) => `${call} ${status}`)).toEqual([])
})
