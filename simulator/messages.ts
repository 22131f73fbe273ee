import { isDone } from './operations/stops'
import type { Data, Order } from './records'
import { PASSWORD } from './seed/people'

/** Some apps send null for what they don't say. */
const UNSAID = { actualSize3: null, plannedSize1: null, size1Alias: null, totalPrice: null }

/** One case less of each line, as an app that counts the goods would hand it in. */
const countedLess = ({ number, lineItems }: Order) => ({
  ...UNSAID,
  number,
  lineItems: lineItems.map(({ lineItemID, sku, plannedSize1 = 0 }) => ({
    ...UNSAID,
    lineItemID,
    sku: { key: sku.key },
    actualSize1: Math.max(plannedSize1 - 1, 0),
    shortReasonCode: { key: 'TOO_MUCH' },
  })),
})

/** What another app on the phone may say, one message of each kind, about the stop that the driver is at. */
export function messagesOf({ routes, skus, lookups }: Data) {
  const route = routes.find(({ status }) => status === 'DEPARTED_ORIGIN') ?? routes[0]
  const open = route?.stops.filter(stop => !isDone(stop)) ?? []
  const stop = open.find(({ actualArrival }) => actualArrival) ?? open[0]
  const at = { stopKey: stop?.key ?? '', locationKey: stop?.location?.key ?? '' }
  const order = stop?.orders[0]
  const sku = skus.at(-1)
  const newKey = `APP-${Date.now()}`
  const orders = [
    {
      ...UNSAID,
      number: newKey,
      lineItems: [{ ...UNSAID, lineItemID: '1', sku: { key: sku?.key }, actualSize2: 3 }],
    },
  ]
  const undelivered = { ...at, resultCode: '502', undeliverableCodeKey: 'NOBODY' }

  const messages = {
    'vl.driver.login': { user: 'lucia', password: PASSWORD },
    'vl.driver.addStop': { stopKey: newKey, stopTypeKey: 'DELIVERY', locationKey: at.locationKey },
    'vl.driver.cloneStop': at,
    'vl.driver.addHolderMaterial': {
      holderMaterials: JSON.stringify([
        { sku: { id: skus[0]?.id }, size2Quantity: 5, size2Alias: { id: lookups.SizeAlias[1]?.id } },
      ]),
    },
    'vl.driver.addExtraLineItem': {
      extraLineItems: JSON.stringify([{ sku: { key: sku?.key }, plannedSize2: 2 }]),
    },
    'vl.driver.addOrder': { ...at, orders: JSON.stringify(orders) },
    'vl.driver.deliverOrder': { ...at, orders: JSON.stringify(order ? [countedLess(order)] : []) },
    'vl.driver.cancelOrder': { ...at, orderKey: order?.number, cancelCodeKey: 'TOO_MUCH' },
    'vl.driver.onPostArriveStop.succeeded': undelivered,
    'vl.driver.onPostStartServiceStop.succeeded': undelivered,
  }
  type Messages = { readonly [Kind in keyof typeof messages]: (typeof messages)[Kind] & { action: Kind } }
  return Object.fromEntries(
    Object.entries(messages).map(([action, fields]) => [action, { action, ...fields }]),
  ) as Messages
}
