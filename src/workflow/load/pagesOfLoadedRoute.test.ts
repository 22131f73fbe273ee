import { expect, it } from 'vitest'
import type { PageName } from '../../ui/pages'
import { getPagesBelowRoute, getRoutePages } from './pagesOfLoadedRoute'

const notYet = {
  status: 'NOT_STARTED',
  transportCount: 1,
  hasSelectedTransports: false,
  hasBulkArrival: false,
  isLeavingOrigin: false,
} as const
const several = { transportCount: 3 }
const underWay = { status: 'DEPARTED_ORIGIN' } as const

it.each<[Partial<Parameters<typeof getRoutePages>[0]>, string]>([
  [{}, 'RouteAtAGlancePage'],
  [several, 'TransportSelectionPage'],
  [{ status: 'STARTED' }, 'RouteAtAGlancePage'],
  [{ status: 'STARTED', isLeavingOrigin: true }, 'RouteAtAGlancePage LeavingDCPage'],
  [{ status: 'STARTED', isLeavingOrigin: true, transportCount: 0 }, 'RouteAtAGlancePage'],
  [{ status: 'STARTED', ...several }, 'TransportSelectionPage RouteAtAGlancePage'],
  [underWay, 'RouteAtAGlancePage StopListPage'],
  [{ ...underWay, hasBulkArrival: true }, 'RouteAtAGlancePage StopListPage BulkArrivalPage'],
  [{ ...underWay, ...several }, 'TransportSelectionPage'],
  [
    { ...underWay, ...several, hasSelectedTransports: true },
    'TransportSelectionPage RouteAtAGlancePage StopListPage',
  ],
  [{ status: 'ARRIVED_ORIGIN' }, 'RouteAtAGlancePage StopListPage FinancialSummaryPage'],
])('%j: %s', (progress, expected) => {
  expect(getRoutePages({ ...notYet, ...progress }).join(' ')).toBe(`RouteLoadPage ${expected}`)
})

it('keeps what was open before the route', () => {
  const below: readonly PageName[] = ['SettingsPage', 'LoginPage']
  expect(getPagesBelowRoute([...below, 'HosTypeSelectionPage'])).toEqual(below)
  expect(getPagesBelowRoute([...below, 'RouteLoadPage', 'RouteSelectionPage'])).toEqual(below)
})
