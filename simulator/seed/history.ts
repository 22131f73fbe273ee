import { later } from '../factory'
import { distanceBetween } from '../geography'
import type { Data, Location } from '../records'
import type { CustomerName } from './customers'

const DAYS = 35
const ROUND: readonly (CustomerName | 'warehouse')[] = [
  'warehouse',
  'union',
  'trebol',
  'ancla',
  'pocitos',
  'warehouse',
]

/** Minutes after the start of the day. */
const EVENTS = [
  ['ON_DUTY', 0],
  ['DRIVING_START', 15],
  ['DRIVING_END', 230],
  ['LUNCH_START', 240],
  ['LUNCH_END', 270],
  ['OFF_DUTY', 480],
] as const

/** The last weeks' hours and ways of the first driver, without the Sundays. */
export function addHistory(data: Data, places: Readonly<Record<string, Location>>, now: Date) {
  const driver = data.drivers[0]!
  for (let day = DAYS; day > 0; day--) {
    const morning = new Date(now)
    morning.setDate(morning.getDate() - day)
    morning.setHours(7, 0, 0, 0)
    if (morning.getDay() === 0) continue
    const start = morning.toISOString()
    for (const [eventType, minutes] of EVENTS)
      data.hosEvents.push({
        id: data.nextId('hosEvent'),
        driver: { id: driver.id },
        eventType,
        eventTime: later(start, minutes),
      })
    for (const [index, name] of ROUND.slice(1).entries()) {
      const from = places[ROUND[index]!]!
      const to = places[name]!
      data.mileage.push({
        routeKey: `MVD-${String(412 - day * 2).padStart(4, '0')}`,
        departureTime: later(start, 15 + index * 70),
        distance: Math.round(distanceBetween(from, to) * 1.3),
        departureLocationKey: from.key,
        departureLocationDescription: from.description,
        arrivalLocationKey: to.key,
        arrivalLocationDescription: to.description,
      })
    }
  }
}
