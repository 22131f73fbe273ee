import { makeLineItem, makeLocation, makeOrder, makeRoute, makeStop } from '../factory'
import type { Data } from '../records'
import { seedDay } from './day'

const ORDERS_PER_STOP = 5
/** 20 lines in every three orders. */
const linesOf = (order: number) => (order % 3 === 0 ? 6 : 7)

const STREETS = ['Rivera', 'Canelones', 'Maldonado', 'Durazno', 'Soriano', 'Mercedes', 'Uruguay', 'Paysandú']

/** The day with one route of so many stops in place of the ordinary one, the same each time. */
export function seedHugeDay(now: Date, stopCount: number): Data {
  const data = seedDay(now)
  const [route] = data.routes
  const { plannedStart, origin, driverAssignments, equipmentAssignments } = route!
  const [orderClass] = data.lookups.OrderClass
  const [paymentMethod] = data.paymentMethods
  const products = data.skus.filter(({ secondaryQty, skuType }) => secondaryQty && skuType?.key === 'BEV')

  const stops = Array.from({ length: stopCount }, (_, stop) => {
    const location = makeLocation(data, {
      description: `Kiosco ${stop + 1}`,
      addressLine1: `${STREETS[stop % STREETS.length]} ${1000 + stop * 3}`,
      latitude: -34.92 + (stop % 20) * 0.002,
      longitude: -56.2 + Math.floor(stop / 20) * 0.004,
    })
    data.locations.push(location)
    const orders = Array.from({ length: ORDERS_PER_STOP }, (_, index) => {
      const order = stop * ORDERS_PER_STOP + index
      const lineItems = Array.from({ length: linesOf(order) }, (_, line) =>
        makeLineItem(data, {
          sku: products[(order + line) % products.length],
          plannedSize1: 1 + ((order + line) % 9),
        }),
      )
      return makeOrder(data, { orderClass, paymentMethod, lineItems })
    })
    return makeStop(data, { location, orders })
  })
  data.routes = [
    makeRoute(data, {
      key: `HUGE-${stopCount}`,
      description: `${stopCount} stops`,
      plannedStart: plannedStart!,
      origin,
      stops,
      driverAssignments,
      equipmentAssignments,
    }),
  ]
  return data
}
