import type { Driver } from './driver'
import { expect, test } from './driver'

const FIRST = '2026-10-01'
const LAST = '2026-11-01'
const DAYS = Array.from({ length: 32 }, (_, day) =>
  new Date(Date.UTC(2026, 9, 1 + day)).toISOString().slice(0, 10),
)

const { format } = new Intl.DateTimeFormat('en-US', {
  timeZone: 'UTC',
  weekday: 'short',
  day: '2-digit',
  month: 'short',
})
const titleOf = (day: string) => format(new Date(day))

/** Titles of all days in the list, which draws only those in view. */
async function readDays({ page }: Driver) {
  const rows = page.getByRole('listitem').filter({ visible: true })
  const found = new Map<number, string>()
  await rows.first().hover()
  while (true) {
    const before = found.size
    for (const row of await rows.all()) {
      const text = await row.innerText()
      found.set(Number(await row.getAttribute('data-index')), text.replaceAll('\n', ' '))
    }
    if (found.size === before) return [...found].sort(([a], [b]) => a - b).map(([, text]) => text)
    await page.mouse.wheel(0, 400)
    await page.waitForTimeout(100)
  }
}

async function openReport(driver: Driver, name: string) {
  const { page } = driver
  await driver.tap('Menu')
  await driver.tap(name)
  await driver.isOn(name)
  await driver.tap(/Date Range/)
  await page.getByLabel('Date Range 1 / 2').fill(FIRST)
  await page.getByLabel('Date Range 2 / 2').fill(LAST)
  await driver.tap(/Date Range/)
}

for (const timezoneId of ['Europe/Berlin', 'America/Mexico_City']) {
  test.describe(() => {
    test.use({ timezoneId })
    test(`a month of hours and ways in ${timezoneId}, every row under its own day`, async ({ driver }) => {
      const { page, simulator } = driver
      const { data } = simulator
      // Servers also write a country like this, which a browser can't read.
      Object.assign(data.lookups.I18NLocale![0]!, { language: 'en_US' })
      // The night shift's first and last minutes: elsewhere it's another day.
      const times = await page.evaluate(
        days =>
          days.flatMap(day => [`${day}T00:10`, `${day}T23:50`].map(time => new Date(time).toISOString())),
        DAYS,
      )
      const lucia = data.drivers.find(({ login }) => login === 'lucia')!
      data.hosEvents = times.map((eventTime, index) => ({
        id: index + 1,
        driver: { id: lucia.id },
        eventType: index % 2 ? 'OFF_DUTY' : 'ON_DUTY',
        eventTime,
      }))
      const [leg] = data.mileage
      data.mileage = DAYS.flatMap(day =>
        ['T12:00:00.000Z', 'T22:30:00.000Z'].map(time => ({
          ...leg!,
          departureTime: day + time,
          distance: 1609.344,
        })),
      )
      await driver.logIn()

      await openReport(driver, 'HOS Summary')
      await driver.sees(titleOf(FIRST))
      expect(await readDays(driver)).toEqual(DAYS.map(day => `${titleOf(day)} 2 Events`))
      await driver.tap(new RegExp(titleOf(LAST)))
      await driver.sees('12:10 AM')
      await driver.sees('11:50 PM')

      await openReport(driver, 'Mileage Report')
      await driver.sees('64.00mi')
      expect(await readDays(driver)).toEqual([
        expect.stringContaining('Total 64.00mi Driving'),
        ...DAYS.toReversed().map(day => `${titleOf(day)} 2 Stops 2.00mi`),
      ])
      await driver.tap(new RegExp(titleOf(FIRST)))
      await page.mouse.wheel(0, -9000)
      await driver.tap(/Date Range/)
      await page.getByLabel('Date Range 2 / 2').fill('2026-11-02')
      await driver.sees('The date range must have a maximum of 31 days.')
    })
  })
}
