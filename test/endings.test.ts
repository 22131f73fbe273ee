import { describe, expect, it } from 'vitest'
import type { CallName } from '../simulator/operations'
import type { Stop } from '../simulator/records'
import { getMenuButtons } from '../src/app/menus/menuButtons'
import { isConnected } from '../src/calls/connectivity/selectors'
import {
  canceledReasonsActions,
  redeliveryReasonsActions,
  signatureReasonsActions,
  stopDelayReasonsActions,
  undeliverableReasonsActions,
} from '../src/configuration/actions'
import { getSignatureReasons } from '../src/configuration/reasonSelectors'
import { getDeliveryReasonCodes, getStopDelayTypes } from '../src/configuration/selectors'
import { generateInvoiceBill } from '../src/documents/invoices/selectors'
import { confirmOrder } from '../src/orders/confirmOrder'
import { changeAmount, registerPayments, savePayment } from '../src/payments/changePayments'
import { getPushKey } from '../src/plugins/pushNotification/selectors'
import {
  changeTransportSelection,
  checkApproval,
  createNewConsignedSkus,
  deliveryDetailActions,
  prepareFinishBulkArrive,
  prepareInvoiceEmailToSend,
  selectBulkStop,
  selectStop,
  setActualLocationEmail,
  setCurrentPaymentMethodId,
  setDocumentForPrinting,
  submitToken,
  syncRoute,
  updateTokenValidation,
} from '../src/route/actions'
import {
  getActiveRouteId,
  getActiveRouteStatus,
  getAmountToPayOfSelectedStop,
  getArriveAllDate,
  getBulkArriveStops,
  getDocumentBillingAppliedRules,
  getOrderPayments,
  getPendingStops,
  getRawLineItems,
  getRawStops,
  getRequestApprovalIds,
  getSelectedStop,
  getStartTimeBulkArrive,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
  hasBulkStopSelection,
  isForroEnabled,
  isWaitingForApproval,
} from '../src/route/selectors'
import { setFeatureToggles } from '../src/session/featureToggle/actions'
import { getPendingActions } from '../src/stopService/beforeLeaving/pendingActions'
import { proceed, withdraw } from '../src/stopService/endings/approval'
import { askForEndingReason } from '../src/stopService/endings/reasons'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { clone } from '../src/stopService/pages/arriveAndLeave'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { getSurveyTriggers } from '../src/survey/selectors'
import { leaveSurvey } from '../src/survey/submitSurvey'
import {
  pendingPrintStopPopupActions,
  popNavigation,
  pushNavigation,
  rescheduleStopPopupActions,
  showPage,
} from '../src/ui/actions'
import { pendingPrintStopPopupSelectors, rescheduleStopPopupSelectors } from '../src/ui/selectors'
import { arriveWithGroup, cancelGroup, prepareGroup } from '../src/workflow/bulkArrival'
import {
  app,
  changeDriver,
  clock,
  loadOtherRoute,
  logIn,
  logOut,
  route,
  simulator,
  startApp,
  startEachTestAnew,
  until,
} from './driverApp'
import {
  arriveAndLook,
  deliver,
  drive,
  edit,
  hasRows,
  isSent,
  isSettled,
  leave,
  linesOf,
  openNewOrder,
  reasonId,
  received,
  rowOf,
  say,
  typeWater,
} from './visit'

startEachTestAnew()

/** What the driver taps in the "More" menu, where it's offered. */
function tapMenu(key: string) {
  const button = app.read(getMenuButtons).find(offered => offered.key === key)
  if (!button) throw new Error(`The menu doesn't offer ${key}`)
  app.send(button.tap)
}

/** At the stop's page, though the driver isn't there. */
const look = () =>
  app.send(({ state }) => [
    pushNavigation('StopArrivalDetailsPage'),
    getPendingStops(state).slice(0, 1).map(selectStop),
  ])
async function visit() {
  await arriveAndLook()
  app.send(popNavigation())
}

interface Way {
  readonly call: CallName
  begin(): unknown
  pick(): void
  readonly ended: Partial<Stop>
}

