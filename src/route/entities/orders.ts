import type { OrderRecord } from '../../server/records'
import { normalizeOrders } from '../../server/schemas'
import type { PayloadOf } from '../../store/action'
import { type Case, replaceOn } from '../../store/reducer'
import { idsOf, pickByIds } from '../../util/collections'
import {
  ADD_CONSIGNED_SKU,
  ADD_ORDER_INVOICES,
  ADD_SELECTED_PAYMENT,
  CREATE_NEW_CONSIGNED_SKUS,
  DELETE_ORDER,
  type EntityUpdate,
  JOIN_CONSIGNEE_LOCATION,
  REMOVE_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS,
  REMOVE_SELECTED_PAYMENT,
  RESOLVE_CONSIGNED_SKU,
  RESOLVE_PENDING_PAYMENT,
  SEND_ORDER_LIST,
  SET_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS,
  UPDATE_ENTITY_ACTUALS,
} from '../actions'
import { ORDER, STOP } from '../recordKinds'
import type {
  ConsignedSku,
  ConsignedSkuInWork,
  Id,
  LineItem,
  Order,
  RouteTables,
  SizeSlot,
  Sizes,
  Table,
} from '../records'
import { sumInSlots } from '../rules/sizeSums'
import {
  findSlotInWhole,
  getCountedKinds,
  getFirstActualSize,
  isUnplanned,
  SIZE_KEY_PREFIXES,
  SLOTS,
} from '../rules/sizes'
import { isGivenUp } from '../rules/stopStatus'
import { overtakeLoads } from './load'
import { dropAll, type MergeRules, mapTable, mergeTable, mergeTables, patchAll } from './merge'
import { noteDeleted } from './nextId'
import { NO_DONE_SIZES } from './nothingDone'
import { findPhoneIds, getPhoneId, renameRecords } from './phoneIds'
import { forgetNewPrices, goByPlan, goodsAsPlanned } from './quantitiesAtStops'
import { type RouteEntitiesState, withTables } from './state'

/** Lists of ids name only what is meant. */
const CHANGES: MergeRules = { unitesIds: true, ignoresEmptyLists: false }

/** Whoever says how much it was has counted it, unless he says that it went by the plan. A stop has the sums. */
const noteCount = (table: string, record: object) =>
  table !== 'stops' && Object.keys(record).some(field => /^actual(Pickup)?Size/.test(field))
    ? { byPlan: false, ...record }
    : record

/** Changes records. Some may be gone by now, or known by other ids, when the route was loaded anew at a login. */
function changeRecords(state: RouteEntitiesState, changes: EntityUpdate): RouteEntitiesState {
  const { entities } = state
  const changed = changes as Partial<RouteTables>
  const renamed = renameRecords(changed, findPhoneIds(entities, changed))
  const known = Object.fromEntries(
    Object.entries(renamed).map(([name, table = {}]) => {
      const stored: Table<object> = entities[name as keyof RouteTables]
      const records = Object.entries(table).filter(([id]) => id in stored)
      return [name, Object.fromEntries(records.map(([id, record]) => [id, noteCount(name, record)]))]
    }),
  )
  return { ...state, entities: mergeTables(entities, known, CHANGES) }
}

/**
 * Quantities take a moment to compute: meanwhile the driver may have left the stop, or given it up. What another app
 * delivered isn't computed, and counts also after that.
 */
const isTooLate = (
  { entities }: RouteEntitiesState,
  { args: { selectedStops = [] }, data }: PayloadOf<typeof UPDATE_ENTITY_ACTUALS.SUCCEEDED>,
): boolean =>
  selectedStops.some(({ id }) => entities.stops[id]?.actualDeparture) ||
  Object.keys(data.stops ?? {}).some(id => isGivenUp(entities.stops[id]))

/** The line with what came of it in place of its plan, if each unit of which not all came is that of one line alone. */
function withCount(item: LineItem, order: Order, lines: readonly LineItem[]): LineItem {
  const { planned, actual } = getCountedKinds(order)
  const changed = SLOTS.filter(slot => (order[`${actual}${slot}`] ?? 0) !== (order[`${planned}${slot}`] ?? 0))
  /** Where a line counts what the order has in this slot: two units may share one. */
  const findOwn = (line: LineItem, slot: SizeSlot) =>
    SLOTS.find(own => line[`${planned}${own}`] && findSlotInWhole(line, own, order) === slot)
  const isKnown = changed.every(slot => lines.filter(line => findOwn(line, slot)).length === 1)
  const counted = changed.flatMap(slot => {
    const own = findOwn(item, slot)
    return own ? [[`${planned}${own}`, order[`${actual}${slot}`]]] : []
  })
  return isKnown ? { ...item, ...Object.fromEntries(counted) } : item
}

