import { dayOf, later, makeLineItem, makeOrder, makeRoute, makeStop } from '../factory'
import type {
  Data,
  LineItem,
  Manifest,
  Order,
  OrderClass,
  PaymentMethod,
  Route,
  Sku,
  Stop,
  Time,
  Transport,
} from '../records'
import { addLocations, type CustomerName } from './customers'
import { addHistory } from './history'
import { createOffice } from './office'
import { addPeople } from './people'
import { addProducts, type ProductName } from './products'
import { createSurveys } from './surveys'

/** Cases, loose units and pallets; a single number means cases, or units of what doesn't come in cases. */
type Quantity = number | readonly [cases: number, units?: number, pallets?: number]
type Goods = { readonly [Name in ProductName]?: Quantity }

interface Visit {
  readonly customer: CustomerName
  readonly sales: readonly Goods[]
  readonly pickup?: Goods
  /** Comes with the first order and costs nothing. */
  readonly gift?: Goods
  /** Goods that go back because they are spoilt. */
  readonly broken?: Goods
  readonly pays?: 'cash' | 'card' | 'check' | 'account'
  readonly documents?: readonly string[]
}

const MORNING: readonly Visit[] = [
  {
    customer: 'trebol',
    sales: [
      { water: [10, 0, 1], sparkling: 20, cola: [12, 0, 1] },
      { lagerCan: 15, stout: 5 },
    ],
    pays: 'account',
    documents: ['Delivery note', 'Price list for May'],
  },
  {
    customer: 'duende',
    sales: [
      { lager: 8, colaGlass: 5 },
      { keg: 2, ice: 6 },
    ],
    pickup: { emptyBeer: 7 },
    pays: 'card',
  },
  { customer: 'puerta', sales: [{ cola: [4, 3], grapefruit: 3, water: 6 }] },
  { customer: 'tango', sales: [{ colaGlass: 4, sparkling: [2, 4], wine: 1 }], pickup: { emptyCola: 3 } },
  { customer: 'faro', sales: [{ lagerCan: 3, cola: 2 }, { water: 4 }] },
  {
    customer: 'ancla',
    sales: [{ lager: 12, lagerCan: [2, 6] }, { wine: 2 }],
    pickup: { emptyBeer: 10, emptyCola: 2 },
    pays: 'check',
  },
  { customer: 'palermo', sales: [{ water: 3, cola: 3, ice: 4 }], gift: { sparkling: 1 } },
  {
    customer: 'rodo',
    sales: [
      { cola: 6, grapefruit: 4 },
      { lagerCan: 4, water: [5, 6] },
    ],
  },
]

const AFTERNOON: readonly Visit[] = [
  {
    customer: 'rambla',
    sales: [
      { keg: 4, ice: 10 },
      { water: 8, sparkling: 6 },
    ],
    pickup: { emptyKeg: 3 },
    pays: 'card',
    documents: ['Loan contract for the tap'],
  },
  {
    customer: 'vuelta',
    sales: [
      { stout: 10, keg: 3 },
      { lager: 6, wine: 1 },
    ],
    pickup: { emptyBeer: 6 },
    pays: 'card',
  },
  { customer: 'ellauri', sales: [{ wine: 9 }, { sparkling: [4, 3] }], pays: 'check' },
  {
    customer: 'pocitos',
    sales: [
      { wine: 4, sparkling: 8 },
      { lager: 5, colaGlass: 5 },
    ],
    pickup: { emptyBeer: 4, emptyCola: 5 },
  },
  { customer: 'brasil', sales: [{ cola: 5, water: 5, lagerCan: [2, 12] }], broken: { cola: 2 } },
  { customer: 'trebol', sales: [{ lager: 10, wine: 3 }], pickup: { emptyBeer: 12 }, pays: 'account' },
  { customer: 'blanqueada', sales: [{ lager: 7, grapefruit: 2 }, { ice: 5 }], pickup: { emptyBeer: 6 } },
]

const OTHER_ROUTE: readonly Visit[] = [
  { customer: 'puerto', sales: [{ lager: 6, keg: 1 }], pickup: { emptyBeer: 5 } },
  { customer: 'union', sales: [{ cola: 8, water: 10 }] },
  { customer: 'reducto', sales: [{ cola: 3, lagerCan: 2 }, { ice: 8 }] },
]

