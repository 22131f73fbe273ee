/*
 * Table-driven check of the page stack after each navigation action. Each row builds a stack from
 * short page names, applies one action, and compares the names left, the entries kept and the
 * uniqueness of the keys.
 */
import { describe, expect, it } from 'vitest'
import {
  goBackToNavigation,
  goForwardToNavigation,
  type NavigationStack,
  popNavigation,
  pushNavigation,
  replaceNavigation,
  resetNavigation,
} from './navigation'
import { nextStack } from './nextStack'
import type { PageName } from './pages'

/**
 * A reset replaces whatever was there, so the reducer's own first page never gets into the stack
 * built here.
 */
const stackOf = (pages: string) =>
  nextStack(undefined, resetNavigation(pages.split(' ').map(page => `${page}Page` as PageName)))
const pagesOf = (stack: NavigationStack) =>
  stack.map(({ component }) => component.replace(/Page$/, '')).join(' ')

describe('nextStack', () => {
  it.each([
    // before, action, after, how many pages stay the same
    ['Settings Login', pushNavigation('RouteLoadPage'), 'Settings Login RouteLoad', 2],
    ['Settings Login', pushNavigation('LoginPage'), 'Settings Login Login', 2],
    ['Settings Login', popNavigation(), 'Settings', 1],
    ['Settings', popNavigation(), 'Settings', 1],
    ['Settings Login', replaceNavigation('RouteLoadPage'), 'Settings RouteLoad', 1],
    ['Settings Login', resetNavigation(['SettingsPage']), 'Settings', 0],
    [
      'RouteLoad StopList Stock StopList Survey Stock',
      goBackToNavigation('StopListPage'),
      'RouteLoad StopList Stock StopList',
      4,
    ],
    ['RouteLoad StopList', goBackToNavigation('StockPage'), 'RouteLoad StopList', 2],
    [
      'RouteLoad StopList',
      goForwardToNavigation(['StopArrivalDetailsPage', 'StopArrivalItemDetailsPage']),
      'RouteLoad StopList StopArrivalDetails StopArrivalItemDetails',
      2,
    ],
    [
      'Settings Login RouteLoad StopList',
      goForwardToNavigation(['SettingsPage', 'LoginPage']),
      'Settings Login',
      0,
    ],
    [
      'RouteLoad Settings StopList',
      goForwardToNavigation(['LoginPage', 'SettingsPage']),
      'RouteLoad Login Settings',
      1,
    ],
  ])('%s, %o: %s', (before, change, after, kept) => {
    const stack = stackOf(before)
    const next = nextStack(stack, change)
    expect(pagesOf(next)).toBe(after)
    // Entries are compared by identity, so a page that was rebuilt under the same name doesn't
    // count as kept: resetting 'Settings Login' to Settings alone keeps 0.
    expect(next.filter(entry => stack.includes(entry))).toHaveLength(kept)
    // Keys must differ even where names repeat, as in 'Settings Login Login'.
    expect(new Set(next.map(({ key }) => key)).size).toBe(next.length)
  })
})