/** The ways to end one stop without a delivery. */
const ways = {
  canceled: {
    call: 'cancelStop',
    begin: () => {
      look()
      tapMenu('cancelStop')
    },
    pick: () =>
      app.send(
        canceledReasonsActions.toggleReasonSelection(reasonId('CancelCode', 'ROAD')),
        canceledReasonsActions.finishItemSelecting(),
      ),
    ended: { canceled: true },
  },
  redelivered: {
    call: 'redeliverStop',
    begin: async () => {
      await visit()
      tapMenu('redeliver')
    },
    pick: () =>
      app.send(
        redeliveryReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'LATER')),
        redeliveryReasonsActions.finishItemSelecting(),
      ),
    ended: { redelivered: true },
  },
  undelivered: {
    call: 'undeliverStop',
    begin: async () => {
      await visit()
      tapMenu('undeliver')
    },
    pick: () =>
      app.send(
        undeliverableReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'NO_MONEY')),
        undeliverableReasonsActions.finishItemSelecting(),
      ),
    ended: { returned: true },
  },
} satisfies Record<string, Way>

const requests = () => simulator.data.approvalRequests
const isAsked = () => app.read(isWaitingForApproval)
const isOver = (stop: Stop) => () => stop.actualDeparture && isSent()
const message = () => {
  const { notice } = app.read(({ notification }) => notification)
  return notice?.props && 'id' in notice.props ? notice.props.id : undefined
}
const restart = async () => {
  await app.services.saved()
  await startApp()
}

describe.each(Object.entries(ways))('a stop that is %s', (_, { call, begin, pick, ended }) => {
  const expectEnding = (stop: Stop, other: Stop) => {
    expect(received(call)).toHaveLength(1)
    expect(stop).toMatchObject(ended)
    expect(other.actualDeparture).toBeUndefined()
    expect(app.page()).toBe('StopListPage')
    expect(app.read(({ route }) => route.endings)).toEqual([])
  }

  it('needs nobody, unless the office says so', async () => {
    const [stop, other] = await drive('Duende', 'La Puerta')
    await begin()
    pick()
    await until(isOver(stop))
    expectEnding(stop, other)
    expect(requests()).toEqual([])
  })

  it('waits for a manager, also when the app dies, and ends once', async () => {
    simulator.control.requireApprovals(true)
    const [stop, other] = await drive('Duende', 'La Puerta')
    await begin()
    pick()
    pick()
    await until(() => requests().length === 1)
    simulator.control.decideApprovals('PAUSED')
    await restart()
    expect(isAsked()).toBe(true)
    expect(received(call)).toEqual([])
    simulator.control.decideApprovals('APPROVED')
    await until(isOver(stop))
    expectEnding(stop, other)
    expect(requests()).toMatchObject([{ stop: { id: stop.id }, route: { id: route().id } }])
  })

  it.each<[string, () => void]>([
    ['a manager refuses', () => simulator.control.decideApprovals('DENIED')],
    ['the driver thinks better of it', () => app.send(withdraw)],
    [
      'a manager has refused when the driver goes on without an answer',
      () => {
        simulator.control.decideApprovals('DENIED')
        app.send(proceed)
      },
    ],
  ])('stays open when %s', async (_, decide) => {
    simulator.control.requireApprovals(true)
    const [stop] = await drive('Duende', 'La Puerta')
    await begin()
    pick()
    await until(() => requests().length === 1)
    decide()
    await until(() => !isAsked() && requests()[0]?.status !== 'PENDING')
    // Too late.
    Object.assign(requests()[0] ?? {}, { status: 'APPROVED' })
    app.send(checkApproval(requests()[0]?.id ?? 0))
    await until(isSent)
    expect(received(call)).toEqual([])
    expect(stop.actualDeparture).toBeUndefined()
  })

  it('ends when no manager answers in time, and only once', async () => {
    simulator.control.requireApprovals(true)
    const [stop, other] = await drive('Duende', 'La Puerta')
    await begin()
    pick()
    await until(() => app.read(getRequestApprovalIds).length === 1)
    app.send(proceed, proceed)
    app.send(checkApproval(requests()[0]?.id ?? 0))
    await until(isOver(stop))
    expectEnding(stop, other)
    expect(requests()).toMatchObject([{ status: 'TIMEOUT_APPROVED' }])
  })

  it.each<[string, () => unknown, object]>([
    [
      'a code',
      async () => {
        app.send(updateTokenValidation('000000'), submitToken())
        await until(() => message() === 'requestApproval.invalidToken')
        app.send(updateTokenValidation(simulator.control.readApprovalCode('lucia')), submitToken())
      },
      { status: 'TOKEN_APPROVED' },
    ],
    ['the driver alone, when the time is over', () => app.send(proceed), { status: 'OFFLINE_APPROVED' }],
  ])('is decided without a network by %s', async (_, decide, approval) => {
    simulator.control.requireApprovals(true)
    const [stop, other] = await drive('Duende', 'La Puerta')
    await begin()
    simulator.control.stop()
    pick()
    await restart()
    await until(() => !app.read(isConnected))
    await decide()
    await until(() => app.page() === 'StopListPage')
    simulator.control.start()
    await until(isOver(stop))
    expectEnding(stop, other)
    expect(requests()).toMatchObject([{ ...approval, isOfflineModeActive: true, stop: { id: stop.id } }])
    expect(simulator.diary.map(entry => entry.call).slice(-2)).toEqual([call, 'requestForOfflineApproval'])
  })

  it('is asked for as soon as there is a network', async () => {
    simulator.control.requireApprovals(true)
    const [stop, other] = await drive('Duende', 'La Puerta')
    await begin()
    app.phone.controls.setOnline(false)
    pick()
    app.phone.controls.setOnline(true)
    await until(() => requests().length === 1)
    simulator.control.decideApprovals('APPROVED')
    await until(isOver(stop))
    expectEnding(stop, other)
  })
})

