import { expect, it, vi } from 'vitest'
import { createOpenDialogs } from './openDialogs'

it('gives the back button to the latest dialog on the screen, and to the page when there is none', () => {
  const dialogs = createOpenDialogs()
  expect(dialogs.goBack()).toBe(false)
  const [goBackBelow, goBackAbove] = [vi.fn(), vi.fn()]
  const closeBelow = dialogs.add(goBackBelow)
  const closeAbove = dialogs.add(goBackAbove)
  expect(dialogs.goBack()).toBe(true)
  expect([goBackBelow, goBackAbove].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  closeAbove()
  expect(dialogs.goBack()).toBe(true)
  expect([goBackBelow, goBackAbove].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
  closeBelow()
  expect(dialogs.goBack()).toBe(false)
})
