import { timeText } from '../../platform/clock'
import { findBillingAppliedRule, withTax } from '../../route/rules/billingRules'
import { isNotDelivered } from '../../route/rules/deliveryOutcome'
import { getFirstActualSize, getFirstPlannedSlot } from '../../route/rules/sizes'
import { getTemplate } from '../../route/selectors'
import type { PricedOrder } from '../../route/selectors/orders/priceStop'
import { pickByIds } from '../../util/collections'
import { subtract, sum } from '../../util/decimal'
import { createRows, getKept } from './invoiceRows'
import type { InvoiceSources } from './sources'
import { getTotals } from './totals'

/** Stands for the payment of an order that the driver didn't split. */
const WHOLE_PAYMENT_ID = 10_000

const toTime = (text = ''): string | undefined => {
  const time = Date.parse(text)
  return Number.isNaN(time) ? undefined : timeText(time)
}

/** The lists of the document; none when nothing is on them that asks for one. */
function createLists(rows: ReturnType<typeof createRows>) {
  const pick = (isMeant: (row: (typeof rows)[number]) => boolean) =>
    rows.filter(isMeant).map(({ row }) => row)
  const lists = {
    skuList: pick(({ isListed }) => isListed),
    deliveredItems: pick(({ isDelivery, row }) => isDelivery && !row.isImplicitSku),
    deliveredImplicits: pick(({ isDelivery, row }) => isDelivery && row.isImplicitSku),
    returnedImplicits: pick(({ isDelivery, row }) => !isDelivery && row.isImplicitSku),
  }
  const returnedItems = pick(({ isDelivery, row }) => !isDelivery && !row.isImplicitSku)
  return Object.values(lists).some(list => list.length > 0) ? { ...lists, returnedItems } : undefined
}

/** What the order's own prices have above the subtotal, where the office's formula can't be read. */
const getOwnTax = (rows: ReturnType<typeof createRows>, subTotal: number): number =>
  Math.max(0, subtract(sum(rows.map(({ ownPrice }) => ownPrice)), subTotal))

/** An order's bill, if it's new, or else the credit note for what is missing of it, or a note of what was delivered. */
export function createInvoice(order: PricedOrder, sources: InvoiceSources) {
  const { stop, driverLocale } = sources
  const { location } = stop
  const { newOrder: isNewOrder = false, orderClass, paymentMethod: paymentMethodId } = order
  const lineItems = pickByIds(sources.lineItems, order.lineItems)
  const rule = findBillingAppliedRule({
    billingAppliedRules: sources.billingAppliedRules,
    order,
    orderClass,
    isNewOrder,
    stop,
    items: lineItems,
  })
  if (!rule) return

  const paymentMethod = sources.paymentMethods[paymentMethodId ?? '']
  const orderPayments = sources.paymentMethodsChangedToOrder[order.id]?.orderPayments ?? [
    { paymentMethod, amount: order.totalPrice, id: WHOLE_PAYMENT_ID },
  ]
  const orderSize = getFirstPlannedSlot(order)
  const names = {
    ...sources,
    location,
    isNewOrder,
    order,
    orderClass,
    orderSize,
    firstPlannedOrder: orderSize.plannedSize,
    firstActualOrder: orderSize.actualSize,
    paymentMethodId,
    paymentMethod,
    billingAppliedRule: rule,
    orderPayments,
  }
  const rows = createRows(isNewOrder ? getKept(lineItems) : lineItems, names)
  const lists = createLists(rows)
  if (!lists) return

  const { subTotal = 0, skuPrice } = rows.at(-1)?.after ?? {}
  const result = {
    ...lists,
    orderClassId: orderClass?.key,
    id: order.id,
    key: order.key,
    type: isNewOrder ? 'new' : 'partial',
    totalProduct: Math.trunc(sum(rows.map(({ quantity }) => quantity))),
  }
  const price = withTax(rule, subTotal, { ...names, prevSubTotalItem: subTotal, skuPrice, result })
  const totals = getTotals(subTotal, price?.tax ?? getOwnTax(rows, subTotal))
  const isCreditNote = rows.some(({ isCredit }) => isCredit)
  // Nothing is given back where what is missing costs as much as before, or more came on top of it. Without prices a note
  // says all the same what is missing.
  const hasPrices = rows.some(({ credit }) => credit !== 0)
  // Nobody needs a delivery note for a site that was closed, whatever the office had taken off the order before.
  const isForNothing = lineItems.some(isNotDelivered) && !lineItems.some(item => getFirstActualSize(item) > 0)
  if (Number(totals.billTotal) <= 0 && (isCreditNote ? hasPrices : isForNothing)) return
  return {
    template: getTemplate(rule.templates, rule.template, driverLocale)?.value ?? '',
    data: {
      ...result,
      ...totals,
      isDeliveryNote: !isNewOrder && !isCreditNote,
      name: isNewOrder ? 'bill' : 'credit',
      documentName: (rule.templates?.[0] ?? rule.template)?.description ?? '',
      formId: '',
      previewTitle: '',
      locationAddress: location?.addressLine1 ?? '',
      locationLegalName: location?.legalName ?? '',
      locationKey: location?.key ?? '',
      locationDescription: location?.description ?? '',
      taxId: location?.taxID ?? '',
      taxType: location?.taxType ?? '',
      orderNumber: order.number,
      paymentType: paymentMethod?.key ?? '',
      actualArrivalDate: toTime(stop.actualArrival),
      driverName: sources.driverName,
      driverLocale,
      location,
      stop,
      order,
      paymentMethod,
      orderPayments,
      routeOrigin: sources.routeOrigin,
      route: sources.activeRoute,
    },
  }
}
export type InvoiceDocument = NonNullable<ReturnType<typeof createInvoice>>
