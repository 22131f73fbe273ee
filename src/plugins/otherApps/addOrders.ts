import { requestApiCall } from '../../calls/connectivity/actions'
import { INTEGRATION_WORKER_ADD_ORDERS } from '../../calls/phone/actions'
import { ADD_ORDER, FETCH_SKU_ID } from '../../route/actions'
import { fillMissingSizes } from '../../route/rules/sizes'
import { getActiveRouteId, getAllStops, getRawOrders } from '../../route/selectors'
import { type ActionOf, is } from '../../store/action'
import { ask, fork, join, next, read, send } from '../../store/effects'
import type { RootState } from '../../store/state'
import type { Flow } from '../../store/steps'
import { every, type Watcher } from '../../store/watch'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'

type Entry = ActionOf<typeof INTEGRATION_WORKER_ADD_ORDERS>['payload'][number]

const nameOf = ({ order, stopId }: Entry) => `${stopId}/${order.number}`

const findStop = (state: RootState, { stopId }: Entry) => getAllStops(state).find(({ id }) => id === stopId)

/** An order that came twice, or with a reload meanwhile, is there already. */
const isThere = (state: RootState, entry: Entry) =>
  findStop(state, entry)?.orders?.some(
    id => String(getRawOrders(state)[id]?.number) === String(entry.order.number),
  ) ?? false

/** The answer to this very question: several messages may be handled at a time. */
function* nextIdsOf(skuKeyArray: readonly string[]): Flow<Readonly<Record<string, number>> | undefined> {
  while (true) {
    const answer = yield* next(FETCH_SKU_ID.SUCCEEDED, FETCH_SKU_ID.FAILED)
    if (String(answer.payload.args.skuKeyArray) !== String(skuKeyArray)) continue
    return is(answer, FETCH_SKU_ID.SUCCEEDED) ? answer.payload.data : undefined
  }
}

/** Other apps name articles by key. An order with one that nobody knows isn't added. */
function resolve({ order, stopId }: Entry, ids: Readonly<Record<string, number>>): Entry | undefined {
  const lineItems = (order.lineItems ?? []).map(({ sku, ...item }) => {
    const { key = '', ...known } = sku ?? {}
    return fillMissingSizes({ ...item, sku: { ...known, id: ids[key] } })
  })
  return lineItems.every(({ sku }) => sku.id !== undefined)
    ? { order: { ...fillMissingSizes(order), lineItems } as Entry['order'], stopId }
    : undefined
}

/** Adds what another app delivered or sold and the route doesn't have. */
export const addOrders: Watcher = function* () {
  const underWay = new Set<string>()
  yield* every(INTEGRATION_WORKER_ADD_ORDERS, function* ({ payload }) {
    const entries = payload.filter(entry => !underWay.has(nameOf(entry)))
    const keys = [
      ...new Set(
        entries.flatMap(({ order }) => (order.lineItems ?? []).flatMap(({ sku }) => sku?.key ?? [])),
      ),
    ]
    if (keys.length === 0) return
    for (const entry of entries) underWay.add(nameOf(entry))
    try {
      const waiting = yield* fork(nextIdsOf, keys)
      yield* send(requestApiCall('fetchSkuId', { skuKeyArray: keys }, FETCH_SKU_ID))
      const ids = yield* join(waiting)
      const routeId = yield* read(getActiveRouteId)
      if (routeId === undefined) return
      for (const entry of entries) {
        if (yield* read(isThere, entry)) continue
        const resolved = ids && resolve(entry, ids)
        if (!resolved) {
          yield* send(notice('driver.integration.order.notAdded', NOTIFICATION_TYPE_ERROR))
          continue
        }
        // The server may know a stop that was made on the phone by another id.
        const { key: stopKey = '', serverId: stopId = entry.stopId } = (yield* read(findStop, entry)) ?? {}
        const args = { ...resolved, routeId, stopKey, stopId, keepInPage: true, fromIntegration: true }
        yield* ask(
          requestApiCall('addOrder', args as never, ADD_ORDER),
          ADD_ORDER.SUCCEEDED,
          ADD_ORDER.FAILED,
        )
      }
    } finally {
      for (const entry of entries) underWay.delete(nameOf(entry))
    }
  })()
}
