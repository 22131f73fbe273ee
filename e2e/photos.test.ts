import type { Page } from '@playwright/test'
import { expect, test } from './driver'

interface Photo {
  readonly album: { readonly description?: string }
  readonly file: { readonly content: string }
}

/** The pictures that lie on the phone, with their thumbnails. */
const countFiles = (page: Page) =>
  page.evaluate(
    () =>
      new Promise(resolve => {
        const opening = indexedDB.open('simulated-phone')
        opening.onsuccess = () => {
          const files = opening.result.transaction('files').objectStore('files')
          const counting = files.count(IDBKeyRange.bound('file:', 'file;'))
          counting.onsuccess = () => resolve(counting.result)
        }
      }),
  )

test('three photos of a broken pallet, without a network and with a reload in the middle', async ({
  driver,
  context,
}) => {
  const { page, simulator } = driver
  const photos = simulator.data.submissions.photos as Photo[]
  const stop = await driver.visitOnly('Duende')
  await driver.tap('Deliver')
  await driver.sees('Leave')

  await context.setOffline(true)
  await driver.tap('More')
  await driver.tap('Photo')
  await driver.tap('Take a picture')
  await driver.isOn('Photo Album')
  for (const _ of ['second', 'third']) {
    await driver.tap('Photo')
    await driver.tap('Take a picture')
  }
  const album = page.getByRole('list', { name: 'Photo Album' })
  await expect(album.getByRole('img')).toHaveCount(3)
  await driver.fill('Description', 'Broken pallet')
  await page.waitForTimeout(500)
  await page.reload()
  await expect(album.getByRole('img')).toHaveCount(3)
  await driver.tap('Previous')
  await driver.answer('Leave and send')
  await driver.tap('Leave')
  await driver.isOn('Stop List')
  await page.waitForTimeout(500)
  await page.reload()
  expect(photos).toEqual([])

  await context.setOffline(false)
  await expect.poll(() => photos.length, { timeout: 30_000 }).toBe(3)
  expect(new Set(photos.map(({ file }) => file.content)).size).toBe(3)
  expect(photos[0]).toMatchObject({ album: { description: 'Broken pallet', stop: { key: stop.key } } })

  expect(await countFiles(page)).toBe(6)
  await driver.tap('More')
  await driver.tap('Arrive at the Warehouse')
  await driver.isOn('Arriving at the Warehouse')
  await driver.tap('Complete Route')
  await driver.isOn('Financial Summary')
  await driver.tap('Complete Route')
  await driver.isOn('Load Route')
  expect(await countFiles(page)).toBe(0)
  expect(photos).toHaveLength(3)
})
