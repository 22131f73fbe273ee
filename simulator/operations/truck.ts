import { byId, get, type Operations, post, referred, routeOf, type ServerCall } from '../operation'
import type { Aliases, HolderMaterial, Id, Ref, Sizes } from '../records'

/** The prices of what is on the truck; those of everything else are a query of their own. */
function pricesOfRoute(call: ServerCall) {
  const lines = routeOf(call).stops.flatMap(stop => stop.orders.flatMap(order => order.lineItems))
  const skus = new Set(lines.map(line => line.sku.id))
  return call.data.skuPrices
    .filter(({ sku }) => skus.has(sku.id))
    .map(({ sku, price, appliedTax, tax }) => ({ sku: { key: sku.key }, price, appliedTax, tax }))
}

type Returned = Sizes & { id: Id; amountReceived?: number | string }

function resolveLoan({ data, body }: ServerCall<Returned>) {
  const { id, amountReceived, ...sizes } = body
  const loans = data.routes.flatMap(route => route.consignedSkus)
  Object.assign(byId('Loan', loans, id), sizes, { amountReceived: Number(amountReceived ?? 0) })
}

type SentMaterial = Omit<HolderMaterial, 'id' | 'sku' | 'transport' | keyof Aliases> & {
  route: Ref
  sku: Ref
} & { [Field in keyof Aliases]?: Partial<Ref> }

function addHolderMaterial({ data, body }: ServerCall<SentMaterial>) {
  const { route, sku, size1Alias, size2Alias, size3Alias, ...quantities } = body
  const aliases = data.lookups.SizeAlias
  byId('Route', data.routes, route.id).holderMaterials.push({
    ...quantities,
    id: data.nextId('holderMaterial'),
    sku: byId('Sku', data.skus, sku.id),
    size1Alias: referred(aliases, size1Alias),
    size2Alias: referred(aliases, size2Alias),
    size3Alias: referred(aliases, size3Alias),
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
  Object.assign(byId('Pending payment', payments, id), {
    amountPayed: Number(amountPayed),
    paymentMethod,
    paymentDocument,
  })
}

function deliverDocument({ data, body }: ServerCall<{ id: Id; delivered: boolean }>) {
  const documents = data.routes.flatMap(route => route.stops.flatMap(stop => stop.stopDocuments))
  byId('Document', documents, body.id).delivered = body.delivered
}

/** What lies on the truck, what customers owe and what they get on paper. */
export const truckOperations = {
  fetchSkuPricesList: get('/SkuOrganizationPriceList/Route/:routeId', pricesOfRoute),
  fetchPaymentMethod: get('/PaymentMethod/RetrieveByOrganization/:id', ({ data }) => data.paymentMethods),
  /** Today's loans are the customer's debt from the next route on. */
  addConsignedSku: post<{ location: Ref; sku: Ref }>(
    '/RouteConsignedSku/AddConsignedSku',
    ({ data, body }) => {
      data.submissions.loans.push(body)
    },
    ['location', 'sku'],
  ),
  resolveConsignedSku: post('/RouteConsignedSku/ResolveConsignedSku', resolveLoan, ['id']),
  addHolderMaterial: post('/RouteHolderMaterial', addHolderMaterial, ['route', 'sku']),
  addExtraLineItem: post<{ route: Ref }>(
    '/RouteExtraLineItem',
    ({ data, body }) => {
      data.submissions.extraLineItems.push(body)
    },
    ['route'],
  ),
  resolvePendingPayment: post('/RouteLocationPendingPayment/ResolvePendingPayment', resolvePayment, [
    'id',
    'amountPayed',
  ]),
  sendDocument: post('/StopDocument/Deliver', deliverDocument, ['id', 'delivered']),
} satisfies Operations
