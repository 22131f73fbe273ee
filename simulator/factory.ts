import { distanceBetween, lengthOf, pathOf } from './geography'
import type { AliasConfigs, Data, LineItem, Location, Order, Route, Sku, Stop, Time } from './records'
import { sumUpRoute, sumUpStop } from './sizes'

/** Defaults, where the fields leave something open. */
const complete = <Item extends object>(defaults: Item, fields: Partial<Item>): Item => {
  const given = Object.entries(fields).filter(([, value]) => value !== undefined)
  return { ...defaults, ...Object.fromEntries(given) }
}

const organizationOf = ({ lookups }: Data) => lookups.Organization[0]!

function makeSku(data: Data): Sku {
  const id = data.nextId('sku')
  return {
    id,
    key: String(id).padStart(18, '0'),
    description: `Product ${id}`,
    brand: 'House brand',
    organization: organizationOf(data),
    baseUnit: data.lookups.SizeAlias.find(({ preferredSize }) => preferredSize === 1),
  }
}

export function makeLocation(data: Data, fields: Partial<Location> = {}): Location {
  const id = data.nextId('location')
  return complete<Location>(
    {
      id,
      key: String(id),
      description: `Customer ${id}`,
      addressLine1: `Main Street ${id}`,
      city: 'Montevideo',
      country: 'UY',
      latitude: -34.9,
      longitude: -56.16,
      organization: organizationOf(data),
      consignees: [],
      locationOverrideTimeWindows: [],
      locationPaymentMethods: [],
    },
    fields,
  )
}

function unitsBySlot(sku: Sku): AliasConfigs {
  const units = [sku.tertiaryUnit, sku.secondaryUnit, sku.baseUnit].flatMap(unit => unit ?? [])
  return Object.fromEntries(units.map(unit => [`size${unit.preferredSize}AliasConfig`, unit]))
}

const PACKAGES_PER_PALLET = 60

/** Of a line, whether it is to be delivered or collected. */
const packagesOf = (line: Partial<LineItem>, { secondaryQty = 1 }: Sku) =>
  (line.plannedSize1 ?? line.plannedPickupSize1 ?? 0) +
  (line.plannedSize2 ?? line.plannedPickupSize2 ?? 0) / secondaryQty +
  (line.plannedSize3 ?? 0) * PACKAGES_PER_PALLET

const toCents = (amount: number) => Math.round(amount * 100) / 100

export function makeLineItem(data: Data, fields: Partial<LineItem> = {}): LineItem {
  const id = data.nextId('lineItem')
  const sku = fields.sku ?? data.skus[0] ?? makeSku(data)
  const { price = 100, tax = 0 } = data.skuPrices.find(({ sku: { id } }) => id === sku.id) ?? {}
  const unitPrice = toCents(price * (1 + tax / 100))
  return complete<LineItem>(
    {
      id,
      key: `L${id}`,
      lineItemID: String(id),
      sku,
      ...unitsBySlot(sku),
      allowShort: true,
      udfs: [],
      unitPrice,
      unitTaxSize1: toCents((price * tax) / 100),
      totalPrice: toCents(unitPrice * packagesOf(fields, sku)),
    },
    fields,
  )
}

export function makeOrder(data: Data, fields: Partial<Order> = {}): Order {
  const id = data.nextId('order')
  return complete<Order>(
    {
      id,
      key: `O${id}`,
      number: String(id),
      allowShort: true,
      lineItems: [],
      orderInvoices: [],
      orderPayments: [],
    },
    fields,
  )
}

export function makeStop(data: Data, fields: Partial<Stop> = {}): Stop {
  const id = data.nextId('stop')
  const stop: Stop = complete<Stop>(
    {
      id,
      key: `S${id}`,
      stopType: data.lookups.StopType[0]!,
      plannedSequenceNum: 1,
      orders: [],
      stopDocuments: [],
      stopEtaListeners: [],
      positions: [],
      udfs: [],
    },
    fields,
  )
  sumUpStop(stop)
  return stop
}

const MINUTE = 60_000
const MINUTES_AT_A_STOP = 15
/** In metres a minute, through the city. */
const SPEED = 400

export const later = (time: Time, minutes: number): Time =>
  new Date(Date.parse(time) + minutes * MINUTE).toISOString()

/** The day as people there call it, as the office writes dates. */
export const dayOf = (time: Time): Time => `${new Date(time).toLocaleDateString('sv')}T00:00:00.000Z`

/** Gives the stops their numbers and times, in the order in which they stand. */
function schedule(route: Route, start: Time) {
  let place = route.origin
  let time = later(start, 20)
  route.plannedStart = start
  route.plannedDeparture = time
  const driveTo = (next: Location | undefined) => {
    if (place && next) time = later(time, 2 + Math.ceil(distanceBetween(place, next) / SPEED))
    place = next ?? place
  }
  route.stops.forEach((stop, index) => {
    driveTo(stop.location)
    stop.plannedSequenceNum = index + 1
    stop.plannedArrival = time
    stop.projectedArrival = time
    time = later(time, MINUTES_AT_A_STOP)
    stop.plannedDeparture = time
    stop.projectedDeparture = time
  })
  driveTo(route.destination)
  route.plannedArrival = time
  route.plannedComplete = later(time, 30)
}

/** A route that starts at `plannedStart`, with its stops in the order in which they are given. */
export function makeRoute(data: Data, fields: Partial<Route> & { plannedStart: Time }): Route {
  const id = data.nextId('route')
  const { origin, destination = origin, stops = [] } = fields
  const route: Route = complete<Route>(
    {
      id,
      key: `R${id}`,
      description: `Route ${id}`,
      status: 'NOT_STARTED',
      date: dayOf(fields.plannedStart),
      organization: organizationOf(data),
      totalStops: stops.length,
      lastStopIsDestination: false,
      stops,
      destination,
      origLatitude: origin?.latitude,
      origLongitude: origin?.longitude,
      destLatitude: destination?.latitude,
      destLongitude: destination?.longitude,
      driverAssignments: [],
      equipmentAssignments: [],
      helperAssignments: [],
      manifests: [],
      additionalMaterials: [],
      holderMaterials: [],
      notLoadedSkus: [],
      consignedSkus: [],
      extraLineItems: [],
      locationPendingPayments: [],
      driverPendingBalances: [],
    },
    fields,
  )
  schedule(route, fields.plannedStart)
  route.plannedDistance = lengthOf(pathOf(route))
  sumUpRoute(route)
  return route
}
