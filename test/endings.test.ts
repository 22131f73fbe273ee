import { describe, expect, it } from 'vitest'
import type { CallName } from '../simulator/operations'
import type { Stop } from '../simulator/records'
import { getMenuButtons } from '../src/app/menus/menuButtons'
import { isConnected } from '../src/calls/connectivity/selectors'
import {
  canceledReasonsActions,
  redeliveryReasonsActions,
  undeliverableReasonsActions,
} from '../src/configuration/actions'
import { checkApproval, selectBulkStop, selectStop, updateTokenValidation } from '../src/route/actions'
import {
  getPendingStops,
  getRequestApprovalIds,
  hasBulkStopSelection,
  isWaitingForApproval,
} from '../src/route/selectors'
import { enterCode, proceed, withdraw } from '../src/stopService/endings/approval'
import { askForReason } from '../src/stopService/endings/reasons'
import { popNavigation, pushNavigation } from '../src/ui/actions'
import { app, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { arriveAndLook, drive, isSent, received } from './visit'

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

const reasonId = (list: 'CancelCode' | 'UndeliverableCode', key: string) => {
  const reasons = simulator.data.lookups[list] as readonly { readonly id: number; readonly key: string }[]
  return reasons.find(reason => reason.key === key)?.id ?? 0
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

  it.each<[string, () => void, object]>([
    [
      'a code',
      () => {
        app.send(updateTokenValidation('000000'), enterCode)
        expect(isAsked()).toBe(true)
        app.send(updateTokenValidation(simulator.control.readApprovalCode('lucia')), enterCode)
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
    decide()
    expect(isAsked()).toBe(false)
    expect(app.page()).toBe('StopListPage')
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

describe('several stops', () => {
  const CUSTOMERS = ['Duende', 'La Puerta', 'Palermo', 'Rambla']
  /** In the list: by their names, or all. */
  const cancel = (...names: readonly string[]) => {
    const rows = app
      .read(getPendingStops)
      .filter(({ location }) => names.some(name => location?.description?.includes(name)))
    app.send(rows.map(selectBulkStop))
    tapMenu(names.length > 0 ? 'cancel-selected-stops' : 'cancel-all-stops')
    app.send(askForReason('CanceledReasonSelectionPage'))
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