/**
 * Where only whole orders are checked, their lines went as planned with them, or not at all. Which of several products
 * didn't come of an order nobody knows: none of them is offered to others. At a whole stop all goes by the plan, but for
 * what was sold there, or counted by another app.
 */
function settleParts(
  state: RouteEntitiesState,
  { args: { detailLevel }, data }: PayloadOf<typeof UPDATE_ENTITY_ACTUALS.SUCCEEDED>,
): RouteEntitiesState {
  if (detailLevel === STOP) return goByPlan(state, Object.keys(data.stops ?? {}))
  if (detailLevel !== ORDER) return state
  const { orders, lineItems } = state.entities
  const linesOf = (isSettled: (sizes: Sizes) => boolean) =>
    Object.values(data.orders ?? {})
      .filter(isSettled)
      .flatMap(({ id }) => orders[id]?.lineItems ?? [])
  const refused = linesOf(sizes => getFirstActualSize(sizes) === 0)
  return withTables(state, {
    lineItems: patchAll(
      patchAll(lineItems, refused, () => NO_DONE_SIZES),
      linesOf(sizes => getFirstActualSize(sizes) > 0),
      item => {
        if (isUnplanned(item)) return {}
        const order = orders[item.orderId ?? '']
        const settled = order ? withCount(item, order, pickByIds(lineItems, order.lineItems)) : item
        return { ...goodsAsPlanned(state, settled, item.orderClassId), byPlan: true }
      },
    ),
  })
}

/** The server was told its own id of the order. */
function deleteOrder(state: RouteEntitiesState, serverId: Id): RouteEntitiesState {
  const { entities } = state
  const orderId = getPhoneId(entities.orders, serverId) ?? serverId
  const isOfOrder = (item: LineItem) => item.orderId === orderId
  const lineItems = Object.values(entities.lineItems)
    .filter(isOfOrder)
    .map(({ id }) => id)
  const stops = Object.values(entities.stops).filter(({ orders }) => orders?.includes(orderId))
  return {
    ...noteDeleted(forgetNewPrices(state, { orders: [orderId], lineItems }), [orderId, ...lineItems]),
    entities: {
      ...entities,
      lineItems: dropAll(entities.lineItems, lineItems),
      orders: dropAll(entities.orders, [orderId]),
      stops: patchAll(entities.stops, idsOf(stops), stop => {
        const orders = stop.orders?.filter(id => id !== orderId)
        return { ...sumInSlots(SIZE_KEY_PREFIXES, pickByIds<Order>(entities.orders, orders), stop), orders }
      }),
    },
  }
}

function noteInvoice(
  state: RouteEntitiesState,
  { args, data }: PayloadOf<typeof ADD_ORDER_INVOICES.SUCCEEDED>,
): RouteEntitiesState {
  const { orders } = state.entities
  const order = args.orderKey
    ? Object.values(orders).find(({ key }) => key === args.orderKey)
    : orders[args.orderId ?? '']
  if (!order || !data?.id) return state
  const invoice = {
    orderInvoiceId: data.id,
    orderId: order.id,
    generatedFormId: args.generatedFormId,
    totalValue: args.totalValue,
    orderInvoiceSource: 'SYSTEM',
  }
  const withInvoice = patchAll(orders, [order.id], ({ orderInvoices = [] }) => {
    const isKnown = orderInvoices.some(({ orderInvoiceId }) => orderInvoiceId === invoice.orderInvoiceId)
    return {
      orderInvoices: isKnown
        ? orderInvoices.map(known => (known.orderInvoiceId === data.id ? { ...known, ...invoice } : known))
        : [...orderInvoices, invoice],
    }
  })
  return { ...state, entities: { ...state.entities, orders: withInvoice } }
}

