import { describe, expect, it } from 'vitest'
import { formatDuration, getPerformance, getPerformanceText } from './routePerformance'

const NOW = Date.parse('2030-05-06T12:00:00Z')
const planned = {
  plannedDistance: 20_000,
  plannedDeparture: '2030-05-06T08:00:00Z',
  plannedArrival: '2030-05-06T10:00:00Z',
}
const drive = (minutes: number, actualDistance?: number) =>
  getPerformance(
    {
      ...planned,
      actualDistance,
      actualDeparture: '2030-05-06T08:10:00Z',
      actualArrival: new Date(Date.parse('2030-05-06T08:10:00Z') + minutes * 60_000).toISOString(),
    },
    'km',
    NOW,
  )

describe('the performance on a route', () => {
  it.each([
    [210, 17_500, 'route.performance.summary.more.less', 90, -2.5],
    [130, 21_000, 'route.performance.summary.more', 10, 1],
    [100, 19_000, 'route.performance.summary.less', -20, -1],
    [100, 20_040, 'route.performance.summary', -20, 0],
    [130, undefined, 'route.performance.summary.onlytime.more', 10, -20],
    [120, undefined, 'route.performance.summary.onlytime.less', 0, -20],
  ])('after %d minutes and %s metres it says %s', (minutes, metres, text, extraMinutes, extraDistance) => {
    const performance = drive(minutes, metres)
    expect(performance).toMatchObject({ extraMinutes, extraDistance })
    expect(getPerformanceText(performance)).toBe(text)
  })

  it('takes a departure that is not known for now, and without an arrival no time', () => {
    const { plannedMinutes, actualMinutes } = getPerformance(
      { plannedArrival: '2030-05-06T14:05:00Z', actualDeparture: '2030-05-06T08:00:00Z' },
      'mi',
      NOW,
    )
    expect([formatDuration(plannedMinutes), actualMinutes]).toEqual(['2h 5m', 0])
  })
})