it('who has waited long enough goes on, though the server fails over that', async () => {
  simulator.control.requireApprovals(true)
  const [stop] = await drive('Duende', 'La Puerta')
  await ways.redelivered.begin()
  ways.redelivered.pick()
  await until(() => app.read(getRequestApprovalIds).length === 1)
  simulator.control.refuse('approveTimeoutRequest', { status: 500 })
  app.send(proceed)
  await until(isOver(stop))
  expect(requests()).toMatchObject([{ status: 'PENDING' }, { status: 'OFFLINE_APPROVED' }])
})

it('what a manager decides still counts after a new login', async () => {
  simulator.control.requireApprovals(true)
  const [stop] = await drive('Duende', 'La Puerta')
  await ways.redelivered.begin()
  ways.redelivered.pick()
  await until(() => requests().length === 1)
  await logOut()
  simulator.control.decideApprovals('APPROVED')
  await logIn(app, simulator)
  await until(isOver(stop))
  expect(stop).toMatchObject(ways.redelivered.ended)
})

it('who wants it later keeps nobody from the next load', async () => {
  const [later, next] = await drive('Trébol', 'Rambla Sur')
  const choose = (stop: Stop) =>
    app.send(changeTransportSelection(route().id, stop.transport?.id ?? 0, true), showPage('StopListPage'))
  const names = () => app.read(getPendingStops).map(({ location }) => location?.key)
  choose(later)
  await ways.redelivered.begin()
  ways.redelivered.pick()
  await until(() => later.redelivered && names().length === 1 && isSettled())
  await restart()
  tapMenu('transport-selection')
  expect(app.page()).toBe('TransportSelectionPage')
  choose(next)
  expect(names()).toEqual([later.location?.key, next.location?.key])
  expect(() => tapMenu('transport-selection')).toThrow()
})

it('a stop that the office takes away needs no manager', async () => {
  simulator.control.requireApprovals(true)
  const [stop, other] = await drive('Duende', 'La Puerta')
  ways.canceled.begin()
  ways.canceled.pick()
  await until(() => requests().length === 1)
  simulator.control.removeStop(stop.id)
  app.send(syncRoute())
  await until(() => !isAsked())
  expect(app.page()).toBe('StopListPage')
  expect(other.actualDeparture).toBeUndefined()
  await until(() => requests()[0]?.status === 'CANCELED')
})

it('a stop that the office takes away while the driver says when to come again ends in no way', async () => {
  simulator.control.suggestNextStops(true)
  const [stop] = await drive('Duende', 'La Puerta')
  await until(() => app.read(isForroEnabled))
  await ways.redelivered.begin()
  ways.redelivered.pick()
  await until(() => app.read(rescheduleStopPopupSelectors.isVisible))
  simulator.control.removeStop(stop.id)
  app.send(syncRoute())
  await until(() => app.read(getPendingStops).length === 1)
  app.send(rescheduleStopPopupActions.closePopUp())
  await until(() => app.read(({ route }) => route.endings).length === 0 && isSent())
  expect(simulator.received.filter(({ call }) => call === 'redeliverStop')).toEqual([])
})

it('a second visit that the office takes away at once is gone', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  await until(() => app.read(getPushKey))
  await ways.redelivered.begin()
  ways.redelivered.pick()
  await until(isOver(stop))
  expect(app.read(getPendingStops)).toHaveLength(2)
  simulator.control.removeStop(route().stops.at(-1)?.id ?? 0)
  await until(() => app.read(getPendingStops).length === 1)
})

