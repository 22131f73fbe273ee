import { requestApiCall } from '../../calls/connectivity/actions'
import {
  INTEGRATION_WORKER_ADD_ORDERS,
  RECEIVE_INTEGRATION_DATA,
  RESUME_APP,
  requestPluginCall,
} from '../../calls/phone/actions'
import { pushItem } from '../../calls/queue/actions'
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
  announceCloneStop,
  FETCH_LOCATION_ID,
  SEND_ORDER_LIST,
  UNDELIVER_STOP,
  updateEntities,
} from '../../route/actions'
import { getRowId } from '../../route/itemChecking/itemStatus'
import { requestWorkerCall } from '../../route/jobs/actions'
import { parseRecords, repeatCounts } from '../../route/jobs/integrationDeliverOrder'
import { LINE_ITEM, ORDER } from '../../route/recordKinds'
import type { Id, Ref } from '../../route/records'
import { mapReasonCodeKeysToIds } from '../../route/rules/reasonCodes'
import { sumUpStops } from '../../route/rules/sizeSums'
import { SLOTS } from '../../route/rules/sizes'
import { isStopInProgress } from '../../route/rules/stopStatus'
import {
  getActiveDetailLevel,
  getActiveRouteId,
  getAllSkus,
  getAllStops,
  getAllStopTypes,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopLineItems,
  getSelectedStopOrders,
} from '../../route/selectors'
import { orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import { read, send, until, wait } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { goBackToNavigation, pushNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import type { PageName } from '../../ui/pages'
import { getNavigationStackComponents } from '../../ui/selectors'
import { readOwn } from '../../util/record'
import { requestChatConfiguration } from '../chat/routine'
import { addOrdersRoutine, isBeingAdded } from './addOrders'

/** What follows from a message; nothing when it makes no sense here. */
type Handler = (message: IntegrationMessage, now: Now) => Sendable | undefined

/** Only the stop that the driver is serving takes orders of others. */
const atOpenStop =
  (handle: Handler): Handler =>
  (message, now) => {
    const stop = getSelectedStop(now.state)
    const isMeant =
      (message.stopKey && getSelectedStopKeys(now.state).includes(message.stopKey)) ||
      (message.locationKey && message.locationKey === stop.location?.key)
    return isMeant && isStopInProgress(stop) ? handle(message, now) : undefined
  }

/** Those that the driver serves in one visit. */
const getStopsOfVisit = (state: RootState) =>
  getAllStops(state).filter(({ key }) => getSelectedStopKeys(state).includes(key))

/** The one that the message names; else the first. */
const getMeantStopId = (state: RootState, { stopKey }: IntegrationMessage) =>
  getStopsOfVisit(state).find(({ key }) => key === stopKey)?.id ?? getSelectedStop(state).id ?? 0

/** What the driver counted there. */
const getChecks = ({ route }: RootState) => route.stop.deliveryDetail.currentValidations

/** A list that can't be read is told to the driver. */
const withList = (text: string | undefined, use: (records: readonly Record<string, never>[]) => Sendable) => {
  const records = parseRecords(text)
  return records ? use(records) : notice('driver.integration.bad.data', NOTIFICATION_TYPE_ERROR)
}

const addStop: Handler = ({ stopKey, stopTypeKey, locationKey }) =>
  stopKey && stopTypeKey && locationKey
    ? requestApiCall('fetchLocationId', { locationKey, stopTypeKey, stopKey }, FETCH_LOCATION_ID)
    : undefined

const cloneStop: Handler = ({ stopKey, locationKey }, { state }) => {
  if (!stopKey || !locationKey || getActiveRouteId(state) === undefined) return
  const stop = getAllStops(state).find(
    ({ key, location }) => key === stopKey && location?.key === locationKey,
  )
  // The clone takes the orders: what the driver is counting there would be lost.
  return stop && !isStopInProgress(stop) ? announceCloneStop([stopKey]) : undefined
}

const addHolderMaterials: Handler = ({ holderMaterials }, { state }) => {
  const routeId = getActiveRouteId(state)
  return parseRecords(holderMaterials)?.map(holderMaterial =>
    routeId === undefined
      ? []
      : requestApiCall(
          'addHolderMaterial',
          { holderMaterial, routeId, fromIntegration: true },
          ADD_HOLDER_MATERIAL,
        ),
  )
}

const addExtraLineItems: Handler = ({ extraLineItems }, { state }) => {
  const routeId = getActiveRouteId(state)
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
}

const addOrder: Handler = (message, { state }) =>
  withList(message.orders, records => {
    const known = new Set(getSelectedStopOrders(state).map(({ number }) => String(number)))
    const reasons = getReasonCodeReasons(state)
    const stopId = getMeantStopId(state, message)
    return {
      type: INTEGRATION_WORKER_ADD_ORDERS,
      payload: records
        .filter(({ number }) => !known.has(String(number)))
        .map(order => ({ order: mapReasonCodeKeysToIds(order, reasons), stopId })),
    }
  })

const deliverOrder: Handler = (data, { state }) =>
  requestWorkerCall('integrationDeliverOrder', {
    data,
    stopId: getMeantStopId(state, data),
    selectedStops: getStopsOfVisit(state),
    selectedStopOrders: getSelectedStopOrders(state),
    selectedStopLineItems: getSelectedStopLineItems(state),
    validations: getChecks(state),
    reasonCodes: getReasonCodeReasons(state),
    detailLevel: getActiveDetailLevel(state),
    orderWithKeyEnabled: orderWithKeyEnabled(state),
  })

const NOTHING_DONE = Object.fromEntries(
  SLOTS.flatMap(slot => [
    [`actualSize${slot}`, 0],
    [`actualPickupSize${slot}`, 0],
  ]),
)

const cancelOrder: Handler = ({ orderKey, cancelCodeKey }, { state }) => {
  const orders = getSelectedStopOrders(state)
  const order = orders.find(({ number }) => String(number) === String(orderKey))
  if (!order || orderKey === undefined) return []
  const canceled = mapReasonCodeKeysToIds(
    {
      id: order.id,
      key: order.key,
      ...NOTHING_DONE,
      ...(cancelCodeKey && { shortReasonCode: { key: cancelCodeKey } }),
    },
    getReasonCodeReasons(state),
  ) as { readonly id: Id; readonly shortReasonCode?: Ref }
  const { shortReasonCode } = canceled
  const untouched = { ...NOTHING_DONE, shortReasonCode, fromIntegration: true }
  const lineItems = order.lineItems ?? []
  return [
    // The goods stay on the truck: the customer pays for none of them.
    updateEntities({
      orders: { [order.id]: untouched },
      lineItems: Object.fromEntries(lineItems.map(id => [id, untouched])),
      stops: sumUpStops(
        getStopsOfVisit(state),
        orders.map(each => (each === order ? { ...each, ...NOTHING_DONE } : each)),
      ),
    }),
    pushItem(
      'sendOrderList',
      { orderList: [canceled], orderWithKeyEnabled: orderWithKeyEnabled(state) },
      SEND_ORDER_LIST,
    ),
    repeatCounts(
      [getRowId(ORDER, order.id), ...lineItems.map(id => getRowId(LINE_ITEM, id))],
      getChecks(state),
    ),
  ]
}

/** The pages that may stay open once another app has given a stop up. */
const UNDELIVER_KEEP_PAGES: readonly PageName[] = [
  'BulkArrivalPage',
  'StopListPage',
  'StopArrivalItemDetailsPage',
]

/** By then the queued write may have led back to the list already. */
const leavePage = ({ state }: Now) => {
  const open = getNavigationStackComponents(state)
  const top = open.at(-1)
  const below = open.at(-2)
  return top && below && !UNDELIVER_KEEP_PAGES.includes(top) ? goBackToNavigation(below) : undefined
}

const undeliverStop: Handler = ({ resultCode, undeliverableCodeKey }, { state, now }) => {
  if (resultCode !== kinds.VL_INTEGRATION_UNDELIVERY_RESULT) return []
  const reason = getUndeliverableReasons(state).find(({ key }) => key === undeliverableCodeKey)
  const routeId = getActiveRouteId(state)
  if (!reason || routeId === undefined) return pushNavigation('UndeliverableReasonSelectionPage')
  return [
    pushItem(
      'undeliverStop',
      {
        routeId,
        stopId: getSelectedStop(state).id ?? 0,
        stopKeys: getSelectedStopKeys(state),
        actualDeparture: now,
        undeliverableCodeId: reason.id,
      },
      UNDELIVER_STOP,
    ),
    leavePage,
  ]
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

/** What another app says of an order that it has just handed in must find it there. */
const isTooEarly =
  ({ action, stopKey, orders, orderKey }: IntegrationMessage) =>
  (state: RootState): boolean => {
    const numbers =
      action === kinds.VL_INTEGRATION_DELIVER_ORDER
        ? (parseRecords(orders) ?? []).map(({ number }) => number)
        : [action === kinds.VL_INTEGRATION_CANCEL_ORDER && orderKey]
    return numbers.some(number => isBeingAdded(state, stopKey, number))
  }

function* takeMessage(message: IntegrationMessage | undefined) {
  const kind = message?.action
  if (!kind) return
  while (yield* read(isTooEarly(message))) {
    yield* until((state: RootState) => !isTooEarly(message)(state))
    // Between the two calls that bring it nothing waits for a moment.
    yield* wait(0)
  }
  const { reports } = yield* services()
  let isUnderstood = false
  yield* send((now: Now) => {
    const answer = readOwn(handlers, kind)?.(message, now)
    isUnderstood = answer !== undefined
    return answer
  })
  if (isReported(kind, isUnderstood)) reports.dumpMessage()
}

/** Other apps on the phone hand in stops, orders and deliveries. */
export const messagesOfOtherAppsRoutine = [
  latest([LOAD, RESUME_APP], () =>
    requestPluginCall(VL_INTEGRATION, VL_INTEGRATION_RECEIVE_INTEGRATION_DATA, [], RECEIVE_INTEGRATION_DATA),
  ),
  every(RECEIVE_INTEGRATION_DATA.SUCCEEDED, ({ payload: { data } }) => takeMessage(data)),
  every(FETCH_LOCATION_ID.SUCCEEDED, ({ payload: { args, data } }) => ({ state }: Now) => {
    const stopTypeId = Object.values(getAllStopTypes(state)).find(({ key }) => key === args.stopTypeKey)?.id
    const locationId = data?.[0]?.id
    const routeId = getActiveRouteId(state)
    if (stopTypeId === undefined || locationId === undefined || routeId === undefined) return
    return requestApiCall('addStop', { routeId, stopKey: args.stopKey, locationId, stopTypeId }, ADD_STOP)
  }),
  ...addOrdersRoutine,
] satisfies Routine
