import type { Page } from '@playwright/test'
import { fillFromPlan } from '../simulator/sizes'
import german from '../src/i18n/messages/de.json' with { type: 'json' }
import russian from '../src/i18n/messages/ru.json' with { type: 'json' }
import { type Driver, expect, test } from './driver'

/** What is wider than its place, and words that are torn in two. */
function findSpoiledTexts() {
  const spoiled = new Set<string>()
  for (const element of document.querySelectorAll<HTMLElement>('main, main *, [role=dialog] *')) {
    const { overflowX } = getComputedStyle(element)
    // Tabs, cards and maps are there to be swiped.
    if (
      element.closest('[inert], [role=tablist], .leaflet-container') ||
      !element.checkVisibility() ||
      overflowX === 'auto'
    )
      continue
    if (element.clientWidth > 1 && element.scrollWidth > element.clientWidth + 1) {
      spoiled.add(element.textContent || element.className)
    }
    for (const text of element.childNodes) {
      if (!(text instanceof Text)) continue
      for (const { index, 0: word } of text.data.matchAll(/\p{L}+/gu)) {
        const range = document.createRange()
        range.setStart(text, index)
        range.setEnd(text, index + word.length)
        if (range.getClientRects().length > 1) spoiled.add(word)
      }
    }
  }
  return [...spoiled]
}

/** Phones have other fonts than this machine, and some drivers set the text larger. */
const LOOKS = {
  'as it is': '',
  'wide letters': '* { font-family: Verdana, "DejaVu Sans" !important }',
  // Also where none of those fonts is installed.
  'large text': ':root { font-size: 130% } * { letter-spacing: 0.03em }',
}

async function hasRoom(page: Page) {
  for (const [look, rules] of Object.entries(LOOKS)) {
    // Not every browser knows where words may be parted.
    const style = await page.addStyleTag({ content: `* { hyphens: none !important } ${rules}` })
    await expect.poll(() => page.evaluate(findSpoiledTexts), look).toEqual([])
    await style.evaluate(element => element.parentNode?.removeChild(element))
  }
}

/** Without a look at the pages on the way. */
async function logIn(driver: Driver, language: string, texts: typeof german) {
  const { page, simulator } = driver
  await page.goto(simulator.origin)
  await page.getByLabel('Language').selectOption(language)
  await driver.fill(texts['general.server'], simulator.url)
  await driver.tap(texts['driver.button.save'])
  await driver.tap(texts['driver.onboarding.submit'])
  await driver.answer(texts['onboard.popup.negative.button'])
  await driver.fill(texts['loader.username'], 'lucia')
  await driver.fill(texts['driver.hint.password'], 'Camion-12')
  await driver.tap(texts['driver.hint.login'])
}

