import type { OrderInvoice } from '../../route/records'
import { CONSOLIDATION_TYPE, findBillingAppliedRule } from '../../route/rules/billingRules'
import { isFullyDelivered, isNotDelivered, isShortDelivered } from '../../route/rules/deliveryOutcome'
import { getFirstActualSize } from '../../route/rules/sizes'
import type { GroupedStop } from '../../route/selectors'
import type { PricedLineItem, PricedOrder } from '../../route/selectors/orders/priceStop'
import type { ReasonRecord } from '../../server/configurationRecords'
import type { BillingAppliedRule } from '../../server/operations/documents'
import type { Id, Ref } from '../../server/records'
import { groupBy, sortByKey } from '../../util/collections'
import { toAmountText } from '../invoices/totals'

type VisitedStop = Pick<
  GroupedStop,
  'id' | 'location' | 'plannedSequenceNum' | 'undeliverableCode' | 'cancelCode'
>

interface BillSources {
  readonly stops: ReadonlyMap<Id | undefined, VisitedStop>
  readonly lineItemsOf: ReadonlyMap<Id | undefined, readonly PricedLineItem[]>
  readonly billingAppliedRules: readonly BillingAppliedRule[]
  /** What the phone printed for the order, which the server may not know yet. */
  readonly getPrinted: (order: PricedOrder) => OrderInvoice | undefined
  readonly reasons: {
    readonly items: readonly ReasonRecord[]
    readonly undeliverable: readonly ReasonRecord[]
    readonly canceled: readonly ReasonRecord[]
  }
}

/** The one that tells most about where it comes from; of several the one that was printed last. */
function chooseInvoice({ orderInvoices = [] }: PricedOrder, printed: OrderInvoice | undefined) {
  const isKnown = orderInvoices.some(({ generatedFormId }) => generatedFormId === printed?.generatedFormId)
  const invoices = printed && !isKnown ? [...orderInvoices, printed] : orderInvoices
  return sortByKey(invoices, ({ orderInvoiceSource = '' }) => orderInvoiceSource.length).at(-1)
}

/** Why something wasn't delivered: the first code that's there counts, also if nobody knows it any more. */
function findReason(
  order: PricedOrder,
  stop: Partial<VisitedStop>,
  lineItems: readonly PricedLineItem[],
  isShort: boolean,
  { items, undeliverable, canceled }: BillSources['reasons'],
) {
  const ofLines = isShort
    ? lineItems.find(({ shortReasonCode }) => shortReasonCode?.id)?.shortReasonCode
    : undefined
  const codes: readonly (readonly [Partial<Ref> | undefined, readonly ReasonRecord[]])[] = [
    [stop.undeliverableCode, undeliverable],
    [order.shortReasonCode, items],
    [ofLines, items],
    [stop.cancelCode, canceled],
  ]
  const [code, reasons = []] = codes.find(([code]) => code?.id !== undefined) ?? []
  return reasons.find(({ id }) => id === code?.id)
}

function toBill(order: PricedOrder, sources: BillSources) {
  const invoice = chooseInvoice(order, sources.getPrinted(order))
  if (!invoice) return []
  const stop = sources.stops.get(order.stopId) ?? {}
  const { location, plannedSequenceNum: sequence = 0 }: Partial<VisitedStop> = stop
  const lineItems = sources.lineItemsOf.get(order.id) ?? []
  // Counted lines tell more than an order with its three slots.
  const isDelivered = (item: PricedLineItem) => !item.byPlan && getFirstActualSize(item, true) > 0
  const isCancelled = isNotDelivered(order) && !lineItems.some(isDelivered)
  const isFull = isFullyDelivered(order) && !lineItems.some(isShortDelivered)
  const rule = findBillingAppliedRule({
    billingAppliedRules: sources.billingAppliedRules,
    order,
    orderClass: order.orderClass,
    isNewOrder: order.newOrder ?? false,
    stop,
    items: lineItems,
  })
  const isCredit =
    invoice.orderInvoiceSource === 'SYSTEM' && rule?.consolidation === CONSOLIDATION_TYPE.CREDIT
  const value = Number(invoice.totalValue ?? order.totalPrice)
  const signed = toAmountText(isCredit || isCancelled ? -value : value)
  return [
    {
      ...invoice,
      locationKey: location?.key ?? '',
      locationLegalName: location?.description ?? '',
      locationAddress: location?.addressLine1 ?? '',
      documentNumber: invoice.generatedFormId,
      orderClassKey: order.orderClass?.key ?? '',
      totalValue: isCancelled ? '' : signed,
      recValue: isFull || order.newOrder ? '' : isCancelled ? signed : toAmountText(order.totalPrice),
      reasonKey: findReason(order, stop, lineItems, !isFull, sources.reasons)?.key ?? '',
      sequence,
      isCancelled,
    },
  ]
}

const compareBySequence = (
  { sequence: first = 0 }: { readonly sequence?: number },
  { sequence: second = 0 }: { readonly sequence?: number },
): number => first - second

/** In the order of the visits. What was canceled comes last, and the bills of a customer stand together. */
export function reportBills(orders: readonly PricedOrder[], sources: BillSources) {
  const bills = orders.flatMap(order => toBill(order, sources)).sort(compareBySequence)
  const gather = (isCancelled: boolean) => {
    const group = bills.filter(bill => bill.isCancelled === isCancelled)
    return [...groupBy(group, ({ locationKey }) => locationKey).values()].flat()
  }
  return [...gather(false), ...gather(true)]
}
