import { requestApiCall } from '../../calls/connectivity/actions'
import { isConnected } from '../../calls/connectivity/selectors'
import {
  type HeldMessage,
  holdMessage,
  INTEGRATION_WORKER_ADD_ORDERS,
  RECEIVE_INTEGRATION_DATA,
  RESUME_APP,
  releaseMessage,
  requestPluginCall,
} from '../../calls/phone/actions'
import { getHeldMessages } from '../../calls/phone/selectors'
import { pushItem, pushMultipleItems } from '../../calls/queue/actions'
import { getNormalPriorityRequests } from '../../calls/queue/selectors'
import { services } from '../../calls/services'
import { getReasonCodeReasons, getUndeliverableReasons } from '../../configuration/selectors'
import { LOAD } from '../../persistence/actions'
import { VL_INTEGRATION, VL_INTEGRATION_RECEIVE_INTEGRATION_DATA } from '../../platform/phone/calls'
import type { IntegrationMessage } from '../../platform/phone/integration'
import * as kinds from '../../platform/phone/integration'
import {
  ADD_EXTRA_LINE_ITEM,
  ADD_HOLDER_MATERIAL,
  ADD_STOP,
  CLONE_STOP,
  FETCH_LOCATION_ID,
  UNDELIVER_STOP,
} from '../../route/actions'
import { createCloneRequest } from '../../route/cloneRequest'
import { isSame, parseOrders, parseRecords } from '../../route/jobs/integrationDeliverOrder'
import { mapReasonCodeKeysToIds } from '../../route/rules/reasonCodes'
import { isStopInProgress, isStopPending } from '../../route/rules/stopStatus'
import {
  getActiveRouteId,
  getAllSkus,
  getAllStops,
  getAllStopTypes,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopOrders,
} from '../../route/selectors'
import { unheardArrival } from '../../route/unheardArrival'
import { isAuthenticationError } from '../../server/apiError'
import { hasValidSession, isLoggedIn } from '../../session/security/selectors'
import type { ActionOf } from '../../store/action'
import { call, read, send, until, wait } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { pushNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { readOwn } from '../../util/record'
import { requestChatConfiguration } from '../chat/routine'
import { addOrdersRoutine, isBeingAdded, tellNotAdded } from './addOrders'
import { cancelOrder, deliverLate, deliverOrder } from './deliveries'

/** What follows from a message; nothing when it makes no sense here. */
type Handler = (message: HeldMessage, now: Now) => Sendable | undefined

/** Only the stop that the driver is serving takes orders of others; of several in one visit the first, if none is named. */
const atOpenStop =
  (handle: Handler): Handler =>
  (message, now) => {
    const stop = getSelectedStop(now.state)
    const keys = getSelectedStopKeys(now.state)
    const named = keys.find(key => key === message.stopKey)
    const isMeant = named || (message.locationKey && message.locationKey === stop.location?.key)
    return isMeant && isStopInProgress(stop)
      ? handle({ ...message, stopKey: named ?? keys[0] }, now)
      : undefined
  }

/** Through the queue, like orders: the other app says it only once. */
const addStop: Handler = ({ stopKey, stopTypeKey, locationKey, routeId }) => {
  if (!stopKey || !stopTypeKey || !locationKey) return
  return routeId === undefined
    ? []
    : pushItem('fetchLocationId', { locationKey, stopTypeKey, stopKey, routeId }, FETCH_LOCATION_ID)
}

const isCloneWaiting = (state: RootState, stopKey: string) =>
  getNormalPriorityRequests(state).some(
    ({ args }) => 'originalStopKey' in args && args.originalStopKey === stopKey,
  )

/** The clone takes the orders: what the driver is still to deliver, or is counting, would be lost. */
const cloneStop: Handler = ({ stopKey, locationKey, routeId }, { state }) => {
  const stop = getAllStops(state).find(
    ({ key, location }) => key === stopKey && location?.key === locationKey,
  )
  if (!stop || !locationKey || isStopPending(stop) || routeId === undefined) return
  return isCloneWaiting(state, stop.key)
    ? []
    : pushItem('cloneStop', createCloneRequest(state, routeId, stop.key), CLONE_STOP)
}

const canAskServer = (state: RootState) => isConnected(state) && hasValidSession(state)

/** By nothing could the office tell that goods come a second time: they aren't queued, but wait until they can go out. */
const onceConnected =
  (handle: Handler): Handler =>
  (message, now) =>
    canAskServer(now.state) ? handle(message, now) : holdMessage(message)

const addHolderMaterials = onceConnected(({ holderMaterials, routeId }) =>
  parseRecords(holderMaterials)?.map(holderMaterial =>
    routeId === undefined
      ? []
      : requestApiCall(
          'addHolderMaterial',
          { holderMaterial, routeId, fromIntegration: true },
          ADD_HOLDER_MATERIAL,
        ),
  ),
)

const addExtraLineItems = onceConnected(({ extraLineItems, routeId }, { state }) => {
  const organizationOf = (key: unknown) =>
    Object.values(getAllSkus(state)).find(sku => sku.key === key)?.organization
  return parseRecords(extraLineItems)?.map(item => {
    const sku = item.sku as { readonly key?: string } | undefined
    if (!sku || routeId === undefined) return []
    const id = organizationOf(sku.key)
    const extraLineItem = { ...item, sku: id === undefined ? sku : { ...sku, organization: { id } } }
    return requestApiCall(
      'addExtraLineItem',
      { extraLineItem, routeId, fromIntegration: true },
      ADD_EXTRA_LINE_ITEM,
    )
  })
})

type GoodsRefused = ActionOf<typeof ADD_HOLDER_MATERIAL.FAILED | typeof ADD_EXTRA_LINE_ITEM.FAILED>

/** The session was lost, and the driver has still to log in: the office has taken nothing. */
const holdAgain =
  ({ payload: { args, error } }: GoodsRefused) =>
  ({ state }: Now) => {
    if (!isAuthenticationError(error) || hasValidSession(state)) return
    const { routeId } = args
    return holdMessage(
      'holderMaterial' in args
        ? {
            action: kinds.VL_INTEGRATION_ADD_HOLDER_MATERIAL,
            routeId,
            holderMaterials: JSON.stringify([args.holderMaterial]),
          }
        : {
            action: kinds.VL_INTEGRATION_ADD_EXTRA_LINE_ITEM,
            routeId,
            extraLineItems: JSON.stringify([args.extraLineItem]),
          },
    )
  }

const addOrder: Handler = ({ orders, stopKey }, { state }) => {
  const given = parseOrders(orders)
  if (!given) return notice('driver.integration.bad.data', NOTIFICATION_TYPE_ERROR)
  const isThere = (number: unknown) =>
    getSelectedStopOrders(state).some(order => isSame(order.number, number))
  const reasons = getReasonCodeReasons(state)
  const stopId = getAllStops(state).find(({ key }) => key === stopKey)?.id ?? 0
  return [
    given.includes(undefined) ? tellNotAdded : [],
    {
      type: INTEGRATION_WORKER_ADD_ORDERS,
      payload: given.flatMap(order =>
        order && !isThere(order.number) ? { order: mapReasonCodeKeysToIds(order, reasons), stopId } : [],
      ),
    },
  ]
}

const undeliverStop: Handler = ({ resultCode, undeliverableCodeKey, routeId }, { state, now }) => {
  if (Number(resultCode) !== kinds.VL_INTEGRATION_UNDELIVERY_RESULT) return []
  const reason = getUndeliverableReasons(state).find(({ key }) => key === undeliverableCodeKey)
  if (!reason || routeId === undefined) return pushNavigation('UndeliverableReasonSelectionPage')
  const ending = {
    routeId,
    stopId: getSelectedStop(state).id ?? 0,
    stopKeys: getSelectedStopKeys(state),
    actualDeparture: now,
    undeliverableCodeId: reason.id,
  }
  return pushMultipleItems([...unheardArrival(state), pushItem('undeliverStop', ending, UNDELIVER_STOP)])
}

const handlers: Readonly<Record<string, Handler>> = {
  [kinds.VL_INTEGRATION_LOGIN]: (_, now) => (isLoggedIn(now.state) ? requestChatConfiguration(true) : []),
  [kinds.VL_INTEGRATION_ADD_STOP]: addStop,
  [kinds.VL_INTEGRATION_CLONE_STOP]: cloneStop,
  [kinds.VL_INTEGRATION_ADD_HOLDER_MATERIAL]: addHolderMaterials,
  [kinds.VL_INTEGRATION_ADD_EXTRA_LINE_ITEM]: addExtraLineItems,
  [kinds.VL_INTEGRATION_ADD_ORDER]: atOpenStop(addOrder),
  [kinds.VL_INTEGRATION_DELIVER_ORDER]: atOpenStop(deliverOrder),
  [kinds.VL_INTEGRATION_CANCEL_ORDER]: atOpenStop(cancelOrder),
  [kinds.VL_INTEGRATION_ARRIVE_STOP_SUCCEEDED]: atOpenStop(undeliverStop),
  [kinds.VL_INTEGRATION_START_SERVICE_SUCCEEDED]: atOpenStop(undeliverStop),
}

/** They change what is on the truck, or what was delivered, without the driver. */
const CHANGE_GOODS: readonly string[] = [
  kinds.VL_INTEGRATION_ADD_HOLDER_MATERIAL,
  kinds.VL_INTEGRATION_ADD_EXTRA_LINE_ITEM,
  kinds.VL_INTEGRATION_DELIVER_ORDER,
]

/** What makes no sense changes nothing. It's reported, but for deliveries elsewhere, which are nobody's fault. */
const isReported = (kind: string, isUnderstood: boolean) =>
  isUnderstood ? CHANGE_GOODS.includes(kind) : kind !== kinds.VL_INTEGRATION_DELIVER_ORDER

function* takeMessage(message: IntegrationMessage | undefined) {
  const kind = message?.action
  if (!kind) return
  const { reports } = yield* services()
  let isUnderstood = false
  yield* send((now: Now) => {
    const answer = readOwn(handlers, kind)?.({ ...message, routeId: getActiveRouteId(now.state) }, now)
    isUnderstood = answer !== undefined
    return answer
  })
  if (isReported(kind, isUnderstood)) reports.dumpMessage()
}

/** What is done with a message for which it was too early, wherever the driver is by now. */
const lateHandlers: Readonly<Record<string, Handler>> = {
  [kinds.VL_INTEGRATION_ADD_HOLDER_MATERIAL]: addHolderMaterials,
  [kinds.VL_INTEGRATION_ADD_EXTRA_LINE_ITEM]: addExtraLineItems,
  [kinds.VL_INTEGRATION_DELIVER_ORDER]: deliverLate,
  [kinds.VL_INTEGRATION_CANCEL_ORDER]: cancelOrder,
}

const getDue = (state: RootState) =>
  canAskServer(state)
    ? getHeldMessages(state).find(({ stopKey, orderKey }) => !isBeingAdded(state, stopKey, orderKey))
    : undefined

function* takeHeldMessages() {
  while (true) {
    yield* until((state: RootState) => getDue(state) !== undefined)
    // Between the two calls that bring an order nothing waits for a moment.
    yield* wait(0)
    const message = yield* read(getDue)
    if (!message) continue
    yield* send(releaseMessage(message))
    // Goods must not go out twice, whenever the app dies. What is said of an order is stored with what follows from it.
    if (!message.orderKey) yield* call((yield* services()).saved)
    yield* send((now: Now) => readOwn(lateHandlers, message.action)?.(message, now))
  }
}

/** Other apps on the phone hand in stops, orders and deliveries. */
export const messagesOfOtherAppsRoutine = [
  latest([LOAD, RESUME_APP], () =>
    requestPluginCall(VL_INTEGRATION, VL_INTEGRATION_RECEIVE_INTEGRATION_DATA, [], RECEIVE_INTEGRATION_DATA),
  ),
  every(RECEIVE_INTEGRATION_DATA.SUCCEEDED, ({ payload: { data } }) => takeMessage(data)),
  every(FETCH_LOCATION_ID.SUCCEEDED, ({ payload: { args, data } }) => ({ state }: Now) => {
    const { routeId, stopKey, stopTypeKey } = args
    const stopTypeId = Object.values(getAllStopTypes(state)).find(({ key }) => key === stopTypeKey)?.id
    const locationId = data?.[0]?.id
    if (stopTypeId === undefined || locationId === undefined) return
    return pushItem('addStop', { routeId, stopKey, locationId, stopTypeId }, ADD_STOP)
  }),
  takeHeldMessages,
  every([ADD_HOLDER_MATERIAL.FAILED, ADD_EXTRA_LINE_ITEM.FAILED], holdAgain),
  ...addOrdersRoutine,
] satisfies Routine