for (const [language, texts] of [
  ['Deutsch', german],
  ['русский', russian],
] as const) {
  test(`a day's pages have room for ${language}`, async ({ driver }) => {
    const { page, simulator } = driver
    simulator.control.configure({ allowDocumentsByDriver: true })
    const looksRight = () => hasRoom(page)

    simulator.control.requireApprovals(true)
    const [route] = simulator.data.routes
    Object.assign(route!.consignedSkus[0]!, { location: route!.stops[0]!.location })
    await page.goto(simulator.origin)
    await page.getByLabel('Language').selectOption(language)
    await driver.isOn(texts['loader.settings'])
    await looksRight()

    await driver.fill(texts['general.server'], simulator.url)
    await driver.tap(texts['driver.button.save'])
    await driver.tap(texts['driver.onboarding.submit'])
    await driver.sees(texts['onboard.popup.content'])
    await looksRight()

    await driver.answer(texts['onboard.popup.negative.button'])
    await driver.fill(texts['loader.username'], 'lucia')
    await driver.fill(texts['driver.hint.password'], 'wrong')
    await driver.tap(texts['driver.hint.login'])
    await driver.sees(texts['loader.login.error'])
    await looksRight()

    await driver.fill(texts['driver.hint.password'], 'Camion-12')
    await driver.tap(texts['driver.hint.login'])
    await driver.isOn(texts['menu.load.route'])

    await driver.fill(texts['equipment.login'], 'TRUCK-1')
    await driver.tap(texts['menu.load.route'])
    await driver.tap(/LOAD-1/)
    await driver.tap(/LOAD-2/)
    await looksRight()
    await driver.tap(texts['menu.more'])
    await looksRight()
    await driver.tap(texts['menu.less'])

    await driver.tap(texts['driver.button.load'])
    await driver.answer(texts['countdownPopup.btnNow'])
    await driver.sees('MVD-0412')
    await looksRight()

    await driver.tap(texts['driver.leavedc'])
    await driver.isOn(texts['driver.leavedc'])
    await driver.tap(texts['driver.leavedc'])
    await driver.answer(texts['countdownPopup.btnNow'])
    await driver.isOn(texts['stop.list'])
    await looksRight()

    await driver.chooseStops(2, texts['stop.bulkArrive'])
    await looksRight()
    await driver.tap(texts['stop.bulkArrive'])
    await driver.sees(texts['menu.bulkarrive.all'])
    await looksRight()
    await driver.tap(texts['menu.bulkarrive.cancel'])

    await driver.tap(/Trébol/)
    await driver.tap(texts['menu.more'])
    await driver.tap(texts['stop.cancel'])
    await driver.tap(/Road closed/)
    await driver.tap(texts['loader.select'])
    await driver.sees(texts['requestApproval.textOnline'])
    await looksRight()
    await page.context().setOffline(true)
    await driver.sees(texts['requestApproval.textOfflineToken'])
    await looksRight()
    await driver.answer(texts['general.button.cancel'])
    await page.context().setOffline(false)
    await driver.tap(texts['driver.previous'])
    await driver.tap(texts['driver.previous'])
    await driver.isOn(texts['stop.list'])

    await driver.tap(texts['route.inlinemenu.arrival'])
    await driver.isOn(texts['driver.deliveryDetail.deliver'])
    await driver.tap(texts['driver.item.edit'])
    await looksRight()
    await driver.tap(texts['driver.registerPayments'])
    await driver.isOn(texts['driver.changePayment'])
    await looksRight()
    await driver.tap(texts['driver.registerPayment'])
    await driver.isOn(texts['driver.deliveryDetail.deliver'])
    await looksRight()

    await driver.tap(texts['driver.deliveryDetail.deliver'])
    await driver.sees(texts['driver.leave'])
    await looksRight()
    await driver.tap(texts['driver.click.to.sign'])
    await driver.sign(texts['driver.signature.placeholder'])
    await looksRight()
    await driver.tap(texts['driver.sign'])
    await driver.sees(texts['stop.signtaure.integrityverificationcode'])
    await looksRight()
    await driver.tap(texts['menu.more'])
    await driver.tap(texts['pod.photo'])
    await driver.tap('Take a picture')
    await driver.isOn(texts['photogallery.title'])
    await looksRight()
    await driver.tap(texts['driver.previous'])
    await driver.sees(texts['prompt.photo.album.popup'])
    await looksRight()
    await driver.answer(texts['prompt.photo.album.popup.no'])
    await driver.sees(texts['driver.leave'])
    await driver.tap(texts['menu.more'])
    await driver.tap(texts['driver.packaging.loan'])
    await driver.tap(texts['driver.loan'])
    await driver.tap(/ \+1$/)
    await looksRight()
    await driver.answer(texts['general.button.confirm'])
    await looksRight()
    await driver.tap(texts['loader.select'])
    await driver.tap(texts['general.button.confirm'])
    await driver.sees(texts['driver.leave'])
    await page.getByRole('tab', { name: texts['driver.loanManagement'] }).click()
    await looksRight()
    await driver.tap(texts['menu.more'])
    await driver.tap(texts['driver.stock.title'])
    await driver.tap(/Serrana/)
    await looksRight()
    await driver.tap(texts['driver.previous'])

    await driver.tap(texts['menu.more'])
    await driver.tap(texts['driver.new.order'])
    await driver.tap(texts['general.button.confirm'])
    await driver.sees(texts['driver.new.order.classMissing'])
    await looksRight()
    await page.getByLabel(texts['driver.order.class']).selectOption({ label: 'SALE Sale' })
    await driver.tap(/ \+1$/)
    await page.getByRole('tab', { name: texts['driver.shopping.cart'] }).click()
    await looksRight()
    await driver.tap(texts['general.button.confirm'])
    await driver.sees(texts['driver.leave'])
    await driver.tap(texts['menu.more'])
    await driver.tap(texts['driver.pickup.productPickups'])
    await driver.tap(texts['driver.pickup.selectMaterials'])
    await driver.tap(/bottle/)
    await driver.tap(texts['general.button.confirm'])
    await driver.sees(/bottle/)
    await looksRight()

    await driver.tap(texts['driver.previous'])
    await driver.tap(texts['driver.leave'])
    await driver.answer(texts['driver.printer.viewDocuments'])
    await driver.isOn(texts['selfBilling.document.header'])
    await looksRight()
    await driver.tap(texts['document.print'])
    await driver.answer(texts['general.button.confirm'])
    await driver.tap('No answer')
    await driver.sees(texts['driver.printer.isOnPaper'])
    await looksRight()
  })

  test(`new places and stops have room for ${language}`, async ({ driver }) => {
    const { page, simulator } = driver
    const looksRight = () => hasRoom(page)
    simulator.control.suggestNextStops(true)
    await logIn(driver, language, texts)
    await driver.fill(texts['equipment.login'], 'TRUCK-1')
    await driver.tap(texts['menu.load.route'])
    await driver.tap(/LOAD-1/)
    await driver.tap(texts['driver.button.load'])
    await driver.answer(texts['countdownPopup.btnNow'])
    await driver.tap(texts['driver.leavedc'])
    await driver.isOn(texts['driver.leavedc'])
    await driver.tap(texts['driver.leavedc'])
    await driver.answer(texts['countdownPopup.btnNow'])
    await driver.isOn(texts['stop.list'])
    await driver.tap(texts['route.add.stop'])
    await driver.isOn(texts['route.add.stop'])
    await looksRight()
    await page.getByRole('dialog').getByText(texts['driver.forro.popup.title']).waitFor({ timeout: 15_000 })
    await looksRight()
    await driver.answer(texts['driver.select.other'])
    await driver.isOn(texts['driver.select.next.stop'])
    await looksRight()
    await driver.tap(texts['menu.more'])
    await driver.tap(texts['addLocation.title'])
    await driver.isOn(texts['menu.add.location'])
    await looksRight()
  })

  test(`the money of the day has room for ${language}`, async ({ driver }) => {
    const { page, simulator } = driver
    const [route] = simulator.data.routes
    const time = new Date().toISOString()
    const stops = route!.stops.filter(({ location }) => location?.description.includes('Palermo'))
    for (const stop of stops) {
      fillFromPlan(stop)
      Object.assign(stop, { actualArrival: time, actualDeparture: time })
    }
    Object.assign(route!, { stops, status: 'ARRIVED_ORIGIN', actualDeparture: time, actualArrival: time })
    await logIn(driver, language, texts)
    await driver.isOn(texts['driver.financial.summary'])
    await driver.tap(/^Cash/)
    await hasRoom(page)
  })

  test(`the crew and the reports have room for ${language}`, async ({ driver }) => {
    const { page, simulator } = driver
    const looksRight = () => hasRoom(page)
    simulator.control.configure({ startHosOnStartRoute: false })
    const { data } = simulator
    const eventTime = new Date(Date.now() - 3 * 60 * 60_000).toISOString()
    data.hosEvents.push({ id: 1, driver: { id: data.drivers[0]!.id }, eventType: 'ON_DUTY', eventTime })
    await logIn(driver, language, texts)
    await driver.isOn(texts['menu.load.route'])
    await driver.fill(texts['equipment.login'], 'TRUCK-1')
    await driver.tap(texts['menu.load.route'])
    await driver.sees(texts['add.helper.dialog.hos.message'])
    await looksRight()
    await driver.answer(texts.now)
    const password = page.getByRole('dialog').getByLabel(texts['driver.hint.password'], { exact: true })
    await password.fill('wrong')
    await driver.answer(texts['general.button.ok'])
    await driver.sees(texts['authenticate.failure'])
    await looksRight()
    await password.fill('Camion-12')
    await driver.answer(texts['general.button.ok'])

    await driver.tap(/LOAD-1/)
    await driver.tap(texts['menu.more'])
    await driver.tap(texts['hos.lunch.title'])
    await driver.sees(texts['driver.hoscountdown.helpers.description'])
    await looksRight()
    await driver.answer(texts['general.button.cancel'])
    await driver.tap(texts['menu.more'])
    await driver.tap(texts.helpers)
    await driver.sees('Bruno Acosta')
    await looksRight()
    await driver.tap(texts['driver.helpers.add'])
    await driver.tap(/Darío/)
    await driver.answer(texts.now)
    await driver.answer(texts['general.button.cancel'])
    await looksRight()

    for (const report of ['hosSummary', 'mileageReport'] as const) {
      await driver.tap(texts['sidemenu.title'])
      await driver.tap(texts[report])
      await driver.isOn(texts[report])
      await page.getByRole('listitem').filter({ visible: true }).nth(1).getByRole('button').click()
      await looksRight()
    }
  })
}

test('a new language is there at once, also on pages that were open before', async ({ driver }) => {
  const { page } = driver
  await driver.logIn()
  await driver.loadRoute(/LOAD-1/)
  await driver.startRoute()
  await driver.tap('Menu')
  await driver.tap('Settings')
  await page.getByLabel('Language').filter({ visible: true }).selectOption('Deutsch')
  await driver.tap(german['driver.previous'])
  await expect(driver.button(german['route.inlinemenu.arrival']).first()).toBeVisible()
  await expect(page.getByPlaceholder(german['DetailListForm.Search']).filter({ visible: true })).toBeVisible()
})
