import { expect, it } from 'vitest'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { hasPendingRequests, isConnected, isPending } from '../src/calls/connectivity/selectors'
import { pushItem } from '../src/calls/queue/actions'
import { getDeliveryReasonCodes } from '../src/configuration/selectors'
import { FETCH_EQUIPMENT } from '../src/equipment/actions'
import { getActiveEquipmentId } from '../src/equipment/selectors'
import { registerPayments } from '../src/payments/changePayments'
import { submitLocation } from '../src/places/newLocation'
import { getPushKey } from '../src/plugins/pushNotification/selectors'
import {
  ARRIVE_STOP,
  announceAddStop,
  announceCloneStop,
  changeLocationDescription,
  changeLocationTypeSelection,
  changeOrganizationSelection,
  selectStop,
  toggleStopTypeSelection,
  updateStopSearch,
} from '../src/route/actions'
import {
  getActiveRouteId,
  getAllLocationsFromQuery,
  getAllLocationsOffline,
  getAllStopTypes,
  getPaymentMethodBySelectedLocation,
  getPendingStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopLocation,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
  isAddingStop,
} from '../src/route/selectors'
import { announceTrailview } from '../src/routeView/actions'
import { openPayments } from '../src/stopService/items/registeredPayments'
import {
  bulkStopCancellationPopupActions,
  forroPopupActions,
  pushNavigation,
  rescheduleStopPopupActions,
  showPage,
} from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import {
  bulkStopCancellationPopupSelectors,
  forroPopupSelectors,
  rescheduleStopPopupSelectors,
} from '../src/ui/selectors'
import { addStopAt, openAddStopPage } from '../src/workflow/newStop/addStop'
import { app, logIn, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { arriveAndLook, deliver, drive, edit, isSent, leave, linesOf, received } from './visit'

startEachTestAnew()

/** Chooses the place, and the first kind of stop. */
async function addStop(locationId: number) {
  app.send(addStopAt(locationId))
  await until(() => app.page() === 'StopTypeSelectionPage')
  const [type] = Object.values(app.read(getAllStopTypes))
  app.send(toggleStopTypeSelection(type?.id ?? 0), announceAddStop())
}

it('builds a route on the go, also at a place that was recorded just before', async () => {
  await logIn(app, simulator)
  app.send(requestApiCall('fetchEquipment', { equipmentKey: 'VAN-1' }, FETCH_EQUIPMENT))
  await until(() => app.read(getActiveEquipmentId))
  app.send(announceTrailview())
  await until(() => app.page() === 'StopListPage')

  app.send(
    pushNavigation('AddLocationPage'),
    changeLocationDescription('Kiosk at the bridge'),
    changeOrganizationSelection({ value: simulator.data.lookups.Organization?.[0]?.id }),
    changeLocationTypeSelection({ value: simulator.data.lookups.LocationType?.[0]?.id }),
    submitLocation,
  )
  await until(() => app.page() === 'StopListPage')
  app.send(openAddStopPage, updateStopSearch('kiosk at', { latitude: -34.9, longitude: -56.2 }))
  const findKiosk = () =>
    app.read(getAllLocationsFromQuery).find(place => place.description?.startsWith('Kiosk at'))
  await until(findKiosk)
  await until(() => Object.keys(app.read(getAllStopTypes)).length > 1)

  // The answer is lost: the driver tries again, and there's one stop all the same.
  simulator.control.loseAnswer('addStop')
  await addStop(findKiosk()?.id ?? 0)
  await until(() => !app.read(isAddingStop) && app.read(getNotification))
  app.send(announceAddStop())
  await until(() => app.page() === 'StopArrivalDetailsPage')
  const [stop, ...others] = simulator.data.routes.at(-1)?.stops ?? []
  expect(others).toEqual([])
  expect(app.read(getSelectedStop)).toMatchObject({
    key: stop?.key,
    location: { description: 'Kiosk at the bridge' },
  })
})

/** Without a network. The stop is open then. */
async function addStopOffline() {
  simulator.control.configure({ downloadLocationOffline: true })
  await drive('Ancla')
  await until(() => Object.keys(app.read(getAllLocationsOffline)).length > 0)
  app.send(openAddStopPage)
  await until(() => Object.keys(app.read(getAllStopTypes)).length > 1)
  app.phone.controls.setOnline(false)
  await until(() => !app.read(isConnected))
  const place = app.read(getAllLocationsFromQuery).at(-1)
  await addStop(place?.id ?? 0)
  await until(() => app.pages().endsWith('StopListPage > StopArrivalDetailsPage'))
  const [key] = app.read(getSelectedStopKeys)
  expect(app.read(getPendingStops).at(-1)?.key).toBe(key)
  expect(app.read(getSelectedStop).location?.id).toBe(place?.id)
  return key
}

it('sells on the terms of the customer who was added without a network', async () => {
  const [cash] = simulator.data.paymentMethods
  const terms = { appliedTax: 10, creditLimit: 500, taxID: '2100' }
  for (const place of simulator.data.locations)
    Object.assign(place, { ...terms, locationPaymentMethods: [{ id: 1, paymentMethod: cash }] })
  await addStopOffline()
  expect(app.read(getSelectedStopLocation)).toMatchObject(terms)
  expect(app.read(getPaymentMethodBySelectedLocation).map(({ key }) => key)).toEqual(['CASH'])
})

it('forgets a stop that was added without a network if the office refuses it', async () => {
  const key = await addStopOffline()
  simulator.control.refuse('addStop', { status: 400 })
  app.phone.controls.setOnline(true)
  await until(() => isSent() && !app.read(getPendingStops).some(stop => stop.key === key), 15_000)
  expect(app.read(getPendingStops)).toHaveLength(1)
})

it('serves a stop that was added without a network before the server knows it', async () => {
  const key = await addStopOffline()
  app.send(({ state, now: actualArrival }) =>
    pushItem(
      'arriveStop',
      { routeId: getActiveRouteId(state) ?? 0, stopKeys: [key ?? ''], actualArrival },
      ARRIVE_STOP,
    ),
  )
  leave()
  await until(() => app.page() === 'StopListPage')
  app.phone.controls.setOnline(true)
  await until(isSent, 15_000)
  expect(received('addStop', 'arriveStop', 'departStop').map(({ call }) => call)).toEqual([
    'addStop',
    'arriveStop',
    'departStop',
  ])
  expect(route().stops.filter(stop => stop.key === key)).toMatchObject([
    { actualDeparture: expect.any(String) },
  ])
})

it('brings a stop that the phone could not make itself as soon as the office has it', async () => {
  simulator.control.configure({ downloadLocationOffline: false })
  await drive('Ancla')
  app.send(openAddStopPage)
  await until(() => app.read(getAllLocationsFromQuery).length > 0 && !app.read(hasPendingRequests))
  app.phone.controls.setOnline(false)
  await until(() => !app.read(isConnected))
  await addStop(app.read(getAllLocationsFromQuery)[0]?.id ?? 0)
  await until(() => app.page() === 'StopListPage')
  expect(app.read(getPendingStops)).toHaveLength(1)
  app.phone.controls.setOnline(true)
  await until(() => app.read(getPendingStops).length === 2)
  expect(app.read(getPendingStops).at(-1)?.key).toBe(route().stops.at(-1)?.key)
})

it.each(['addStop', 'cloneStop'] as const)('brings a new stop whose answer was lost (%s)', async call => {
  const [stop] = await drive('Ancla')
  await arriveAndLook()
  deliver()
  leave()
  await until(() => isSent() && app.page() === 'StopListPage')
  simulator.control.loseAnswer(call)
  if (call === 'cloneStop') app.send(selectStop(stop), announceCloneStop([stop.key]))
  else {
    app.send(openAddStopPage)
    await until(() => app.read(getAllLocationsFromQuery).length > 0 && !app.read(hasPendingRequests))
    await addStop(app.read(getAllLocationsFromQuery)[0]?.id ?? 0)
  }
  await until(() => received(call).length > 0 && !app.read(isConnected))
  app.send(showPage('StopListPage'))
  await until(() => app.read(getPendingStops).length > 0)
  expect(app.read(getPendingStops).map(({ key }) => key)).toEqual([route().stops.at(-1)?.key])
})

it('serves the same customer again: all goods, and nothing of the first visit', async () => {
  const [stop] = await drive('Ancla')
  const [first] = linesOf(stop)
  await arriveAndLook()
  const planned = app.read(getTotalAmountOfSelectedStop)
  const { location } = app.read(getSelectedStop)
  edit(first, { quantity1: 1, reason1: app.read(getDeliveryReasonCodes)[0]?.id })
  deliver()
  await until(isSent)
  expect(app.read(getTotalAmountOfSelectedStop)).toBeLessThan(planned)
  app.send(openPayments(), registerPayments)
  leave()
  await until(() => isSent() && app.page() === 'StopListPage')

  // The answer is lost, and the driver asks again.
  simulator.control.loseAnswer('cloneStop')
  app.send(selectStop(stop), announceCloneStop([stop.key]))
  await until(() => app.read(getNotification) && !app.read(hasPendingRequests))
  app.send(announceCloneStop([stop.key]))
  await until(() => app.pages().endsWith('StopListPage > StopArrivalDetailsPage'))
  expect(route().stops.map(({ key }) => key)).toEqual([stop.key, app.read(getSelectedStop).key])
  expect(app.read(getSelectedStop).location).toEqual(location)

  await arriveAndLook()
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(planned)
  deliver()
  leave()
  await until(() => isSent() && app.page() === 'StopListPage')
  expect(route().stops.at(-1)).toMatchObject({ actualDeparture: expect.any(String) })
  expect(app.read(getTotalAmount)).toBe(planned)
})

it('makes the second visit only once the office knows the first one', async () => {
  const [stop] = await drive('Ancla', 'Duende')
  const [first] = linesOf(stop)
  await arriveAndLook()
  edit(first, { quantity1: 1, reason1: app.read(getDeliveryReasonCodes)[0]?.id })
  await until(isSent)
  simulator.control.stop()
  deliver()
  leave()
  await until(() => app.page() === 'StopListPage')
  const openAndClone = () =>
    app.send(selectStop(stop), pushNavigation('StopArrivalDetailsPage'), announceCloneStop([stop.key]))
  openAndClone()
  await until(() => JSON.stringify([app.read(getNotification)]).includes('queue.sync.failed'))

  simulator.control.start()
  simulator.control.delay('cloneStop', 100)
  openAndClone()
  await until(() => app.read(state => isPending(state, 'cloneStop')))
  app.send(announceCloneStop([stop.key]))
  // The driver doesn't wait for the answer.
  await arriveAndLook()
  const customer = app.read(getSelectedStop).key
  await until(() => app.read(getPendingStops).some(({ key }) => key.startsWith('clone-')))
  expect([app.read(getSelectedStop).key, app.page()]).toEqual([customer, 'StopArrivalItemDetailsPage'])
  await until(() => isSent() && !app.read(hasPendingRequests))
  const clones = route().stops.filter(({ key }) => key.startsWith('clone-'))
  expect(received('cloneStop')).toHaveLength(1)
  expect(clones.flatMap(linesOf).filter(({ actualSize1 }) => actualSize1)).toEqual([])
})

it('asks for the time of a new stop only while somebody waits for the answer', async () => {
  simulator.control.suggestNextStops(true)
  await drive('Ancla', 'Duende')
  app.send(openAddStopPage)
  await until(() => app.read(getAllLocationsFromQuery).length > 0 && !app.read(hasPendingRequests))
  await addStop(app.read(getAllLocationsFromQuery)[0]?.id ?? 0)
  const isAsked = () => app.read(rescheduleStopPopupSelectors.isVisible)
  expect(isAsked()).toBe(true)
  await app.services.saved()
  await startApp()
  expect([isAsked(), app.page()]).toEqual([false, 'StopTypeSelectionPage'])
  app.send(announceAddStop())
  app.send(rescheduleStopPopupActions.closePopUp())
  await until(() => app.page() === 'StopArrivalDetailsPage')
})

it('asks nothing more about a route that the office completes, and adds no stop to it', async () => {
  simulator.control.suggestNextStops(true)
  await drive('Ancla', 'Duende')
  await until(() => app.read(getPushKey))
  app.send(openAddStopPage)
  await until(() => app.read(getAllLocationsFromQuery).length > 0 && !app.read(hasPendingRequests))
  await addStop(app.read(getAllLocationsFromQuery)[0]?.id ?? 0)
  app.send(forroPopupActions.showPopUp(), bulkStopCancellationPopupActions.showPopUp())
  const asked = () =>
    [rescheduleStopPopupSelectors, forroPopupSelectors, bulkStopCancellationPopupSelectors].map(
      ({ isVisible }) => app.read(isVisible),
    )
  expect(asked()).toEqual([true, true, true])
  simulator.control.completeRoute()
  await until(() => app.page() === 'RouteLoadPage' && app.read(getActiveRouteId) === undefined)
  expect(asked()).toEqual([false, false, false])
  await until(() => !app.read(hasPendingRequests))
  expect(simulator.requests.filter(({ call }) => call === 'addStop')).toEqual([])
})
