import { current, produce } from 'immer'
import type { StoredRecord } from '../../persistence/record'
import { normalizeLoadedRoute } from '../../route/rules/loadedRoute'
import type { RouteRecord } from '../../server/records'
import { normalizeRoute } from '../../server/schemas'
import { sum } from '../../util/decimal'
import { createId } from '../../util/id'
import { isRecord } from '../../util/record'

interface Migration {
  /** The `schemaVersion` to which the step leads. */
  readonly version: number
  readonly migrate: (record: StoredRecord) => StoredRecord
}

/** What an older app stored: any field may be missing, and any may hold more fields. */
interface Old {
  [field: string]: Old | undefined
}

const isSet = (value: unknown): boolean => value !== undefined && value !== null && value !== ''
const asOld = (value: unknown) => value as Old
const all = (table: Old | undefined): readonly Old[] => Object.values(table ?? {}).filter(isRecord) as Old[]
const asIds = (list: Old | undefined) => (Array.isArray(list) ? list : []).map(String)

/** A step to that version. It may change the record as it likes: what it's given is a draft, so the stored one stays. */
const to = (version: number, step: (record: Old) => void): Migration => ({
  version,
  migrate: record =>
    produce(record, draft => {
      step(asOld(draft))
    }),
})

/** Moves fields from one record to another, but for those that aren't there. */
function move(from: Old, target: Old, fields: readonly string[]) {
  for (const field of fields) {
    if (field in from) target[field] = from[field]
    delete from[field]
  }
}

const getTables = ({ route }: Old) => route?.entities?.entities

/** The transport was known of each line item; now it's the stop's. */
function takeTransport(stop: Old, lineItem: Old) {
  if (!lineItem.transport) return
  stop.transport ??= lineItem.transport
  delete lineItem.transport
}

const POPUPS = {
  startRoutePopupVisible: 'startRoutePopup',
  startHosPopupVisible: 'startHosPopup',
  leaveDCPopupVisible: 'leaveDCPopup',
  assignmentPopUpVisible: 'routeAssignmentPopup',
}

const TABLES_WITH_UNITS = [
  'routes',
  'manifests',
  'stops',
  'consignedSkus',
  'holderMaterials',
  'lineItems',
  'skus',
]

/**
 * In order. A phone may be updated after months, in the middle of a day and with writes that the office doesn't have
 * yet: so nothing is thrown away, and a step stays as it is once phones have taken it. When a stored branch changes
 * its form, add a step at the end: its version is from then on that of the stored state.
 */