const QUARTER_HOUR = 15 * 60_000

/** The day begins soon, so that whoever tries it is on time. */
const startAfter = (now: Date): Time =>
  new Date((Math.floor(now.getTime() / QUARTER_HOUR) + 1) * QUARTER_HOUR).toISOString()

/** A day of a beverage distributor in Montevideo, before anybody has started. */
export function seedDay(now: Date): Data {
  const data = createOffice(now.toISOString())
  const { nextId, lookups } = data
  const people = addPeople(data)
  const products = addProducts(data)
  const places = addLocations(data)
  places.puerta.creditLimit = 1500
  const accepts = (paymentMethod: PaymentMethod, limit?: number) => ({
    id: nextId('locationPaymentMethod'),
    paymentMethod,
    limit,
  })
  places.ancla.locationPaymentMethods = [accepts(people.cash, 5000), accepts(people.check)]
  places.pocitos.locationPaymentMethods = [accepts(people.cash, 2000), accepts(people.card, 20_000)]
  const start = startAfter(now)
  const [sale, packaging, broken] = lookups.OrderClass
  const [cases, units] = lookups.SizeAlias
  const [, , depotType] = lookups.StopType

  const makeLines = (goods: Goods, kind: 'plannedSize' | 'plannedPickupSize'): LineItem[] =>
    Object.entries(goods).map(([name, quantity]) => {
      const sku = products[name as ProductName]
      const [inCases, loose, pallets] = typeof quantity === 'number' ? [quantity] : quantity
      const sizes = sku.secondaryUnit
        ? { [`${kind}1`]: inCases, [`${kind}2`]: loose || undefined, [`${kind}3`]: pallets }
        : { [`${kind}2`]: inCases }
      return makeLineItem(data, { sku, ...sizes })
    })

  const makeVisit = (visit: Visit, transport?: Transport): Stop => {
    const paymentMethod = people[visit.pays ?? 'cash']
    const sales = visit.sales.map(goods =>
      makeOrder(data, { orderClass: sale, paymentMethod, lineItems: makeLines(goods, 'plannedSize') }),
    )
    const gifts = makeLines(visit.gift ?? {}, 'plannedSize')
    for (const line of gifts) Object.assign(line, { bonusKey: 'SUMMER', totalPrice: 0 })
    sales[0]?.lineItems.push(...gifts)
    const takeBack = (orderClass: OrderClass | undefined, goods: Goods | undefined): Order[] =>
      goods
        ? [makeOrder(data, { orderClass, paymentMethod, lineItems: makeLines(goods, 'plannedPickupSize') })]
        : []
    return makeStop(data, {
      location: places[visit.customer],
      transport,
      orders: [...sales, ...takeBack(packaging, visit.pickup), ...takeBack(broken, visit.broken)],
      stopDocuments: (visit.documents ?? []).map(documentDescription => {
        const id = nextId('stopDocument')
        const documentNumber = documentDescription.startsWith('Price list') ? undefined : `A-${id}`
        return { id, documentDescription, documentNumber }
      }),
    })
  }

  const date = dayOf(start)
  const firstLoad: Transport = { id: nextId('transport'), key: 'LOAD-1', date }
  const secondLoad: Transport = { id: nextId('transport'), key: 'LOAD-2', date }
  const route = makeRoute(data, {
    key: 'MVD-0412',
    description: 'Centre and coast',
    plannedStart: start,
    origin: places.warehouse,
    stops: [
      ...MORNING.map(visit => makeVisit(visit, firstLoad)),
      makeStop(data, {
        stopType: depotType,
        location: places.warehouse,
        instructions: 'Take the second load',
      }),
      ...AFTERNOON.map(visit => makeVisit(visit, secondLoad)),
    ],
    driverAssignments: [{ id: nextId('routeDriver'), driver: people.lucia }],
    equipmentAssignments: [{ id: nextId('routeEquipment'), equipment: data.equipment[0]!, principal: true }],
    helperAssignments: [{ id: nextId('routeHelper'), helper: people.bruno }],
  })
  const otherRoute = makeRoute(data, {
    key: 'MVD-0413',
    description: 'North',
    plannedStart: start,
    origin: places.warehouse,
    stops: OTHER_ROUTE.map(visit => makeVisit(visit)),
    driverAssignments: [{ id: nextId('routeDriver'), driver: people.mateo }],
    equipmentAssignments: [{ id: nextId('routeEquipment'), equipment: data.equipment[1]!, principal: true }],
  })
  data.routes = [route, otherRoute]

  const material = (sku: Sku, quantity: number, sizeAlias = cases!) => ({
    id: nextId('material'),
    sku,
    quantity,
    sizeAlias,
    transport: firstLoad,
  })
  route.manifests = manifestsOf(data, route)
  route.additionalMaterials = [material(products.water, 5), material(products.ice, 10, units)]
  route.notLoadedSkus = [material(products.stout, 1)]
  route.holderMaterials = [
    { id: nextId('holderMaterial'), sku: products.crate, size2Quantity: 40, size2Alias: units },
    { id: nextId('holderMaterial'), sku: products.emptyKeg, size2Quantity: 6, size2Alias: units },
  ]
  route.consignedSkus = (['ancla', 'pocitos'] as const).map(customer => ({
    id: nextId('consignedSku'),
    location: places[customer],
    sku: products.crate,
    plannedSize1: 10,
    size1Alias: units,
    amount: 2500,
    dateConsigned: daysFrom(now, -20),
  }))
  route.driverPendingBalances = [
    { id: nextId('balance'), driver: people.lucia, amount: 350, description: 'Cash missing last Friday' },
  ]
  route.locationPendingPayments = (
    [
      ['duende', 12600, -35, -5],
      ['duende', 4880, -9, 21],
      ['puerta', 7320, -50, -20],
    ] as const
  ).map(([customer, amount, sold, due]) => {
    const id = nextId('pendingPayment')
    return {
      id,
      location: places[customer],
      amount,
      documentKey: `F-${id}`,
      invoice: `F-${id}`,
      remark: due < 0 ? 'Reminded by phone' : '',
      saleDate: daysFrom(now, sold),
      dueDate: daysFrom(now, due),
    }
  })
  // A colleague calls at the same supermarket today.
  route.stops[0]!.stopEtaListeners = [
    {
      id: nextId('etaListener'),
      location: places.trebol,
      route: {
        id: otherRoute.id,
        organization: otherRoute.organization,
        driverAssignments: otherRoute.driverAssignments,
      },
      plannedArrival: later(start, 90),
      projectedArrival: later(start, 105),
    },
  ]
  // The office has printed this one already.
  const invoiced = route.stops[4]!.orders[0]!
  invoiced.orderInvoices.push({
    id: nextId('orderInvoice'),
    order: { id: invoiced.id },
    printedFormId: '70412',
    generatedFormId: 'E0070412',
    totalValue: invoiced.lineItems.reduce((total, { totalPrice = 0 }) => total + totalPrice, 0),
    orderInvoiceSource: 'OFFICE',
  })
  data.surveys = createSurveys(data)
  addHistory(data, places, now)
  return data
}

