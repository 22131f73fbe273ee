import { test as base, expect } from '@playwright/test'
import { createServer } from 'vite'

/** The address of the page that shows all components. */
const test = base.extend<object, { gallery: string }>({
  gallery: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads there which fixtures are used
    async ({}, use) => {
      const vite = await createServer({ server: { port: 0 }, logLevel: 'error' })
      await vite.listen()
      await use(`${vite.resolvedUrls?.local[0]}gallery.html`)
      await vite.close()
    },
    { scope: 'worker' },
  ],
})

// One server is enough.
test.describe.configure({ mode: 'default' })

test('a signature stays when the phone is turned, until it is emptied', async ({ page, gallery }) => {
  await page.goto(gallery)
  const demo = page.locator('#SignaturePad')
  const pad = demo.locator('canvas')
  const sign = async (from: number, to: number) => {
    await pad.scrollIntoViewIfNeeded()
    const { x = 0, y = 0, width = 0, height = 0 } = (await pad.boundingBox()) ?? {}
    await page.mouse.move(x + width * from, y + height * 0.3)
    await page.mouse.down()
    await page.mouse.move(x + width * to, y + height * 0.7, { steps: 12 })
    await page.mouse.up()
  }
  /** How much of the pad's right half is black. */
  const inkAtTheRight = () =>
    pad.evaluate((canvas: HTMLCanvasElement) => {
      const half = canvas.width / 2
      const pixels = canvas.getContext('2d')?.getImageData(half, 0, half, canvas.height).data ?? []
      return pixels.filter(Boolean).length
    })

  await page.setViewportSize({ width: 640, height: 360 })
  await sign(0.1, 0.9)
  await page.setViewportSize({ width: 360, height: 640 })
  await expect.poll(inkAtTheRight).toBeGreaterThan(0)
  await sign(0.2, 0.4)
  await expect(demo.getByAltText('PNG')).toHaveAttribute('src', /^data:image\/png;base64,.{1000}/)
  await demo.getByRole('button').click()
  await expect.poll(inkAtTheRight).toBe(0)
})

test('an amount is corrected in its middle, and one that is refused leaves no trace', async ({
  page,
  gallery,
}) => {
  await page.goto(gallery)
  const field = page.getByLabel('Betrag (en)')
  const shown = () =>
    field.evaluate(({ value, selectionStart }: HTMLInputElement) => {
      const caret = selectionStart ?? 0
      return `${value.slice(0, caret)}|${value.slice(caret)}`
    })
  await field.tap({ position: { x: 20, y: 20 } })
  await page.keyboard.press('End')
  expect(await shown()).toBe('12.30|')
  for (const [key, next] of [
    ['5', '123.05|'],
    ['Backspace', '12.30|'],
    ['ArrowLeft', '12.3|0'],
    ['ArrowLeft', '12.|30'],
    ['9', '129|.30'],
    ['8', '1,298|.30'],
    // Above what the field's page allows.
    ['7', '1,298|.30'],
    ['Backspace', '129|.30'],
  ] as const) {
    await page.keyboard.press(key)
    expect(await shown()).toBe(next)
  }
})

test('nothing runs or is loaded in a document, and all of it is seen', async ({ page, gallery }) => {
  const pixel =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
  await page.route('https://example.test/**', route =>
    route.fulfill({ contentType: 'image/png', body: Buffer.from(pixel, 'base64') }),
  )
  await page.goto(gallery)
  const frames = page.locator('#DocumentFrame iframe')
  for (const frame of await frames.all()) {
    await expect.poll(async () => (await frame.boundingBox())?.height).toBeGreaterThan(60)
    const { hidden, picture } = await frame.evaluate((element: HTMLIFrameElement) => {
      const root = element.contentDocument?.documentElement
      return {
        hidden: [
          (root?.scrollWidth ?? 0) - element.clientWidth,
          (root?.scrollHeight ?? 0) - element.clientHeight,
        ],
        picture: element.contentDocument?.images[0]?.naturalWidth,
      }
    })
    expect(hidden).toEqual([0, 0])
    expect(picture).toBe(0)
    expect((await frame.boundingBox())?.width).toBeLessThanOrEqual(360)
  }
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
})