it('a second visit begins when the customer wants it, with the time of the tap for the first', async () => {
  simulator.control.suggestNextStops(true)
  const [stop] = await drive('Duende', 'La Puerta')
  await until(() => app.read(isForroEnabled))
  await ways.redelivered.begin()
  ways.redelivered.pick()
  const tappedAt = clock.now()
  await until(() => app.read(rescheduleStopPopupSelectors.isVisible))
  await restart()
  clock.ahead += 10 * 60_000
  await until(() => app.read(rescheduleStopPopupSelectors.isVisible))
  app.send(
    rescheduleStopPopupActions.savePopUpData({ rescheduleTimestamp: '16:30:00' }),
    rescheduleStopPopupActions.closePopUp(),
  )
  await until(isOver(stop))
  expect(received('redeliverStop')).toMatchObject([{ body: { suggestedTimeWindowOpen: '16:30:00' } }])
  expect(Date.parse(stop.actualDeparture ?? '') - tappedAt).toBeLessThan(60_000)
})

it('the goods are still to be paid where the office refuses that none were delivered', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  await visit()
  const planned = app.read(getTotalAmountOfSelectedStop)
  deliver()
  await until(isSettled)
  simulator.control.refuse('undeliverStop', { status: 412 })
  app.send(askForEndingReason('UndeliverableReasonSelectionPage'))
  ways.undelivered.pick()
  await until(() => simulator.received.some(({ call, status }) => call === 'undeliverStop' && status === 412))
  await until(() => isSent() && app.read(getPendingStops).some(({ id }) => id === stop.id))
  app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
  await until(() => app.read(getTotalAmountOfSelectedStop) === planned)
})

it('the office hears why nobody signed', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  await visit()
  const [reason] = app.read(getSignatureReasons)
  app.send(
    pushNavigation('SignatureReasonsSelectionPage'),
    signatureReasonsActions.toggleReasonSelection(reason?.id ?? 0),
    signatureReasonsActions.finishItemSelecting(),
  )
  expect(app.page()).toBe('StopArrivalDetailsPage')
  await until(() => stop.signatureReasonCode)
  expect(stop.signatureReasonCode).toMatchObject({ id: reason?.id })
})

describe('several stops', () => {
  const CUSTOMERS = ['Duende', 'La Puerta', 'Palermo', 'Rambla']
  /** In the list: by their names, or all. */
  const cancel = (...names: readonly string[]) => {
    const rows = app
      .read(getPendingStops)
      .filter(({ location }) => names.some(name => location?.description?.includes(name)))
    app.send(rows.map(selectBulkStop))
    tapMenu(names.length > 0 ? 'cancel-selected-stops' : 'cancel-all-stops')
    app.send(askForEndingReason('CanceledReasonSelectionPage'))
    ways.canceled.pick()
  }
  const canceled = () =>
    route()
      .stops.filter(stop => stop.canceled)
      .map(({ location }) => CUSTOMERS.findIndex(name => location?.description.includes(name)))

  it('are canceled together', async () => {
    await drive(...CUSTOMERS)
    cancel('Duende', 'Palermo')
    await until(() => canceled().length > 0)
    expect(canceled().toSorted()).toEqual([0, 2])
    expect(app.read(hasBulkStopSelection)).toBe(false)
    cancel()
    await until(() => canceled().length === 4 && isSent())
    expect(received('cancelStop')).toHaveLength(2)
  })

  it('are decided one by one', async () => {
    simulator.control.requireApprovals(true)
    Object.assign(simulator.data.approvalConfiguration, { enableReasonsToCancelAStop: false })
    await drive(...CUSTOMERS)
    cancel('Duende', 'Palermo', 'Rambla')
    await until(() => requests().length === 3)
    const [first, second, third] = requests()
    simulator.control.decideApprovals('APPROVED', third?.id)
    await until(() => canceled().length === 1)
    await restart()
    simulator.control.decideApprovals('DENIED', first?.id)
    simulator.control.decideApprovals('APPROVED', second?.id)
    await until(() => !isAsked() && isSent())
    const ids = [second, third].map(request => request?.stop?.id)
    expect(
      route()
        .stops.filter(stop => stop.canceled)
        .map(({ id }) => id)
        .toSorted(),
    ).toEqual(ids.toSorted())
    expect(app.page()).toBe('StopListPage')
  })

  it('are allowed together by one code', async () => {
    simulator.control.requireApprovals(true)
    Object.assign(simulator.data.approvalConfiguration, { enableReasonsToCancelAStop: false })
    await drive(...CUSTOMERS)
    app.phone.controls.setOnline(false)
    cancel('Duende', 'Palermo', 'Rambla')
    app.send(updateTokenValidation(simulator.control.readApprovalCode('lucia')), submitToken())
    await until(() => !isAsked())
    app.phone.controls.setOnline(true)
    await until(() => canceled().length === 3 && isSent())
    expect(requests().map(({ status }) => status)).toEqual(Array(3).fill('TOKEN_APPROVED'))
  })

  it('are one question when they are all that is left', async () => {
    simulator.control.requireApprovals(true)
    await drive(...CUSTOMERS)
    cancel()
    await until(() => requests().length === 1)
    expect(requests()).toMatchObject([{ action: 'CANCEL_ALL_STOPS' }])
    expect(requests()[0]).not.toHaveProperty('stop')
    simulator.control.decideApprovals('APPROVED')
    await until(() => canceled().length === 4)
    expect(received('cancelStop')).toHaveLength(1)
  })
})

