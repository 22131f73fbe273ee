/*
 * Keeps account of goods, loans, payments and papers that belong to a route. Adding calls name the
 * route and append to one of its lists, with references replaced by full records. Resolving calls
 * carry only the id of the entry, so they gather the entries of all routes and change the one that
 * matches. Prices are worked out the other way round, from the orders on a route to the price
 * list.
 */
import { byId, get, type Operations, post, referred, routeOf, type ServerCall } from '../operation'
import type { Aliases, HolderMaterial, Id, Ref, Sizes, Time } from '../records'

/** The prices of what is on the truck; those of everything else are a query of their own. */
function pricesOfRoute(call: ServerCall) {
  const lines = routeOf(call).stops.flatMap(stop => stop.orders.flatMap(order => order.lineItems))
  // A set, because the same article can be on many lines; each price is then checked against it
  // once.
  const skus = new Set(lines.map(line => line.sku.id))
  return call.data.skuPrices
    .filter(({ sku }) => skus.has(sku.id))
    .map(({ sku, price, appliedTax, tax }) => ({ sku: { key: sku.key }, price, appliedTax, tax }))
}

type Returned = Sizes & { id: Id; amountReceived?: number | string }

function resolveLoan({ data, body }: ServerCall<Returned>) {
  const { id, amountReceived, ...sizes } = body
  // The body does not say which route the loan is on, so those of all routes are searched.
  const loans = data.routes.flatMap(route => route.consignedSkus)
  // The amount may come as text or not at all: '12.5' is stored as 12.5 and a missing one as 0.
  Object.assign(byId('Loan', loans, id), sizes, { amountReceived: Number(amountReceived ?? 0) })
}

type SentGoods = Sizes &
  Pick<HolderMaterial, 'size1Quantity' | 'size2Quantity' | 'size3Quantity'> & {
    /**
     * Aliases may be partial or absent, unlike the sku and route, which must name a record.
     */
    [Field in keyof Aliases]?: Partial<Ref>
  } & { route: Ref; sku: Ref }

/** With the records in place of references to them. */
function goodsOf({ data, body }: ServerCall<SentGoods>) {
  // The route is taken out so that it does not end up in the stored item. Whatever is not named
  // here passes through in quantities, including the location and date of a loan.
  const { route: _, sku, size1Alias, size2Alias, size3Alias, ...quantities } = body
  const aliases = data.lookups.SizeAlias
  return {
    ...quantities,
    sku: byId('Sku', data.skus, sku.id),
    size1Alias: referred(aliases, size1Alias),
    size2Alias: referred(aliases, size2Alias),
    size3Alias: referred(aliases, size3Alias),
  }
}

function addHolderMaterial(call: ServerCall<SentGoods>) {
  const { data, body } = call
  const id = data.nextId('holderMaterial')
  // The id follows the spread, so the one given out here wins over any in the body.
  byId('Route', data.routes, body.route.id).holderMaterials.push({ ...goodsOf(call), id })
}

type NewLoan = SentGoods & { location: Ref; dateConsigned: Time }

/** Made at one moment for one customer, it is known when it comes again. */
function addLoan(call: ServerCall<NewLoan>) {
  const { data, body } = call
  const { consignedSkus } = byId('Route', data.routes, body.route.id)
  // Location, article and date together identify a loan on its route. Quantities play no part, so
  // the same loan sent with other amounts is still ignored.
  const isKnown = consignedSkus.some(
    ({ location, sku, dateConsigned }) =>
      location.id === body.location.id && sku.id === body.sku.id && dateConsigned === body.dateConsigned,
  )
  if (isKnown) return
  // The spread has to come first: it still holds the location as a bare reference, which the
  // record found below replaces.
  consignedSkus.push({
    ...goodsOf(call),
    id: data.nextId('consignedSku'),
    location: byId('Location', data.locations, body.location.id),
    dateConsigned: body.dateConsigned,
    newRouteConsignedSku: true,
  })
}

interface Payment {
  id: Id
  amountPayed: number | string
  paymentMethod?: Ref
  paymentDocument?: string
}

function resolvePayment({ data, body }: ServerCall<Payment>) {
  const { id, amountPayed, paymentMethod, paymentDocument } = body
  const payments = data.routes.flatMap(route => route.locationPendingPayments)
  // Method and document are written even when they are missing, so resolving a payment again
  // without them clears the earlier values.
  Object.assign(byId('Pending payment', payments, id), {
    amountPayed: Number(amountPayed),
    paymentMethod,
    paymentDocument,
  })
}

function deliverDocument({ data, body }: ServerCall<{ id: Id; delivered: boolean }>) {
  // Documents hang on stops, not on the route, hence the two levels.
  const documents = data.routes.flatMap(route => route.stops.flatMap(stop => stop.stopDocuments))
  byId('Document', documents, body.id).delivered = body.delivered
}

/** What lies on the truck, what customers owe and what they get on paper. */
export const truckOperations = {
  fetchSkuPricesList: get('/SkuOrganizationPriceList/Route/:routeId', pricesOfRoute),
  fetchPaymentMethod: get('/PaymentMethod/RetrieveByOrganization/:id', ({ data }) => data.paymentMethods),
  addConsignedSku: post('/RouteConsignedSku/AddConsignedSku', addLoan, ['route', 'location', 'sku']),
  resolveConsignedSku: post('/RouteConsignedSku/ResolveConsignedSku', resolveLoan, ['id']),
  addHolderMaterial: post('/RouteHolderMaterial', addHolderMaterial, ['route', 'sku']),
  addExtraLineItem: post<{ route: Ref }>(
    '/RouteExtraLineItem',
    ({ data, body: { route, ...item } }) => {
      const id = data.nextId('extraLineItem')
      // Apart from the route, the body is stored as it came, under a new id.
      byId('Route', data.routes, route.id).extraLineItems.push({ ...item, id })
    },
    ['route'],
  ),
  resolvePendingPayment: post('/RouteLocationPendingPayment/ResolvePendingPayment', resolvePayment, [
    'id',
    'amountPayed',
  ]),
  sendDocument: post('/StopDocument/Deliver', deliverDocument, ['id', 'delivered']),
} satisfies Operations
