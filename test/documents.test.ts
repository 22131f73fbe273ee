import { describe, expect, it } from 'vitest'
import { FAILURES } from '../simulator/failures'
import type { Stop } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { pushItem, resetQueueReducerState } from '../src/calls/queue/actions'
import { redeliveryReasonsActions } from '../src/configuration/actions'
import { checkDocumentsBeforeDepart, generateInvoiceBill } from '../src/documents/invoices/selectors'
import { recordPrintedInvoice, skipInvoiceNumber } from '../src/documents/printing/routine'
import { generateDocumentReportSelector } from '../src/documents/report/documentReport'
import { UPDATE_DRIVER_SEQUENCE } from '../src/driver/actions'
import { getId, getLastSequenceFromDriverUdf } from '../src/driver/selectors'
import { LAUNCHER } from '../src/platform/phone/calls'
import {
  CANCEL_STOP,
  deliveryDetailActions,
  prepareInvoiceEmailToSend,
  printInvoice,
  selectStop,
  setActualLocationEmail,
  setDocumentForPrinting,
} from '../src/route/actions'
import type { ItemEdit } from '../src/route/itemChecking/rows'
import {
  getDocumentBillingAppliedRules,
  getInvoiceAtPrinter,
  getPendingStops,
  getSelectedStop,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
} from '../src/route/selectors'
import {
  documentInvoicePopupActions,
  pendingPrintStopPopupActions,
  pushNavigation,
  showPage,
} from '../src/ui/actions'
import { documentInvoicePopupSelectors, pendingPrintStopPopupSelectors } from '../src/ui/selectors'
import { roundAmount } from '../src/util/decimal'
import {
  app,
  changeDriver,
  changePhone,
  logIn,
  logOut,
  route,
  simulator,
  startApp,
  startEachTestAnew,
  until,
} from './driverApp'
import {
  arrive,
  arriveAndLook,
  drive,
  edit,
  hasRows,
  isSent,
  isSettled,
  leave,
  linesOf,
  logInToRoute,
  reasonId,
  rowOf,
} from './visit'

startEachTestAnew()

const isToldOfPaper = () => app.read(pendingPrintStopPopupSelectors.isVisible)

/** Two of eight cases of lager are missing: the customer gets a credit note. */
async function bringTooLittle() {
  simulator.control.configure({ allowDocumentsByDriver: true })
  const visits = await drive('Duende', 'La Puerta')
  await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
  await arriveAndLook()
  edit(linesOf(visits[0])[0], { quantity1: 6 })
  leave()
  await until(isToldOfPaper)
  app.send(pendingPrintStopPopupActions.closePopUp())
  return visits
}

const choose = () => {
  const [document] = app.read(generateInvoiceBill)
  if (!document) throw new Error('No document')
  app.send(setDocumentForPrinting(document.data))
}
type WayBack = Parameters<typeof app.phone.controls.comeBack<'printer'>>[1]
/** As from the dialog for the form's number. */
async function print(wayBack: WayBack = 'Printed') {
  choose()
  app.phone.controls.comeBack('printer', wayBack)
  const before = launches().length
  app.send(documentInvoicePopupActions.showPopUp(), printInvoice(), printInvoice())
  await until(() => launches().length > before)
  if (wayBack !== 'No answer') await until(() => !app.read(getInvoiceAtPrinter))
}
const launches = () =>
  app.phone.controls.calls
    .filter(({ service }) => service === LAUNCHER)
    .map(
      ({ args }) =>
        (args as { extras: { newActualOrderInvoice?: string }[] }).extras[0]?.newActualOrderInvoice,
    )

const invoicesOf = (stop: { readonly orders: readonly { readonly orderInvoices: readonly object[] }[] }) =>
  stop.orders.flatMap(({ orderInvoices }) => orderInvoices)
const driver = () => {
  const lucia = simulator.data.drivers.find(({ login }) => login === 'lucia')
  const field = lucia?.udfs.find(({ key }) => key === 'DRIVERSEQ')
  if (!field) throw new Error('No sequence')
  return field
}
async function logInAnew() {
  await logOut()
  await logIn(app, simulator)
}

async function goOnWithAnotherPhone(stop: Stop) {
  await changePhone()
  await logIn(app, simulator)
  await until(
    () => app.read(getPendingStops).length > 0 && app.read(getDocumentBillingAppliedRules).length > 0,
  )
  app.send(
    showPage('StopListPage'),
    pushNavigation('StopArrivalDetailsPage'),
    selectStop({ id: stop.id, key: stop.key, location: stop.location }),
    deliveryDetailActions.startItemChecking(),
  )
  await until(() => hasRows() && app.read(generateInvoiceBill).length > 0)
}