it('a second visit begins with nothing done: all is owed again, and nothing sold', async () => {
  const [stop] = await drive('Duende')
  await arriveAndLook()
  const planned = app.read(getTotalAmountOfSelectedStop)
  app.send(deliveryDetailActions.removeItem(rowOf(linesOf(stop)[0]), app.read(getDeliveryReasonCodes)[0]?.id))
  deliver()
  await until(() => isSent() && app.read(getTotalAmountOfSelectedStop) < planned)
  await openNewOrder()
  typeWater(2)
  app.send(confirmOrder)
  await until(() => isSent() && app.page() !== 'AddOrderPage')
  app.send(askForEndingReason('RedeliveryReasonSelectionPage'))
  ways.redelivered.pick()
  await until(isOver(stop))
  expect(app.read(getTotalAmount)).toBe(0)
  app.send(({ state }) => getPendingStops(state).map(selectStop))
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(planned + 800)
})

it('what is sold on a second visit belongs to it, also where orders have no keys', async () => {
  await drive('Duende')
  app.send(setFeatureToggles({ orderWithKey: false }))
  await ways.redelivered.begin()
  ways.redelivered.pick()
  await until(() => app.page() === 'StopListPage' && isSent())
  await arriveAndLook()
  await openNewOrder()
  typeWater(1)
  app.send(confirmOrder)
  await until(() =>
    route()
      .stops.at(-1)
      ?.orders.some(({ newOrder }) => newOrder),
  )
})

it('a manager is asked about a second visit once the server knows it', async () => {
  simulator.control.requireApprovals(true)
  Object.assign(simulator.data.approvalConfiguration, { enableReasonsToRedelivery: false })
  await drive('Duende')
  app.phone.controls.setOnline(false)
  await ways.redelivered.begin()
  ways.redelivered.pick()
  ways.canceled.begin()
  ways.canceled.pick()
  app.phone.controls.setOnline(true)
  await until(() => requests().length === 1)
  const [, again] = route().stops
  expect(requests()).toMatchObject([{ stop: { id: again?.id } }])
  simulator.control.decideApprovals('APPROVED')
  await until(() => again?.canceled)
})

/** By mail to the customer. */
function mailCredit() {
  const [credit] = app.read(generateInvoiceBill)
  if (!credit) throw new Error('No credit note')
  app.send(setDocumentForPrinting(credit.data), setActualLocationEmail('ana@duende.example'))
  app.send(prepareInvoiceEmailToSend())
}
/** With one card, whatever was paid before. */
function payAll() {
  app.send(openPayments())
  app.send(({ state }) =>
    getOrderPayments(state)
      .slice(0, 1)
      .map(payment => changeAmount(payment, getAmountToPayOfSelectedStop(state))),
  )
  app.send(registerPayments)
}

