import { expect, it, vi } from 'vitest'
import { getMenuButtons } from '../src/app/menus/menuButtons'
import { getReasonCodeReasons } from '../src/configuration/selectors'
import { isDocumentPrinted } from '../src/documents/invoices/selectors'
import { generateSelfBillingDocuments } from '../src/documents/selfBilling/documents'
import {
  getAllBillingsNotPlannedForRoute,
  getAllBillingsPlannedForRoute,
  getSelfBillingSummary,
  hasCargoBillingInStopTypes,
} from '../src/documents/selfBilling/entries'
import {
  addSelfBillingStopRequest,
  changeTransportSelection,
  cleanValuesChanged,
  deleteSelfBilling,
  firstValueChanged,
  printInvoice,
  saveSelfBilling,
  secondValueChanged,
  selectSelfBillingReasonCode,
  setDocumentForPrinting,
  setSelfBillingActive,
  syncRoute,
  typeSelfBillingChanged,
} from '../src/route/actions'
import { TYPE_SELF_BILLING_EXCEEDING, TYPE_SELF_BILLING_MISSING } from '../src/route/actions/selfBilling'
import {
  getActiveRouteId,
  getDocumentBillingAppliedRules,
  getItemsRemainingOnEquipmentBySku,
  hasPendingStops,
  intactItemsTabSelectors,
  isSelfBillingForwarded,
} from '../src/route/selectors'
import type { RootState } from '../src/store/state'
import { pushNavigation, requestBillingPopupActions, showPage } from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import { requestBillingPopupSelectors, requestLoadingPopupSelectors } from '../src/ui/selectors'
import { app, changePhone, device, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import {
  arriveAndLook,
  deliver,
  drive,
  followApp,
  isSent,
  isSettled,
  leave,
  linesOf,
  logInToRoute,
  sendOut,
  skuNamed,
} from './visit'

startEachTestAnew()

const hasAlreadyBilled = () =>
  JSON.stringify(app.read(getNotification) ?? '').includes('selfBilling.error.alreadyBilled')
const isAsked = () => app.read(requestBillingPopupSelectors.isVisible)

function record(
  type: typeof TYPE_SELF_BILLING_MISSING | typeof TYPE_SELF_BILLING_EXCEEDING,
  reason: string,
  cases: number,
) {
  const [row] = app.read(
    type === TYPE_SELF_BILLING_MISSING ? getAllBillingsPlannedForRoute : getAllBillingsNotPlannedForRoute,
  )
  const reasonId = app.read(getReasonCodeReasons).find(({ key }) => key === reason)?.id
  if (!row || !reasonId) throw new Error('Nothing to bill')
  app.send(
    setSelfBillingActive(row.skuId, row.isPlannedForRoute),
    typeSelfBillingChanged(type),
    selectSelfBillingReasonCode(reasonId),
    firstValueChanged(cases, 1),
    saveSelfBilling(),
  )
  return row
}

async function recordDifferences() {
  simulator.control.configure({ allowDocumentsByDriver: true })
  await drive('Duende')
  await until(
    () =>
      app.read(getDocumentBillingAppliedRules).length > 0 &&
      app.read(hasCargoBillingInStopTypes) &&
      app.read(getAllBillingsNotPlannedForRoute).length > 0,
  )
  app.send(pushNavigation('SelfBillingPage'))
  const rows = [record(TYPE_SELF_BILLING_MISSING, 'LOST', 3), record(TYPE_SELF_BILLING_EXCEEDING, 'FOUND', 2)]
  app.send(pushNavigation('SelfBillingSummaryPage'), requestBillingPopupActions.showPopUp())
  return rows
}
const confirm = () => app.send(addSelfBillingStopRequest(), addSelfBillingStopRequest())
const billingStops = () => route().stops.filter(({ stopType }) => stopType?.type === 'CARGO_BILLING')

it('bills what is missing and credits what is left over, and has the paper for both', async () => {
  const [missing, exceeding] = await recordDifferences()
  expect(
    app.read(getSelfBillingSummary).flatMap(({ type, rows }) => rows.map(({ amount }) => [type, amount])),
  ).toEqual(
    expect.arrayContaining([
      [TYPE_SELF_BILLING_MISSING, '3/0/0'],
      [TYPE_SELF_BILLING_EXCEEDING, '2/0/0'],
    ]),
  )
  confirm()
  await until(() => app.page() === 'SelfBillingPrinterPage')
  expect(app.pages()).not.toContain('SelfBillingSummaryPage')
  const documents = app.read(generateSelfBillingDocuments)
  const [stop, ...others] = billingStops()
  expect(others).toEqual([])
  expect(stop?.actualDeparture).toBeDefined()
  const lines = stop?.orders.flatMap(({ lineItems }) => lineItems) ?? []
  const missed = lines.find(({ sku }) => sku?.id === missing?.skuId)
  const found = lines.find(({ sku }) => sku?.id === exceeding?.skuId)
  expect([missed?.actualSize1, found?.actualPickupSize1, lines.length]).toEqual([3, 2, 2])
  expect(missed?.totalPrice).toBeGreaterThan(0)
  // The office has the amounts of the paper; what it owes is negative.
  expect(Object.fromEntries(documents.map(({ data }) => [data.name, Number(data.billTotal)]))).toEqual({
    bill: missed?.totalPrice,
    credit: -(found?.totalPrice ?? 0),
  })
  // Without their prices or their tax there's no paper, never one with 0.00.
  const documentsWith = (change: (route: RootState['route']) => Partial<RootState['route']>) =>
    app.read(state =>
      generateSelfBillingDocuments({ ...state, route: { ...state.route, ...change(state.route) } }),
    )
  expect(
    documentsWith(({ entities, documents }) => ({
      entities: { ...entities, skuPrices: {} },
      documents: { ...documents, skuPrices: {} },
    })),
  ).toEqual([])
  const orderTaxFormula = 'round(result.subTotalOrder)'
  expect(
    documentsWith(({ documents }) => ({
      documents: {
        ...documents,
        billingAppliedRules: documents.billingAppliedRules.map(rule => ({ ...rule, orderTaxFormula })),
      },
    })),
  ).toEqual([])
})

it('has the paper printed once, whichever phone looks', async () => {
  await recordDifferences()
  confirm()
  await until(() => app.page() === 'SelfBillingPrinterPage')
  const printed = () =>
    app
      .read(generateSelfBillingDocuments)
      .map(({ data }) => app.read(state => isDocumentPrinted(state, data)))
  app.phone.controls.comeBack('printer', 'Printed')
  app.send(setDocumentForPrinting(app.read(generateSelfBillingDocuments)[0]?.data ?? {}), printInvoice())
  await until(() => printed()[0] && isSent())
  await changePhone()
  await logInToRoute()
  await until(() => printed().length > 0)
  expect(printed()).toEqual([true, false])
})

it('compares the truck with what it should hold: with the goods for sale, without what was never loaded', async () => {
  const { notLoadedSkus } = route()
  const [missing] = notLoadedSkus
  const nextLoad = route().stops.at(-1)?.transport
  if (missing) notLoadedSkus.push({ ...missing, id: missing.id + 1, quantity: 2, transport: nextLoad })
  await drive('Trébol')
  const available = () =>
    ['still water', 'Stout'].map(name => {
      const rows = app.read(getAllBillingsPlannedForRoute)
      return rows.find(({ skuId }) => skuId === skuNamed(name).id)?.stock?.stockSize1
    })
  await until(() => app.read(getAllBillingsPlannedForRoute).length > 0)
  expect(available()).toEqual([10 + 5, 5 - 1 - 2])
  // The next load isn't on the truck yet.
  app.send(changeTransportSelection(route().id, missing?.transport?.id ?? 0, true))
  expect(available()).toEqual([10 + 5, 5 - 1])
})

it('compares it also with the empties that came back for full bottles, and with what nobody had ordered', async () => {
  simulator.control.configure({ allowDocumentsByDriver: true })
  await drive('Duende')
  await until(() => app.read(getAllBillingsNotPlannedForRoute).length > 0)
  await arriveAndLook()
  deliver()
  const bottles = (name: string) => {
    const rows = app.read(getAllBillingsPlannedForRoute)
    const { stock } = rows.find(({ skuId }) => skuId === skuNamed(name).id) ?? {}
    return (stock?.stockSize1 ?? 0) * 12 + (stock?.stockSize2 ?? 0)
  }
  // 7 cases by the plan, and 8 for as many of lager.
  await until(() => bottles('Empty beer') === (7 + 8) * 12)
  expect(['Empty cola', 'still water'].map(bottles)).toEqual([5 * 12, 5 * 12])
})

it('expects neither the full bottles that were missing, nor empties for them', async () => {
  const [other] = await recordDifferences()
  app.send(
    deleteSelfBilling(other?.skuId ?? 0),
    setSelfBillingActive(skuNamed('Lager 1 L').id, true),
    cleanValuesChanged(),
    firstValueChanged(2, 1),
    typeSelfBillingChanged(TYPE_SELF_BILLING_MISSING),
    saveSelfBilling(),
  )
  confirm()
  await until(() => app.page() === 'SelfBillingPrinterPage')
  const remaining = app.read(getItemsRemainingOnEquipmentBySku)
  expect(remaining.find(({ id }) => id === skuNamed('Lager 1 L').id)).toMatchObject({ plannedSize1: 8 - 2 })
  const listed = [...app.read(intactItemsTabSelectors.getFilteredItems), ...remaining]
  expect(listed.map(({ description }) => description)).not.toContain(skuNamed('Empty beer').description)
})

it('counts what is missing in all units', async () => {
  await recordDifferences()
  for (const [id, quantity] of [
    [skuNamed('Lager keg').id, 1],
    [skuNamed('Lager 1 L').id, 6],
  ] as const) {
    app.send(
      setSelfBillingActive(id, true),
      typeSelfBillingChanged(TYPE_SELF_BILLING_MISSING),
      cleanValuesChanged(),
      secondValueChanged(quantity, 2),
      saveSelfBilling(),
    )
  }
  confirm()
  await until(() => app.page() === 'SelfBillingPrinterPage')
  // A keg is 5,124 with the tax, and half a case of 1,342 are 671.
  expect(
    billingStops()
      .flatMap(linesOf)
      .map(({ totalPrice }) => totalPrice),
  ).toEqual(expect.arrayContaining([5124, 671]))
})

it.each<[string, () => Promise<void>]>([
  ['the answer was lost', async () => {}],
  [
    'the app was closed meanwhile',
    async () => {
      await startApp()
    },
  ],
])('bills once when %s', async (_, meanwhile) => {
  await recordDifferences()
  simulator.control.loseAnswer('addSelfBillingStop')
  confirm()
  await until(() => billingStops().length > 0)
  await meanwhile()
  await until(isAsked)
  expect(app.read(requestLoadingPopupSelectors.isVisible)).toBe(false)
  confirm()
  await until(() => app.page() === 'SelfBillingPrinterPage')
  expect(billingStops()).toHaveLength(1)
  expect(hasAlreadyBilled()).toBe(false)
})

it('shows what the office has billed, though the driver thinks better of it after a lost answer', async () => {
  await recordDifferences()
  simulator.control.loseAnswer('addSelfBillingStop')
  confirm()
  await until(() => billingStops().length > 0)
  await startApp()
  await until(isAsked)
  app.send(requestBillingPopupActions.closePopUp())
  await until(() => app.read(isSelfBillingForwarded))
})

it('says so when the driver changed what the office had billed already', async () => {
  await recordDifferences()
  simulator.control.loseAnswer('addSelfBillingStop')
  confirm()
  await until(() => billingStops().length > 0)
  await until(isAsked)
  record(TYPE_SELF_BILLING_MISSING, 'LOST', 5)
  confirm()
  await until(() => app.page() === 'SelfBillingPrinterPage')
  expect(hasAlreadyBilled()).toBe(true)
})

it('waits for no answer where the route was taken away before anything was asked', async () => {
  await recordDifferences()
  const write = device.storage.write.bind(device.storage)
  let letGo = () => {}
  const isHeld = new Promise<void>(resolve => {
    letGo = resolve
  })
  vi.spyOn(device.storage, 'write').mockImplementation(async change => {
    await isHeld
    return write(change)
  })
  confirm()
  simulator.control.completeRoute()
  app.send(syncRoute())
  await until(() => !app.read(getActiveRouteId))
  letGo()
  await app.services.saved()
  await until(() => !app.read(requestLoadingPopupSelectors.isVisible) && !isAsked())
  expect(billingStops()).toEqual([])
})

it("isn't offered before the last load is delivered, as it closes the route", async () => {
  simulator.control.configure({ allowDocumentsByDriver: true })
  const stops = sendOut('Duende', 'Rambla')
  await logInToRoute()
  await until(() => app.read(hasCargoBillingInStopTypes))
  const offered = []
  for (const { transport } of stops) {
    app.send(changeTransportSelection(route().id, transport?.id ?? 0, true), showPage('StopListPage'))
    await arriveAndLook()
    deliver()
    await until(isSettled)
    followApp()
    leave()
    await until(() => !app.read(hasPendingStops) && isSettled())
    offered.push(app.read(getMenuButtons).some(({ key }) => key === 'self-billing'))
  }
  expect(offered).toEqual([false, true])
})

it('makes no empty stop where the office has no rule for it', async () => {
  for (const rule of simulator.data.lookups.BillingAppliedRule ?? []) {
    if (String((rule as { filter?: string }).filter).includes('selfBilling'))
      Object.assign(rule, { filter: 'false' })
  }
  await recordDifferences()
  confirm()
  await until(() => !isAsked())
  expect(billingStops()).toEqual([])
})
