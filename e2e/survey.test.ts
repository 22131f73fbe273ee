import { expect, test } from './driver'

test('a survey with every kind of question, left and found again', async ({ driver }) => {
  const { page, simulator } = driver
  simulator.control.releaseSurveys(true, ['ROUTE_DEPART_ORIGIN'])
  await page.setViewportSize({ width: 360, height: 640 })
  await driver.logIn()
  await driver.loadRoute(/LOAD-1/)
  await driver.answer('Now')
  await driver.tap('Leave the Warehouse')
  await driver.isOn('Leaving the Warehouse')
  await driver.tap('Leave the Warehouse')
  await driver.answer('Now')
  await driver.isOn('Survey')

  const goOn = async (question: string, answer: () => Promise<unknown>) => {
    await driver.sees(question)
    await answer()
    await driver.tap(/^(Next|Submit)$/)
  }
  await goOn('Is the engine warm?', () => page.getByRole('checkbox').check())
  await goOn('Kilometres on the clock', () => driver.fill('Kilometres on the clock', '84210'))
  await goOn('Litres in the tank', () => driver.fill('Litres in the tank', '55,5'))
  await driver.sees('Day of the last service')
  await page.reload()
  await goOn('Day of the last service', () => driver.fill('Day of the last service', '2026-12-01'))
  await goOn('When was the truck loaded?', () =>
    driver.fill('When was the truck loaded?', '2026-12-23T06:10'),
  )
  await goOn('When was the gate opened?', () => driver.fill('When was the gate opened?', '06:00'))
  await goOn('Whom shall we write to?', () => driver.fill('Whom shall we write to?', 'ana@velmora.example'))
  await goOn('How is the road?', () => page.getByLabel('How is the road?').selectOption('Wet'))
  await goOn('What is on board?', () => page.getByRole('checkbox', { name: 'Gloves' }).check())
  await goOn('Number of the seal', () => driver.fill('Number of the seal', 'S-77'))
  await goOn('Anything about the load?', () => driver.fill('Anything about the load?', 'Heavy'))
  await goOn('Anything else?', async () => {})
  await goOn('Page of the weather service', async () => {})
  await goOn('Code from the gate', () => driver.fill('Code from the gate', '4711'))
  await goOn('Which product was loaded last?', () => page.getByRole('combobox').selectOption({ index: 1 }))
  await goOn('How was the loading?', () => driver.tap('4 / 5'))
  await goOn('A picture of the load', async () => {
    await driver.tap('Photo')
    await page.getByRole('button', { name: 'Take a picture' }).click()
    await expect(page.locator('img[src^="data:image"]').first()).toBeVisible()
  })
  await goOn('Signature of the loader', async () => {
    const pad = await page.locator('canvas').boundingBox()
    if (!pad) throw new Error('No pad')
    await page.mouse.move(pad.x + 20, pad.y + 40)
    await page.mouse.down()
    await page.mouse.move(pad.x + 120, pad.y + 80, { steps: 5 })
    await page.mouse.up()
    await driver.tap('Previous')
    await driver.tap('Next')
    await expect(page.locator('img[src^="data:image/png"]')).toBeVisible()
  })
  await goOn('Which bank do you pass?', async () => {
    await page.getByRole('button', { name: /Which bank/ }).click()
    await page.getByRole('dialog').getByRole('button').first().click()
  })
  await driver.isOn('Stop List')
  await expect
    .poll(() => simulator.data.submissions.surveys)
    .toMatchObject([{ surveyAnswers: { length: 17 } }])
})