describe('stops that are served together', () => {
  const CUSTOMERS = ['Duende', 'La Puerta', 'Palermo', 'Rambla']
  const begin = async () => {
    await drive(...CUSTOMERS)
    app.send(({ state }) => getPendingStops(state).slice(0, 3).map(selectBulkStop), prepareGroup)
    expect(app.page()).toBe('BulkArrivalPage')
    return app.read(getBulkArriveStops).map(({ id }) => {
      const stop = route().stops.find(known => known.id === id)
      if (!stop) throw new Error(`No stop ${id}`)
      return stop
    }) as [Stop, Stop, Stop]
  }
  /** From the group's page. */
  const open = (stop: Stop) =>
    app.send(({ state }) => [
      pushNavigation('StopArrivalDetailsPage'),
      getBulkArriveStops(state)
        .filter(({ id }) => id === stop.id)
        .map(selectStop),
    ])
  /** What was delivered of each line, as the phone and the office have it. */
  const quantities = (stop: Stop) => {
    const lines = linesOf(stop)
    const known = app.read(getRawLineItems)
    const counts = lines.map(({ actualSize1 = 0 }) => actualSize1)
    expect(lines.map(({ id }) => known[id]?.actualSize1 ?? 0)).toEqual(counts)
    return counts
  }
  const count = async (stop: Stop, quantity1: number) => {
    open(stop)
    app.send(pushNavigation('StopArrivalItemDetailsPage'), deliveryDetailActions.startItemChecking())
    await until(() =>
      app.read(deliveryDetailSelectors.getItems).some(({ entity }) => entity.id === linesOf(stop)[0]?.id),
    )
    edit(linesOf(stop)[0], { quantity1, reason1: 1 })
  }
  const calls = () => simulator.diary.map(({ call }) => call).filter(call => !call.includes('Geolocation'))

  it('end together, though the app dies and there is no network', async () => {
    const stops = await begin()
    await until(isSent)
    simulator.control.stop()
    clock.ahead += 60_000
    app.send(arriveWithGroup)
    await restart()
    expect(app.page()).toBe('BulkArrivalPage')
    clock.ahead += 60_000
    app.send(prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage')
    expect(app.read(getPendingStops)).toHaveLength(1)
    simulator.control.start()
    await until(() => stops.every(stop => stop.actualDeparture) && isSent())
    expect(calls().filter(call => call.endsWith('BulkArrive'))).toEqual([
      'prepareBulkArrive',
      'finishBulkArrive',
    ])
    for (const stop of stops)
      expect(quantities(stop)).toEqual(linesOf(stop).map(({ plannedSize1 = 0 }) => plannedSize1))
  })

  it('end also when the office has taken one of them away before it heard so', async () => {
    const [gone, ...others] = await begin()
    app.send(arriveWithGroup)
    await until(isSent)
    simulator.control.stop()
    app.send(prepareFinishBulkArrive())
    simulator.control.removeStop(gone.id)
    simulator.control.start()
    await until(() => others.every(stop => stop.actualDeparture) && isSent())
    expect(app.read(getPendingStops)).toHaveLength(1)
  })

  it('keep what another app has said of one of them', async () => {
    const [delivered] = await begin()
    app.send(arriveWithGroup)
    open(delivered)
    await until(() => app.read(getSelectedStop).actualSize1)
    const [order] = delivered.orders
    const lineItems = [{ lineItemID: order?.lineItems[0]?.lineItemID, actualSize1: 2 }]
    say({
      action: 'vl.driver.deliverOrder',
      stopKey: delivered.key,
      orders: JSON.stringify([{ number: order?.number, lineItems }]),
    })
    await until(() => received('sendOrderList').length > 0)
    app.send(showPage('BulkArrivalPage'), prepareFinishBulkArrive())
    await until(() => delivered.actualDeparture && isSent())
    expect(quantities(delivered)[0]).toBe(2)
    expect(app.read(getRawStops)[delivered.id]?.actualSize1).toBe(delivered.actualSize1)
  })

  it('keep what the driver said of each of them', async () => {
    const [delivered, counted, left] = await begin()
    app.send(arriveWithGroup)
    await count(delivered, 1)
    deliver()
    await count(counted, 1)
    const crate = { id: route().consignedSkus[0]?.sku.id ?? 0 }
    app.send(
      createNewConsignedSkus(counted.id, {
        [crate.id]: { id: crate.id, sku: crate, actualSize1: 3, dateConsigned: new Date().toISOString() },
      }),
    )
    await count(left, 1)
    leave()
    await until(() => app.page() === 'BulkArrivalPage')
    await until(() => left.actualDeparture)
    const { actualArrival, actualDeparture } = left
    clock.ahead += 60_000
    app.send(prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage')
    await until(() => delivered.actualDeparture && isSent())
    for (const stop of [delivered, counted, left]) expect(quantities(stop)[0]).toBe(1)
    expect(app.read(getRawStops)[left.id]).toMatchObject({ actualArrival, actualDeparture })
    expect(received('arriveStop')).toHaveLength(1)
    // What was lent at a stop that nobody left by itself.
    expect(received('addConsignedSku').map(({ body }) => body)).toMatchObject([
      { location: { id: counted.location?.id } },
    ])
  })

  it.each<[string, () => unknown]>([
    ['the office changes the route', () => simulator.control.addStop()],
    [
      'a new login',
      async () => {
        await logOut()
        await logIn(app, simulator)
      },
    ],
  ])('keep what was counted before and after %s', async (_, reloadRoute) => {
    const [left, before, after] = await begin()
    app.send(arriveWithGroup)
    open(left)
    leave()
    await until(() => app.page() === 'BulkArrivalPage')
    await count(before, 2)
    deliver()
    await until(isSettled)
    const { lastSyncDate } = app.read(({ route }) => route.entities)
    await reloadRoute()
    await until(() => app.read(({ route }) => route.entities.lastSyncDate) !== lastSyncDate)
    await count(after, 2)
    deliver()
    app.send(showPage('BulkArrivalPage'), prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage' && isSent())
    for (const stop of [before, after]) expect(quantities(stop)[0]).toBe(2)
    expect(quantities(left)).toEqual(linesOf(left).map(({ plannedSize1 = 0 }) => plannedSize1))
  })

  it.each<[string, boolean, (stop: Stop) => unknown, () => void]>([
    [
      'paper',
      true,
      async stop => {
        app.send(deliveryDetailActions.startItemChecking())
        await until(hasRows)
        edit(linesOf(stop)[0], { quantity1: 6 })
      },
      mailCredit,
    ],
    [
      'money',
      false,
      async () => {
        payAll()
        await openNewOrder()
        typeWater(2)
        app.send(({ state }) => setCurrentPaymentMethodId(getOrderPayments(state)[0]?.paymentMethod?.id))
        app.send(confirmOrder)
      },
      payAll,
    ],
  ])('wait for the %s that one customer has still to get or to give', async (_, isPaper, record, settle) => {
    simulator.control.configure({ allowDocumentsByDriver: isPaper })
    const [stop, ...others] = await begin()
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    app.send(arriveWithGroup)
    open(stop)
    await until(() => app.read(getSelectedStop).actualSize1)
    await record(stop)
    app.send(showPage('BulkArrivalPage'), prepareFinishBulkArrive())
    await until(() => app.page() === 'StopArrivalDetailsPage')
    expect(app.read(pendingPrintStopPopupSelectors.isVisible)).toBe(isPaper)
    expect(app.read(getSelectedStop).id).toBe(stop.id)
    app.send(pendingPrintStopPopupActions.closePopUp())
    settle()
    app.send(showPage('BulkArrivalPage'), prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage' && isSent())
    // What was said of it holds, though the office heard of it at the first try.
    expect(linesOf(stop)[0]?.actualSize1).toBe(isPaper ? 6 : 8)
    for (const other of others)
      expect(quantities(other)).toEqual(linesOf(other).map(({ plannedSize1 = 0 }) => plannedSize1))
  })

  it('wait for the number of a check, also of a customer of whom nothing was said', async () => {
    const check = simulator.data.paymentMethods.find(({ key }) => key === 'CHECK')
    for (const { location, orders } of route().stops) {
      if (location?.description.includes('La Puerta')) for (const order of orders) order.paymentMethod = check
    }
    const [, stop] = await begin()
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    app.send(arriveWithGroup, prepareFinishBulkArrive())
    await until(() => app.page() === 'StopArrivalDetailsPage')
    expect([app.read(getSelectedStop).id, app.read(getPendingActions)]).toEqual([
      stop.id,
      { registerCheck: false },
    ])
    app.send(openPayments())
    app.send(({ state }) => savePayment({ ...getOrderPayments(state)[0], documentKey: '4711' }))
    app.send(registerPayments, showPage('BulkArrivalPage'), prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage' && isSent())
    expect(stop.orders.map(({ orderPayments }) => orderPayments)).toMatchObject([[{ documentKey: '4711' }]])
  })

  it('wait for a delivery note, also for a customer of whom nothing was said', async () => {
    simulator.control.configure({ allowDocumentsByDriver: true })
    const puerta = route().stops.find(({ location }) => location?.description.includes('La Puerta'))
    const rules = simulator.data.lookups.BillingAppliedRule as { filter: string }[]
    const note = { filter: `order.number === '${puerta?.orders[0]?.number}'`, consolidation: 'DEBIT' }
    Object.assign(rules.find(({ filter }) => filter.includes('isCancelled')) ?? {}, note)
    await begin()
    await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
    app.send(arriveWithGroup, prepareFinishBulkArrive())
    await until(() => app.read(pendingPrintStopPopupSelectors.isVisible))
    expect(app.read(getSelectedStop).id).toBe(puerta?.id)
    app.send(pendingPrintStopPopupActions.closePopUp())
    mailCredit()
    app.send(showPage('BulkArrivalPage'), prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage' && isSent())
  })

  it('end with the last one, however each of them ended', async () => {
    simulator.control.configure({ stopAskDelayGreaterThan: 1 })
    const [first, second, third] = await begin()
    await until(() => app.read(getStopDelayTypes).length > 0)
    clock.ahead += 24 * 60 * 60_000
    app.send(arriveWithGroup)
    for (const [stop, way] of [
      [first, ways.undelivered],
      [second, ways.redelivered],
    ] as const) {
      open(stop)
      tapMenu(way === ways.undelivered ? 'undeliver' : 'redeliver')
      way.pick()
      // Why it was late: asked of each, and before the next one.
      await until(() => app.page() === 'StopDelayReasonSelectionPage')
      app.send(({ state }) => [
        stopDelayReasonsActions.toggleReasonSelection(getStopDelayTypes(state)[0]?.id ?? 0),
        stopDelayReasonsActions.finishItemSelecting(),
      ])
      await until(() => app.page() === 'BulkArrivalPage')
    }
    open(third)
    leave()
    await until(() => app.page() === 'StopDelayReasonSelectionPage')
    // What the app dies over is sent again.
    await until(isSent)
    await restart()
    app.send(({ state }) => [
      stopDelayReasonsActions.toggleReasonSelection(getStopDelayTypes(state)[0]?.id ?? 0),
      stopDelayReasonsActions.finishItemSelecting(),
    ])
    await until(() => app.page() === 'StopListPage')
    await until(isSent)
    expect([first, second, third]).toMatchObject([{ returned: true }, { redelivered: true }, {}])
    expect(received('finishBulkArrive')).toHaveLength(1)
    expect(received('sendRouteDelay').map(({ body }) => body)).toMatchObject(
      [first, second, third].map(({ id }) => ({ stop: { id } })),
    )
    expect(third.actualDeparture).toBeDefined()
  })

  it('are asked why they were late after a survey on the arrival', async () => {
    simulator.control.configure({ stopAskDelayGreaterThan: 1 })
    simulator.control.releaseSurveys(true, ['ARRIVE_STOP'])
    const [stop] = await begin()
    await until(() => app.read(getStopDelayTypes).length > 0 && app.read(getSurveyTriggers).length > 0)
    clock.ahead += 24 * 60 * 60_000
    app.send(arriveWithGroup)
    open(stop)
    leave()
    await until(() => app.page() === 'SurveyPage')
    app.send(leaveSurvey)
    await until(() => app.page() === 'StopDelayReasonSelectionPage')
  })

  it('stay together when one that was left is visited once more', async () => {
    const [stop] = await begin()
    app.send(arriveWithGroup)
    open(stop)
    leave()
    await until(() => app.page() === 'BulkArrivalPage' && isSent())
    open(stop)
    app.send(clone)
    await until(() => app.read(getPendingStops).length === 4)
    expect([app.page(), app.read(getSelectedStop).id]).toEqual(['BulkArrivalPage', undefined])
  })

  it('hold nobody else at a customer', async () => {
    await begin()
    app.send(arriveWithGroup)
    await until(isSent)
    await changeDriver()
    await loadOtherRoute()
    expect([app.read(getStartTimeBulkArrive), app.read(getArriveAllDate)]).toEqual([undefined, undefined])
    await until(() => app.read(getPushKey))
    simulator.control.completeRoute(app.read(getActiveRouteId))
    await until(() => app.page() === 'RouteLoadPage')
  })

  it('leave nothing behind when the office takes them all away', async () => {
    const stops = await begin()
    app.send(arriveWithGroup)
    for (const { id } of stops) simulator.control.removeStop(id)
    await until(() => app.read(getBulkArriveStops).length === 0)
    app.send(prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage')
    expect(app.read(getArriveAllDate)).toBeUndefined()
  })

  it('are left by the driver, also when the office completes the route meanwhile', async () => {
    await begin()
    app.send(arriveWithGroup)
    await until(isSent)
    simulator.control.completeRoute()
    await until(() => app.read(getActiveRouteStatus) === 'COMPLETED')
    expect(app.page()).toBe('BulkArrivalPage')
    app.send(prepareFinishBulkArrive())
    await until(() => app.page() === 'RouteLoadPage')
  })

  it('can be taken apart before the arrival', async () => {
    const stops = await begin()
    app.send(cancelGroup)
    await until(isSent)
    expect(app.page()).toBe('StopListPage')
    expect(app.read(getPendingStops)).toHaveLength(4)
    expect(stops.map(stop => [stop.bulkArriveGroup, stop.actualSequenceNum])).toEqual(
      stops.map(() => [undefined, undefined]),
    )
  })
})
