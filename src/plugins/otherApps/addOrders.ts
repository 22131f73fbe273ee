import { INTEGRATION_WORKER_ADD_ORDERS } from '../../calls/phone/actions'
import { pushItem } from '../../calls/queue/actions'
import { getNormalPriorityRequests } from '../../calls/queue/selectors'
import { ADD_ORDER, FETCH_SKU_ID, type OrderOfOtherApp, syncRoute } from '../../route/actions'
import { NO_DONE_SIZES } from '../../route/entities/nothingDone'
import { withoutNames } from '../../route/jobs/integrationDeliverOrder'
import { sumChildSizes } from '../../route/rules/sizeSums'
import { fillMissingSizes, hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import { isGivenUp } from '../../route/rules/stopStatus'
import { getActiveRouteId, getAllStops, getRawOrders } from '../../route/selectors'
import { prospectOf } from '../../server/apiError'
import type { NewOrder } from '../../server/operations/orders'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { readOwn } from '../../util/record'

export const tellNotAdded = notice('driver.integration.order.notAdded', NOTIFICATION_TYPE_ERROR)

/** By this the office knows an order that comes a second time. */
const keyOf = ({ order, stopKey }: OrderOfOtherApp) => `${stopKey}-${order.number}`

/** What waits in the queue: orders whose articles are looked up, and those that are added. */
const getKeysUnderWay = (state: RootState) =>
  getNormalPriorityRequests(state).flatMap(({ args }) => {
    const { handedIn = [], order } = args as Partial<{
      handedIn: readonly OrderOfOtherApp[]
      order: NewOrder
    }>
    return [...handedIn.map(keyOf), order?.key]
  })

/** Tells that an order of this number is still on its way to the stop. */
export const isBeingAdded = (state: RootState, stopKey: string | undefined, number: unknown): boolean =>
  getKeysUnderWay(state).includes(`${stopKey}-${number}`)

/** An order may come twice, or be there with a reload meanwhile. */
function isNew(state: RootState, handedIn: OrderOfOtherApp): boolean {
  const stop = getAllStops(state).find(({ key }) => key === handedIn.stopKey)
  const isThere = stop?.orders?.some(
    id => String(getRawOrders(state)[id]?.number) === String(handedIn.order.number),
  )
  return !isThere && !getKeysUnderWay(state).includes(keyOf(handedIn))
}

/** Other apps name articles by key. The order goes on from here once the office has said which these are. */
const lookUp =
  (orders: readonly OrderOfOtherApp[]) =>
  ({ state }: Now): Sendable => {
    const handedIn = orders.filter(order => isNew(state, order))
    const routeId = getActiveRouteId(state)
    if (handedIn.length === 0 || routeId === undefined) return []
    const keys = handedIn.flatMap(({ order }) => (order.lineItems ?? []).flatMap(({ sku }) => sku?.key ?? []))
    return keys.length > 0
      ? pushItem('fetchSkuId', { skuKeyArray: [...new Set(keys)], handedIn, routeId }, FETCH_SKU_ID)
      : tellNotAdded
  }

/** Nothing when nobody knows one of its articles. */
function resolve(handedIn: OrderOfOtherApp, ids: Readonly<Record<string, number>>): NewOrder | undefined {
  const order = withoutNames(handedIn.order)
  const lineItems = (order.lineItems ?? []).map(({ sku, ...item }) => {
    const { key, ...known } = sku ?? {}
    return fillMissingSizes({ ...withoutNames(item), sku: { ...known, id: readOwn(ids, key) } })
  })
  if (lineItems.some(({ sku }) => sku.id === undefined)) return
  const hasSizes = hasDeliverySizes(order) || hasPickupSizes(order)
  const sizes = fillMissingSizes(hasSizes ? order : sumChildSizes(order, lineItems))
  return { ...sizes, key: keyOf(handedIn), lineItems } as NewOrder
}

/** The driver has taken all back before it was added. */
const asNotDelivered = (order: NewOrder): NewOrder => ({
  ...order,
  ...NO_DONE_SIZES,
  lineItems: order.lineItems.map(item => ({ ...item, ...NO_DONE_SIZES })),
})

const add =
  (handedIn: OrderOfOtherApp, routeId: number, ids: Readonly<Record<string, number>>) =>
  ({ state }: Now): Sendable => {
    if (!isNew(state, handedIn)) return []
    const order = resolve(handedIn, ids)
    const { stopKey } = handedIn
    const stop = getAllStops(state).find(({ key }) => key === stopKey)
    // The server may know a stop that was made on the phone by another id.
    const stopId = stop?.serverId ?? stop?.id
    return order
      ? pushItem(
          'addOrder',
          {
            order: isGivenUp(stop) ? asNotDelivered(order) : order,
            routeId,
            stopKey,
            stopId,
            keepInPage: true,
            fromIntegration: true,
          },
          ADD_ORDER,
        )
      : tellNotAdded
  }

/** After a conflict the office has it. */
const tellIfRefused = (error: unknown) => (prospectOf(error as object) === 'changed' ? [] : tellNotAdded)

/**
 * Adds what another app delivered or sold and the route doesn't have. All of it goes through the request queue: the
 * other app hands it in only once.
 */
export const addOrdersRoutine = [
  every(INTEGRATION_WORKER_ADD_ORDERS, ({ payload }) => ({ state }: Now) => {
    const stops = new Map(getAllStops(state).map(({ id, key }) => [id, key]))
    return lookUp(payload.map(({ order, stopId }) => ({ order, stopKey: stops.get(stopId) ?? '' })))
  }),
  every(FETCH_SKU_ID.SUCCEEDED, ({ payload: { args, data } }) =>
    args.handedIn.map(handedIn => add(handedIn, args.routeId, data)),
  ),
  every(FETCH_SKU_ID.DEQUEUED, ({ payload }) => tellIfRefused(payload.data)),
  // Whether a second visit brings it, only the office knows.
  every(
    ADD_ORDER.SUCCEEDED,
    ({ payload: { args } }) =>
      ({ state }: Now) =>
        args.fromIntegration &&
        getAllStops(state).some(({ key, redeliveryStop }) => redeliveryStop && key === args.stopKey)
          ? syncRoute(true)
          : undefined,
  ),
  every(ADD_ORDER.DEQUEUED, ({ payload }) =>
    payload.args.fromIntegration ? tellIfRefused(payload.data) : [],
  ),
] satisfies Routine
