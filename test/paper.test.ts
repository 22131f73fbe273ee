import { expect, it } from 'vitest'
import { makeStop } from '../simulator/factory'
import type { LineItem, Order } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { generateInvoiceBill, isDocumentPrinted } from '../src/documents/invoices/selectors'
import { generateDocumentReportSelector } from '../src/documents/report/documentReport'
import { renderDocumentTemplate } from '../src/documents/templates'
import { confirmOrder } from '../src/orders/confirmOrder'
import { announceCloneStop, printInvoice, selectStop, setDocumentForPrinting } from '../src/route/actions'
import {
  getDocumentBillingAppliedRules,
  getInvoiceAtPrinter,
  isSelectedStopDone,
} from '../src/route/selectors'
import { documentInvoicePopupActions, pendingPrintStopPopupActions, showPage } from '../src/ui/actions'
import { pendingPrintStopPopupSelectors } from '../src/ui/selectors'
import { subtract } from '../src/util/decimal'
import { app, changePhone, route, simulator, startEachTestAnew, until } from './driverApp'
import {
  agreedFor,
  type Count,
  type Counted,
  countingEvents,
  type Events,
  events,
  inCases,
  inSlots,
  letHappen,
  NOTHING,
  type Part,
  partsOf,
  planOf,
  planVisit,
  priceOf,
  startCounting,
  sum,
  toCents,
} from './reckoning'
import { chooseSeeds, createDice, type Dice } from './seeds'
import {
  arrive,
  deliver,
  hasRows,
  isSettled,
  leave,
  logInToRoute,
  openGoods,
  openNewOrder,
  sellByWeight,
  takeAllBack,
  typeWater,
} from './visit'

// What a customer has on paper counts, whatever phone and office say. So it's reckoned here once more, by the plan and
// what the driver says alone. Each visit follows from its seed: `VISITS=1000` tries so many new ones, and `SEED=123`
// repeats one.

startEachTestAnew()

// What the company prints

const LAYOUTS = {
  /** Of what was sold on the road. */
  bill: '{{#skuList}}{{desc}} {{{unid}}} {{subTotal}}, {{/skuList}}',
  /** Of what is missing of a planned order. */
  credit: '{{#skuList}}{{desc}} {{{unid}}} {{subTotal}}, {{/skuList}}',
  /** Of what was delivered of one. */
  note: '{{#deliveredItems}}{{desc}} {{lineItem.actualSize1}}/{{lineItem.actualSize2}}/{{lineItem.actualSize3}} {{subTotal}}, {{/deliveredItems}}',
  /** Where only whole orders are checked, nobody knows what came of which product. */
  whole: '{{order.actualSize1}}/{{order.actualSize2}}/{{order.actualSize3}}, ',
}

interface Company {
  readonly checksWholeOrders: boolean
  readonly hasBills: boolean
  readonly planned?: 'credit' | 'note'
  /** In its prices, in per cent. Undefined: its papers have no prices. */
  readonly tax?: number
}

const getListPrice = ({ sku }: LineItem) =>
  1.22 * (simulator.data.skuPrices.find(price => price.sku === sku)?.price ?? 0)
const LIST_PRICE = 'skusPrices[sku.key].price * 1.22'

const missingOf = (slot: 1 | 2) =>
  `(lineItem.plannedSize${slot} || 0) * (1 - order.actualSize${slot} / (order.plannedSize${slot} || 1))`
/** How the office's formulas say that something is missing, and how many cases. */
const MISSING = {
  ofLine: { filter: 'items.some(item => isCancelled(item) || isPartialDelivery(item))', cases: 'unid' },
  ofWhole: {
    filter: '(order.actualSize1 < order.plannedSize1 || order.actualSize2 < order.plannedSize2)',
    cases: `(${missingOf(1)} + ${missingOf(2)} / (sku.secondaryQty || 1))`,
  },
}