const toConsignedSku = (loan: ConsignedSkuInWork): ConsignedSku => ({
  ...loan,
  sku: loan.sku?.id,
  size1Alias: loan.size1Alias?.id,
  size2Alias: loan.size2Alias?.id,
  size3Alias: loan.size3Alias?.id,
})

/** What follows from the driver's checks. Only what the office is told can make a load that is under way too old. */
export const quantityCase: Case<RouteEntitiesState> = replaceOn(
  UPDATE_ENTITY_ACTUALS.SUCCEEDED,
  (state, answer) => {
    if (isTooLate(state, answer)) return state
    const after = settleParts(changeRecords(state, answer.data), answer)
    return answer.args.mustQueueData ? overtakeLoads(after) : after
  },
)

/** What the driver settles with a customer: quantities and prices of orders, payments, invoices and loans. */
export const orderCases: readonly Case<RouteEntitiesState>[] = [
  replaceOn(SEND_ORDER_LIST.QUEUED, (state, { args: { orderList = [] } }) => {
    // In the tables the payment method is an id.
    const { orders } = normalizeOrders(orderList as readonly OrderRecord[]).entities
    return changeRecords(state, { orders })
  }),
  replaceOn(DELETE_ORDER.SUCCEEDED, (state, { args }) => deleteOrder(state, args.orderId)),

  replaceOn(
    SET_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS,
    (state, { orderId, orderTotalPrice, lineItems }) => ({
      ...state,
      newPrices: {
        orders: { ...state.newPrices.orders, [orderId]: orderTotalPrice },
        lineItems: {
          ...state.newPrices.lineItems,
          ...Object.fromEntries(lineItems.map(item => [item.lineItemId, item.newLineItemTotalPrice])),
        },
      },
    }),
  ),
  replaceOn(REMOVE_NEW_TOTAL_PRICE_TO_ORDER_AND_LINE_ITEMS, (state, { orderId, lineItems }) =>
    forgetNewPrices(state, { orders: [orderId], lineItems: lineItems.map(({ lineItemId }) => lineItemId) }),
  ),
  replaceOn(ADD_ORDER_INVOICES.SUCCEEDED, noteInvoice),

  replaceOn(RESOLVE_PENDING_PAYMENT.QUEUED, (state, { args: { paymentID, amountPayed } }) =>
    withTables(state, {
      locationPendingPayments: patchAll(state.entities.locationPendingPayments, [paymentID], () => ({
        amountPayed,
      })),
    }),
  ),
  replaceOn(ADD_SELECTED_PAYMENT, (state, key) => ({
    ...state,
    selectedPaymentsToReturn: [...state.selectedPaymentsToReturn, key],
  })),
  replaceOn(REMOVE_SELECTED_PAYMENT, (state, key) => ({
    ...state,
    selectedPaymentsToReturn: state.selectedPaymentsToReturn.filter(other => other !== key),
  })),

  replaceOn(RESOLVE_CONSIGNED_SKU.QUEUED, (state, { args: { consignedSku } }) =>
    withTables(state, {
      consignedSkus: mergeTable(state.entities.consignedSkus, { [consignedSku.id]: consignedSku }),
    }),
  ),
  // The stop may be left again, after the office refused how it had ended.
  replaceOn(ADD_CONSIGNED_SKU.QUEUED, (state, { args: { consignedSku } }) => ({
    ...state,
    newConsignedSkus: mapTable(state.newConsignedSkus, loans =>
      mapTable(loans, loan =>
        loan.sku === consignedSku.sku.id && loan.dateConsigned === consignedSku.dateConsigned
          ? { ...loan, isReported: true }
          : loan,
      ),
    ),
  })),
  replaceOn(CREATE_NEW_CONSIGNED_SKUS, (state, { stopId, consignedSkus }) => ({
    ...state,
    newConsignedSkus: { ...state.newConsignedSkus, [stopId]: mapTable(consignedSkus, toConsignedSku) },
  })),

  replaceOn(JOIN_CONSIGNEE_LOCATION, (state, { locationId, consignee }) => {
    const { consignees, locations } = state.entities
    return {
      ...state,
      entities: {
        ...state.entities,
        consignees: { ...consignees, [consignee.id]: { ...consignee, locations: [locationId] } },
        locations: patchAll(locations, [locationId], location => ({
          consignees: [...(location.consignees ?? []), consignee.id],
        })),
      },
    }
  }),
]
