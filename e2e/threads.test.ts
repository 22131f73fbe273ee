import { expect, test } from './driver'

// Kept files would come without a request that a test can stop.
test.use({ serviceWorkers: 'block' })

for (const canStart of [true, false]) {
  test(`the server is asked ${canStart ? 'by a thread' : 'by the page when no thread can start'}`, async ({
    driver,
    context,
  }) => {
    if (!canStart) await context.route(/Thread-.*\.js/, route => route.abort())
    await driver.logIn()
    const isPageAsking = await driver.page.evaluate(
      server => performance.getEntriesByType('resource').some(({ name }) => name.startsWith(server)),
      driver.simulator.url,
    )
    expect(isPageAsking).toBe(!canStart)
  })
}