function findCompany(dice: Dice, checksWholeOrders: boolean): Company {
  const planned = ([undefined, 'note', 'note', 'credit', 'credit'] as const)[dice(5)]
  const tax = [undefined, 0, 22][dice(3)]
  const hasBills = !planned || dice(2) > 0
  const makeRule = (kind: 'bill' | 'credit' | 'note', filter: string, price = 'lineItem.totalPrice') => ({
    id: simulator.data.nextId('billingRule'),
    billingAppliedRuleType: 'DOCUMENT',
    filter,
    consolidation: kind === 'credit' ? 'CREDIT' : 'DEBIT',
    lineItemTaxFormula: tax === undefined ? undefined : `${price} / ${1 + tax / 100}`,
    orderTaxFormula: tax ? `result.subTotalOrder * ${tax} / 100` : undefined,
    templates: [{ value: `${LAYOUTS[checksWholeOrders ? 'whole' : kind]}{{iva}} {{billTotal}}` }],
  })
  const isPlanned = '!isNewOrder && order.id && !orderClass.pickup'
  const missing = checksWholeOrders ? MISSING.ofWhole : MISSING.ofLine
  const rules = {
    note: makeRule('note', isPlanned),
    credit: makeRule('credit', `${isPlanned} && ${missing.filter}`, `${LIST_PRICE} * ${missing.cases}`),
  }
  const { lookups } = simulator.data
  const others = lookups.BillingAppliedRule as { billingAppliedRuleType: string }[]
  lookups.BillingAppliedRule = [
    ...others.filter(rule => rule.billingAppliedRuleType !== 'DOCUMENT'),
    ...(hasBills ? [makeRule('bill', 'isNewOrder')] : []),
    ...(planned ? [rules[planned]] : []),
  ]
  return { checksWholeOrders, hasBills, planned, tax }
}

// What must be on paper

/** By the price list, but nobody gets back more than is asked less. What came on top is taken off. */
function creditFor({ line, got, price }: Part) {
  const missing = inCases(planOf(line), line) - inCases(got, line)
  const askedLess = agreedFor(line) - price
  return Math.sign(missing) * Math.min(Math.abs(getListPrice(line) * missing), Math.abs(askedLess))
}

/** A row without a quantity isn't on paper, but counts. */
function reckonRow(kind: 'bill' | 'credit' | 'note', part: Part) {
  const { line, got, price } = part
  if (kind === 'note') return { quantity: inSlots(got, line).join('/'), price }
  // These name each unit in which the product comes.
  const toText = (count: Count) =>
    inSlots(count, line)
      .slice(0, line.sku.tertiaryUnit ? 3 : 2)
      .join('/')
  if (kind === 'bill') return { quantity: inCases(got, line) > 0 && toText(got), price }
  const missing: Count = Object.fromEntries(
    Object.entries(planOf(line)).map(([unit, size]) => [unit, subtract(size, got[unit])]),
  )
  const sizes = Object.values(missing)
  // Of less than a kilo it says 0.
  const quantity = sizes.length > 1 ? toText(missing) : String(Math.trunc(sum(sizes)))
  return { quantity: inCases(missing, line) > 0 && quantity, price: creditFor(part) }
}