describe('the paper for a customer', () => {
  it('is printed before the driver leaves, and the office has what is on it', async () => {
    const [stop] = await bringTooLittle()
    app.phone.controls.setOnline(false)
    await print()
    expect(app.read(documentInvoicePopupSelectors.isVisible)).toBe(false)
    leave()
    await until(() => app.page() === 'StopListPage')
    app.phone.controls.setOnline(true)
    await until(isSent)
    expect(app.phone.controls.printed).toMatchObject([
      { name: 'credit', data: { formId: 'L0000413', billTotal: '2684.00', locale: 'en' } },
    ])
    expect(invoicesOf(stop)).toMatchObject([
      { printedFormId: '00001', generatedFormId: 'L0000413', totalValue: 2684 },
    ])
    expect(driver().value).toBe('0000413')
  })

  // Four cases of cola and three bottles are planned, six to a case of 793: 3,568.50 with the tax.
  it.each<[string, ItemEdit, price: number, asked: number, credited?: string, text?: string]>([
    ['bottles', { quantity1: 4, quantity2: 1 }, 3568.5, 3304.17, '264.33', '0/2/0'],
    ['cases', { quantity1: 0, quantity2: 3 }, 3568.5, 396.5, '3172.00', '4/0/0'],
    ['both', { quantity1: 3, quantity2: 1 }, 3568.5, 2511.17, '1057.33', '1/2/0'],
    // 3.5 × 793 is less than was agreed on, 4.17 × 793 isn't.
    ['cases of a cheaper line', { quantity1: 3, quantity2: 3 }, 3000, 2775.5, '224.50', '1/0/0'],
    ['bottles of a cheaper line', { quantity1: 4, quantity2: 1 }, 3000, 3000],
    // 30 or 33 bottles in place of 27.
    ['no bottles, since there are more cases', { quantity1: 5, quantity2: 0 }, 3568.5, 3965],
    ['no goods, but a case comes on top', { quantity1: 5, quantity2: 3 }, 3000, 3666.67],
  ])(
    'credits what is asked less where %s are missing',
    async (_, quantities, price, asked, billTotal, unid) => {
      simulator.control.configure({ allowDocumentsByDriver: true })
      const cola = route().stops.find(({ location }) => location?.description.includes('La Puerta'))
      Object.assign(cola?.orders[0]?.lineItems[0] ?? {}, { totalPrice: price })
      const [stop] = await drive('La Puerta')
      await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
      await arriveAndLook()
      const others = app.read(getTotalAmountOfSelectedStop) - price
      edit(linesOf(stop)[0], quantities)
      const total = roundAmount(others + asked)
      expect(app.read(getTotalAmountOfSelectedStop)).toBe(total)
      leave()
      if (billTotal) {
        await until(isToldOfPaper)
        app.send(pendingPrintStopPopupActions.closePopUp())
        await print()
        expect(app.phone.controls.printed).toMatchObject([{ data: { billTotal, skuList: [{ unid }] } }])
        leave()
      }
      await until(() => app.page() === 'StopListPage' && isSent())
      await changePhone()
      await logIn(app, simulator)
      await until(() => app.read(getTotalAmount) === total)
    },
  )

  it('may be mailed instead, to an address that the next customer has no part in', async () => {
    const [stop, next] = await bringTooLittle()
    choose()
    app.send(setActualLocationEmail('ana@duende.example'), prepareInvoiceEmailToSend())
    leave()
    await until(() => app.page() === 'StopListPage' && isSent())
    expect(stop.actualDeparture).toBeDefined()
    expect(simulator.data.submissions.emails).toMatchObject([
      {
        to: ['ana@duende.example'],
        subject: `Credit note ${stop.orders[0]?.number}`,
        attachment: expect.stringMatching(/<h1>Credit note<.*Pizzería El Duende/s),
      },
    ])
    await arriveAndLook()
    expect(app.read(getSelectedStop).key).toBe(next.key)
    expect(app.read(state => state.route.documents)).toMatchObject({
      actualLocationEmail: '',
      sentEmails: {},
    })
  })

  const ways: readonly [string, () => unknown][] = [
    ['printed', () => print()],
    [
      'mailed',
      () => {
        choose()
        app.send(setActualLocationEmail('ana@duende.example'), prepareInvoiceEmailToSend())
      },
    ],
  ]
  it.each(ways)('is due again when a quantity changes after it was %s', async (_, give) => {
    const [stop] = await bringTooLittle()
    await give()
    edit(linesOf(stop)[0], { quantity1: 5 })
    leave()
    await until(isToldOfPaper)
    app.send(pendingPrintStopPopupActions.closePopUp())
    await give()
    leave()
    await until(() => app.page() === 'StopListPage' && isSent())
    expect(stop.orders[0]?.lineItems[0]?.actualSize1).toBe(5)
    // Three cases are missing.
    const papers = [...app.phone.controls.printed, ...simulator.data.submissions.emails]
    expect(papers).toHaveLength(2)
    expect(JSON.stringify(papers[1])).toContain('4026.00')
  })

  const changes: readonly [string, (stop: Stop) => unknown][] = [
    ['the driver counts less', stop => edit(linesOf(stop)[0], { quantity1: 5 })],
    [
      'the office plans more',
      async stop => {
        Object.assign(linesOf(stop)[0] ?? {}, { plannedSize1: 9 })
        sumUpStop(stop)
        simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
        await until(() => simulator.data.notifications.at(-1)?.acknowledged && isSettled())
      },
    ],
  ]
  it.each(ways.flatMap(([way, give]) => changes.map(([change, make]) => [way, change, give, make] as const)))(
    'is due again also where it has no prices: it was %s, then %s',
    async (_way, _change, give, make) => {
      for (const rule of simulator.data.lookups.BillingAppliedRule ?? [])
        Object.assign(rule, { lineItemTaxFormula: '0', orderTaxFormula: '0' })
      const [stop] = await bringTooLittle()
      await give()
      await until(() => app.read(checkDocumentsBeforeDepart))
      await make(stop)
      leave()
      await until(isToldOfPaper)
    },
  )

  it('is not asked for again on another phone, unless a quantity changes there', async () => {
    const [stop] = await bringTooLittle()
    await print()
    await until(isSent)
    await goOnWithAnotherPhone(stop)
    edit(linesOf(stop)[0], { quantity1: 5 })
    leave()
    await until(isToldOfPaper)
    app.send(pendingPrintStopPopupActions.closePopUp())
    edit(linesOf(stop)[0], { quantity1: 6 })
    leave()
    await until(() => app.page() === 'StopListPage' && isSent())
    expect([stop.actualDeparture !== undefined, invoicesOf(stop).length]).toEqual([true, 1])
  })

  it('is none where only a gift was refused', async () => {
    simulator.control.configure({ allowDocumentsByDriver: true })
    const [stop] = await drive('Palermo')
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    await arriveAndLook()
    const total = app.read(getTotalAmountOfSelectedStop)
    const gift = linesOf(stop).find(({ bonusKey }) => bonusKey)
    app.send(deliveryDetailActions.removeItem(rowOf(gift)))
    leave()
    await until(() => app.page() === 'StopListPage' && isSent())
    expect([gift?.actualSize1, total, isToldOfPaper()]).toEqual([0, 4575, false])
  })

  it('is none for goods that are still to be confirmed', async () => {
    simulator.control.configure({ allowDocumentsByDriver: true, confirmDeliveriesBeforeDepart: true })
    const [stop] = await drive('Duende')
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    await arriveAndLook()
    expect(app.read(generateInvoiceBill)).toEqual([])
    edit(linesOf(stop)[0], { quantity1: 6 })
    expect(app.read(generateInvoiceBill)).toMatchObject([{ data: { billTotal: '2684.00' } }])
  })

  it('waits for the second visit where all is brought again', async () => {
    simulator.control.configure({ allowDocumentsByDriver: true })
    const [stop] = await drive('Duende')
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    await arriveAndLook()
    app.send(
      redeliveryReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'LATER')),
      redeliveryReasonsActions.finishItemSelecting(),
    )
    await until(() => stop.redelivered && isSent())
    expect([isToldOfPaper(), app.page()]).toEqual([false, 'StopListPage'])
    await arriveAndLook()
    edit(linesOf(stop)[0], { quantity1: 6 })
    leave()
    await until(isToldOfPaper)
    expect(app.read(generateInvoiceBill)).toMatchObject([{ data: { billTotal: '2684.00' } }])
  })

  it('is asked for after a cancellation too, at the stop', async () => {
    simulator.control.configure({ allowDocumentsByDriver: true })
    const [stop] = await drive('Duende', 'La Puerta')
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    await arriveAndLook()
    app.send(({ now: actualCancelTime }) => [
      pushNavigation('CanceledReasonSelectionPage'),
      pushItem(
        'cancelStop',
        { routeId: route().id, stopsKeys: [{ key: stop.key }], cancelId: 1, actualCancelTime },
        CANCEL_STOP,
      ),
    ])
    await until(isToldOfPaper)
    expect(app.page()).toBe('StopArrivalDetailsPage')
    await print()
    expect(app.phone.controls.printed).toMatchObject([
      { name: 'credit', data: { orderNumber: stop.orders[0]?.number } },
    ])
  })
})