const daysFrom = (now: Date, days: number): Time => later(now.toISOString(), days * 24 * 60)

/** What was put on the truck: all that is to be delivered, by load and product. */
function manifestsOf({ nextId }: Data, { stops }: Route): Manifest[] {
  const manifests = new Map<string, Manifest>()
  for (const { transport, orders } of stops)
    for (const line of orders.flatMap(order => order.lineItems)) {
      const { sku, plannedSize1 = 0, plannedSize2 = 0, plannedSize3 = 0 } = line
      if (plannedSize1 + plannedSize2 + plannedSize3 === 0) continue
      const key = `${transport?.id} ${sku.id}`
      const manifest = manifests.get(key) ?? {
        id: nextId('manifest'),
        sku,
        transport,
        size1Alias: line.size1AliasConfig,
        size2Alias: line.size2AliasConfig,
        size3Alias: line.size3AliasConfig,
        udfs: [{ id: nextId('udf'), key: 'LOTE', value: `L${sku.id % 1000}` }],
      }
      manifest.size1 = (manifest.size1 ?? 0) + plannedSize1
      manifest.size2 = (manifest.size2 ?? 0) + plannedSize2
      manifest.size3 = (manifest.size3 ?? 0) + plannedSize3
      manifests.set(key, manifest)
    }
  return [...manifests.values()]
}