function reckonPaper(order: Order, goods: readonly Counted[], company: Company) {
  const { checksWholeOrders, hasBills, planned, tax } = company
  const kind = order.newOrder ? hasBills && 'bill' : !order.orderClass?.pickup && planned
  if (!kind) return
  const withoutTax = (price: number) => (tax === undefined ? 0 : price / (1 + tax / 100))
  const toText = (amount: number) => toCents(amount).toFixed(2)
  const ofOrder = goods.filter(one => one.order === order)
  const rows = ofOrder
    .flatMap(partsOf)
    .map(part => ({ ...reckonRow(kind, part), name: part.line.sku.description }))
  const named = rows.filter(({ quantity }) => quantity)
  // Of a whole order the office asks in which unit something is missing: more cases don't make up for fewer bottles.
  const isShort = ({ record, got }: Counted) =>
    Object.entries(planOf(record)).some(([unit, size]) => (got[unit] ?? 0) < size)
  const isWanted = kind === 'credit' && checksWholeOrders ? ofOrder.some(isShort) : named.length > 0
  const net = sum(rows.map(({ price }) => withoutTax(price)))
  const taxes = toCents((net * (tax ?? 0)) / 100)
  const total = toCents(toCents(net) + taxes)
  if (!isWanted || (kind === 'credit' && tax !== undefined && total <= 0)) return
  if (kind === 'note' && ofOrder.every(({ got }) => sum(Object.values(got)) === 0)) return
  const goodsOnPaper = checksWholeOrders
    ? ofOrder.map(({ got }) => inSlots(got, order).join('/'))
    : named.map(({ name, quantity, price }) => `${name} ${quantity} ${toText(withoutTax(price))}`)
  return {
    text: [...goodsOnPaper, `${toText(taxes)} ${toText(total)}`].join(', '),
    total,
    isCredit: kind === 'credit',
  }
}

// What the customer gets

interface Paper {
  readonly number: string
  readonly text: string
  readonly payments: readonly string[]
}
/** The last one for each order, by its number. */
const papers = new Map<string, Paper>()

interface Payment {
  readonly paymentMethod?: { readonly description?: string }
  readonly amount?: number
}
const toPaymentText = ({ paymentMethod, amount }: Payment) => `${paymentMethod?.description} ${amount}`

interface Printed {
  readonly formId: string
  readonly orderNumber: string
  readonly orderPayments: readonly Payment[]
}

async function print() {
  for (const { data, template } of app.read(generateInvoiceBill)) {
    if (app.read(state => isDocumentPrinted(state, data))) continue
    const { printed } = app.phone.controls
    const { length } = printed
    app.send(setDocumentForPrinting(data), documentInvoicePopupActions.showPopUp(), printInvoice())
    await until(() => printed.length > length && !app.read(getInvoiceAtPrinter))
    const paper = printed.at(-1)?.data as Printed & Record<string, unknown>
    papers.set(paper.orderNumber, {
      number: paper.formId,
      text: renderDocumentTemplate(template, paper),
      payments: paper.orderPayments.map(toPaymentText),
    })
  }
}

/** Gives what was still to be printed. */
async function end(how: () => void) {
  const before = [...papers.values()]
  const isToldOfPaper = () => app.read(pendingPrintStopPopupSelectors.isVisible)
  const hasLeft = () => app.page() === 'StopListPage'
  how()
  await until(() => (isToldOfPaper() || hasLeft()) && isSettled())
  if (isToldOfPaper()) {
    app.send(pendingPrintStopPopupActions.closePopUp())
    await print()
    // Who takes all back has left already.
    if (!app.read(isSelectedStopDone)) leave()
    else app.send(showPage('StopListPage'))
  }
  await until(() => hasLeft() && isSettled())
  return [...papers.values()].filter(paper => !before.includes(paper))
}

const getOrders = () => route().stops.flatMap(({ orders }) => orders)

/** From truck and trailer, say. */
function splitLoad() {
  const [stop] = route().stops
  if (!stop?.transport) throw new Error('No load')
  const transport = { ...stop.transport, id: simulator.data.nextId('transport'), key: 'TRAILER' }
  route().stops.push(
    makeStop(simulator.data, { location: stop.location, transport, orders: stop.orders.splice(0, 1) }),
  )
  sumUpStop(stop)
}

