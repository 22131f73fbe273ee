import { requestApiCall } from '../../calls/connectivity/actions'
import { INTEGRATION_WORKER_ADD_ORDERS } from '../../calls/phone/actions'
import { ADD_ORDER, FETCH_SKU_ID } from '../../route/actions'
import { fillMissingSizes } from '../../route/rules/sizes'
import { getActiveRouteId, getAllStops, getRawOrders } from '../../route/selectors'
import { type ActionOf, is } from '../../store/action'
import { fork, join, next, read, send } from '../../store/effects'
import type { RootState } from '../../store/state'
import type { Flow } from '../../store/steps'
import { every, type Watcher } from '../../store/watch'

type Entry = ActionOf<typeof INTEGRATION_WORKER_ADD_ORDERS>['payload'][number]

const nameOf = ({ order, stopId }: Entry) => `${stopId}/${order.number}`

/** An order that came twice, or with a reload meanwhile, is there already. */
const isThere = (state: RootState, { order, stopId }: Entry) =>
  getAllStops(state)
    .find(({ id }) => id === stopId)
    ?.orders?.some(id => String(getRawOrders(state)[id]?.number) === String(order.number)) ?? false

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
      if (!ids || routeId === undefined) return
      for (const entry of entries) {
        const resolved = resolve(entry, ids)
        if (!resolved || (yield* read(isThere, entry))) continue
        yield* send(
          requestApiCall(
            'addOrder',
            { ...resolved, routeId, stopKey: '', keepInPage: true, fromIntegration: true } as never,
            ADD_ORDER,
          ),
        )
        yield* next(ADD_ORDER.SUCCEEDED, ADD_ORDER.FAILED)
      }
    } finally {
      for (const entry of entries) underWay.delete(nameOf(entry))
    }
  })()
}