export const migrations: readonly Migration[] = [
  // Routes were stored nested, as they came; since then as tables.
  to(2, ({ route }) => {
    if (!route?.route?.stops) return
    for (const stop of all(route.route.stops)) {
      for (const order of all(stop.orders)) {
        for (const lineItem of all(order.lineItems)) takeTransport(stop, lineItem)
      }
    }
    const loaded = normalizeLoadedRoute(current(route.route) as unknown as RouteRecord)
    route.entities = { ...route.entities, ...asOld(normalizeRoute(loaded)) }
    delete route.route
    delete route.isFetchingRouteDetails
  }),

  // Loads are marked by id.
  to(3, ({ route }) => {
    for (const field of ['transportsSelected', 'transportsExpanded']) {
      const ids = route?.transport?.[field]
      if (route?.transport && Array.isArray(ids)) {
        route.transport[field] = asOld(Object.fromEntries(ids.map(id => [id, true])))
      }
    }
  }),

  // The load belongs to the stop, also in tables.
  to(4, record => {
    const tables = getTables(record)
    if (!tables?.transports) return
    for (const stop of all(tables.stops)) {
      for (const orderId of asIds(stop.orders)) {
        for (const lineItemId of asIds(tables.orders?.[orderId]?.lineItems)) {
          const lineItem = tables.lineItems?.[lineItemId]
          if (lineItem) takeTransport(stop, lineItem)
        }
      }
    }
  }),

  // A second queue holds what can wait.
  to(5, ({ queue }) => {
    if (!queue?.requests) return
    queue.lowerPriorityRequests ??= {}
    queue.normalPriorityRequests = queue.requests
    delete queue.requests
  }),

  // A dialog keeps more than whether it's open.
  to(6, ({ ui }) => {
    if (!ui || !Object.keys(POPUPS).some(flag => ui[flag])) return
    for (const [flag, popup] of Object.entries(POPUPS)) {
      ui[popup] = { ...ui[popup], isVisible: asOld(Boolean(ui[flag])) }
      delete ui[flag]
    }
  }),

  // The routes to choose from got a branch of their own.
  to(7, record => {
    const { route } = record
    const fields = ['routeViews', 'isFetchingRouteViews', 'filter', 'dateFilter', 'routeViewSelected']
    if (!route || !fields.some(field => field in route)) return
    record.routeView = {
      ...record.routeView,
      routeViews: {},
      filter: asOld(''),
      routeViewSelected: {},
    }
    move(route, record.routeView, fields)
  }),

  // Each unit stands once, and others name it.
  to(8, record => {
    const tables = getTables(record)
    if (!tables) return
    const units = { ...tables.sizeAliases }
    for (const entity of TABLES_WITH_UNITS.flatMap(name => all(tables[name]))) {
      for (const slot of [1, 2, 3]) {
        const field = [`size${slot}Alias`, `size${slot}AliasConfig`].find(name => isSet(entity[name]))
        const unit = field && entity[field]
        if (!field || !isRecord(unit)) continue
        units[String(unit.id)] = { ...units[String(unit.id)], ...unit } as Old
        entity[field] = asOld(unit.id)
      }
    }
    tables.sizeAliases = units
  }),

  // Prices change without the articles.
  to(9, record => {
    const entities = record.route?.entities
    if (!entities?.entities?.skus) return
    entities.skuPrices ??= {}
    for (const [id, sku] of Object.entries(entities.entities.skus)) {
      if (!sku || !isSet(sku.price)) continue
      entities.skuPrices[id] = sku.price
      delete sku.price
    }
  }),

  // Where nobody had arrived yet, the driver was looking at the stop's details.
  to(10, record => {
    const stop = record.route?.stop
    const selected = stop?.selectedStop
    if (!stop || !selected) return
    if (!getTables(record)?.stops?.[String(selected)]?.actualArrival) stop.isDetails = asOld(true)
  }),

  // What a load holds is a plan, like all that wasn't counted.
  to(11, record => {
    for (const manifest of all(getTables(record)?.manifests)) {
      for (const slot of [1, 2, 3]) {
        if (manifest[`size${slot}`]) manifest[`plannedSize${slot}`] = manifest[`size${slot}`]
      }
    }
  }),

  // Kinds of stops are a table like the others.
  to(12, ({ route }) => {
    const entities = route?.entities
    if (!entities?.stopTypes) return
    const types = Array.isArray(entities.stopTypes) ? all(entities.stopTypes) : []
    entities.entities = {
      ...entities.entities,
      stopTypes: {
        ...entities.entities?.stopTypes,
        ...Object.fromEntries(types.map(type => [String(type.id), type])),
      },
    }
    delete entities.stopTypes
  }),

  // What the driver picks isn't one of the server's records.
  to(13, ({ route }) => {
    const entities = route?.entities
    if (entities?.entities) {
      move(entities.entities, entities, ['totalOfPaymentsToReturn', 'selectedPaymentsToReturn'])
    }
  }),

  // Orders know what they cost.
  to(14, record => {
    const tables = getTables(record)
    for (const order of all(tables?.orders)) {
      const prices = asIds(order.lineItems).map(id => tables?.lineItems?.[id]?.totalPrice)
      order.totalPrice = asOld(sum(prices.map(price => Number(price ?? 0))))
    }
  }),

  // Kinds of hours are the company's settings.
  to(15, record => {
    if (!record.driver?.hosTypes) return
    record.configuration ??= {}
    move(record.driver, record.configuration, ['hosTypes'])
  }),

  // Without a network a driver can be in without a session.
  to(16, record => {
    record.security ??= {}
    const { security } = record
    if ('isAuthenticated' in security) {
      security.isLoggedIn ??= security.isAuthenticated
      security.hasValidSession ??= security.isAuthenticated
      delete security.isAuthenticated
    }
  }),

  // What can wait is found by its id.
  to(17, record => {
    record.queue ??= {}
    const { queue } = record
    queue.normalPriorityRequests ??= asOld([])
    if (Array.isArray(queue.lowerPriorityRequests)) {
      const items = all(queue.lowerPriorityRequests).map(item => {
        const queueId = createId()
        return [queueId, { ...item, args: { ...item.args, queueId: asOld(queueId) } }]
      })
      queue.lowerPriorityRequests = Object.fromEntries(items)
    }
    queue.lowerPriorityRequests ??= {}
  }),

  // Payment methods got a branch of their own.
  to(18, record => {
    const tables = getTables(record)
    if (!tables?.paymentMethods) return
    record.paymentMethod ??= {}
    move(tables, record.paymentMethod, ['paymentMethods'])
  }),

  // An order may be paid in several ways.
  to(19, record => {
    const { paymentMethod } = record
    for (const [orderId, change] of Object.entries(paymentMethod?.paymentMethodsChangedToOrder ?? {})) {
      if (!change || change.orderPayments) continue
      const { paymentMethodId } = change
      const payment = {
        sequence: 1,
        amount: getTables(record)?.orders?.[orderId]?.totalPrice,
        paymentMethod: paymentMethod?.paymentMethods
          ? paymentMethod.paymentMethods[String(paymentMethodId)]
          : { id: paymentMethodId },
      }
      change.orderPayments = asOld([payment])
      delete change.paymentMethodId
    }
  }),
]