it.each(['LINE_ITEM', 'ORDER', 'STOP'])(
  "the office's own invoice is one of what was delivered, on each phone (checked by %s)",
  async detailLevel => {
    simulator.control.configure({ detailLevel })
    const [stop] = await drive('Faro')
    arrive()
    await until(isSettled)
    leave()
    await until(() => stop.actualDeparture && isSettled())
    const report = () => app.read(generateDocumentReportSelector()).data.reportedBills
    expect(report()).toMatchObject([{ totalValue: '7625.00', isCancelled: false }])
    await changePhone()
    await logInToRoute()
    expect(report()).toMatchObject([{ totalValue: '7625.00', isCancelled: false }])
  },
)

describe('a number is on one invoice only', () => {
  it.each<[string, WayBack, () => void, readonly string[], string]>([
    ['the printer fails', 'Failed', () => {}, ['L0000413', 'L0000413'], '0000413'],
    ['there is no printer app', 'Not installed', () => {}, ['L0000413', 'L0000413'], '0000413'],
    [
      'nobody knows what the printer did',
      'No answer',
      () => app.send(skipInvoiceNumber),
      ['L0000413', 'L0000414'],
      '0000414',
    ],
    [
      'the app is closed while it prints',
      'No answer',
      () => app.send(recordPrintedInvoice),
      ['L0000413', 'L0000414'],
      '0000414',
    ],
  ])('when %s', async (_, wayBack, tell, numbers, sequence) => {
    const [stop] = await bringTooLittle()
    await print(wayBack)
    const first = launches()
    if (wayBack === 'No answer') {
      await startApp()
      // As long as the driver hasn't said what became of it, there's no next one.
      app.send(printInvoice())
      tell()
    }
    await print()
    expect([...first, ...launches().slice(-1)]).toEqual(numbers)
    await until(isSent)
    expect(driver().value).toBe(sequence)
    expect(new Set(invoicesOf(stop)).size).toBe(invoicesOf(stop).length)
  })

  it('when the driver says that it is not on paper before the printer has it', async () => {
    await bringTooLittle()
    choose()
    app.send(printInvoice(), skipInvoiceNumber)
    await app.services.saved()
    await print()
    expect(launches()).toEqual(['L0000414'])
  })

  const blockSequence = () =>
    simulator.control.refuse('updateDriverSequence', FAILURES['server unreachable'], Number.POSITIVE_INFINITY)

  it.each<[string, () => Promise<void>, office: string, next: string]>([
    [
      'the office sets the numbers back',
      async () => {
        await print()
        await until(isSent)
      },
      '0000100',
      'L0000101',
    ],
    [
      'the office has not heard of the last one',
      async () => {
        blockSequence()
        await print()
      },
      '0000412',
      'L0000414',
    ],
    [
      'another phone got further meanwhile',
      async () => {
        blockSequence()
        await print()
      },
      '0000500',
      'L0000501',
    ],
    [
      'what waited was given up',
      async () => {
        blockSequence()
        await print()
        app.send(resetQueueReducerState())
      },
      '0000412',
      'L0000414',
    ],
    [
      'somebody else was there meanwhile, and printed too',
      async () => {
        blockSequence()
        await print()
        await changeDriver()
        const driverId = app.read(getId) ?? 0
        const udf = { id: app.read(getLastSequenceFromDriverUdf)?.id ?? 0, value: '0000413' }
        app.send(pushItem('updateDriverSequence', { driverId, udf }, UPDATE_DRIVER_SEQUENCE))
      },
      '0000412',
      'L0000414',
    ],
    ['nobody has said yet what the printer did', () => print('No answer'), '0000500', 'L0000501'],
  ])('after a new login when %s', async (_, act, office, next) => {
    const [stop] = await bringTooLittle()
    await act()
    driver().value = office
    await logInAnew()
    simulator.control.clearFaults()
    if (app.read(getInvoiceAtPrinter)) app.send(skipInvoiceNumber)
    app.send(showPage('StopListPage'), selectStop({ id: stop.id, key: stop.key, location: stop.location }))
    await until(() => app.read(generateInvoiceBill).length > 0)
    await print()
    expect(launches().at(-1)).toBe(next)
    await until(isSent)
    expect(`L${driver().value}`).toBe(next)
  })
})