it.each(chooseSeeds(9, process.env.VISITS))('a customer has the right papers: visit %s', async seed => {
  const dice = createDice(seed)
  papers.clear()
  const detailLevel = seed % 3 > 0 ? 'LINEITEM' : 'ORDER'
  const driverCanViewAndReceivePayment = dice(3) > 0
  simulator.control.configure({ detailLevel, allowDocumentsByDriver: true, driverCanViewAndReceivePayment })
  // The formulas here know no pallets and, of whole orders, no weights.
  const goods = [...planVisit(dice, detailLevel, detailLevel === 'ORDER' ? [] : [sellByWeight])]
  const company = findCompany(dice, detailLevel === 'ORDER')
  if (dice(2) > 0) splitLoad()
  const happened = [detailLevel, JSON.stringify(company), `${route().stops.length} loads`]

  const ownEvents: Events = {
    'water is sold': async () => {
      if (goods.some(({ order }) => order.newOrder)) return
      const { length } = getOrders()
      await openNewOrder()
      typeWater(2)
      app.send(confirmOrder)
      await until(() => getOrders().length > length && isSettled())
      const sold = getOrders().filter(order => goods.every(one => one.order !== order))
      goods.push(...startCounting(sold, detailLevel))
      openGoods()
    },
    'papers are printed': async () => {
      deliver()
      await until(isSettled)
      for (const each of goods) each.isCounted = true
      await print()
      openGoods()
    },
  }
  await logInToRoute()
  app.send(showPage('StopListPage'))
  await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
  let printedLast: readonly Paper[] = []
  const visits = dice(4) > 0 ? 1 : 2
  for (let visit = 1; visit <= visits; visit++) {
    if (visit > 1) {
      happened.push('the customer is served again')
      const stops = [...route().stops]
      app.send(selectStop(stops[0]), announceCloneStop(stops.map(({ key }) => key)))
      await until(() => route().stops.length === 2 * stops.length && isSettled())
      goods.splice(0, goods.length, ...startCounting(getOrders(), detailLevel))
    }
    arrive()
    const isReady = () => isSettled() && hasRows()
    await until(isReady)
    for (let step = 0; step < 8; step++) {
      const possible = { ...events, ...countingEvents, ...ownEvents }
      // Another phone only knows what a paper comes to.
      if (papers.size > 0) delete possible['another phone goes on']
      happened.push(await letHappen(possible, dice, goods, isReady))
    }
    const isWanted = dice(5) > 0
    if (!isWanted) {
      happened.push('nobody wants it')
      for (const each of goods) each.got = NOTHING
    }
    printedLast = await end(isWanted ? leave : takeAllBack)
  }

  const told = happened.join(', ')
  const due = getOrders().flatMap(order => {
    const paper = reckonPaper(order, goods, company)
    return paper ? [{ order, printed: papers.get(order.number), ...paper }] : []
  })
  expect(
    due.map(({ printed }) => printed?.text),
    told,
  ).toEqual(due.map(({ text }) => text))
  // Nobody was asked to print more.
  expect(
    due.map(({ printed }) => printed),
    told,
  ).toEqual(expect.arrayContaining([...printedLast]))

  for (const { order, printed, total } of due) {
    const invoice = { generatedFormId: printed?.number, totalValue: total }
    expect(order.orderInvoices, told).toContainEqual(expect.objectContaining(invoice))
    // What was printed before may have been paid otherwise since.
    if (!printed || !printedLast.includes(printed)) continue
    const price = toCents(sum(goods.filter(one => one.order === order).map(priceOf)))
    const payments = order.orderPayments.length > 0 ? order.orderPayments : [{ ...order, amount: price }]
    expect(printed.payments, told).toEqual(payments.map(toPaymentText))
  }
  const expectReport = () => {
    const { reportedBills } = app.read(generateDocumentReportSelector()).data
    const reported = reportedBills.map(bill => [
      bill.documentNumber,
      Number(bill.totalValue || bill.recValue),
    ])
    const known = due.map(({ printed, total, isCredit }) => [printed?.number, isCredit ? 0 - total : total])
    expect(reported, told).toEqual(expect.arrayContaining(known))
  }
  expectReport()
  await changePhone()
  await logInToRoute()
  await until(isSettled)
  expectReport()
})
