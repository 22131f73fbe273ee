import { expect, it } from 'vitest'
import { hasPendingRequests } from '../src/calls/connectivity/selectors'
import { submitLocation } from '../src/places/newLocation'
import {
  changeDeliveryDays,
  changeLocationDescription,
  changeLocationTypeSelection,
  changeOrganizationSelection,
  selectBulkStop,
} from '../src/route/actions'
import { getErrors, getLocationDescription, getLocationKey, getPendingStops } from '../src/route/selectors'
import { popNavigation, pushNavigation } from '../src/ui/actions'
import { prepareGroup } from '../src/workflow/bulkArrival'
import { app, logIn, simulator, startEachTestAnew, until } from './driverApp'
import { arriveAndLook, drive } from './visit'

startEachTestAnew()

it('records a new location once it has what it needs, and is ready for the next one', async () => {
  await logIn(app, simulator)
  app.send(
    pushNavigation('AddLocationPage'),
    changeLocationDescription('Kiosk at the bridge'),
    submitLocation,
  )
  expect(app.read(getErrors)).toEqual({ organization: true, locationType: true })

  const key = app.read(getLocationKey)
  const [organization] = simulator.data.lookups.Organization ?? []
  const [locationType] = simulator.data.lookups.LocationType ?? []
  app.send(
    changeOrganizationSelection({ value: organization?.id }),
    changeLocationTypeSelection({ value: locationType?.id }),
    changeDeliveryDays('F', true),
    changeDeliveryDays('M', true),
    submitLocation,
  )
  // The truck hasn't left yet: there's no list of stops to go on with.
  await until(() => app.page() === 'RouteLoadPage')
  expect(simulator.data.locations.find(each => each.key === key)).toMatchObject({
    description: 'Kiosk at the bridge',
    deliveryDays: 'F,M',
    organization: { id: organization?.id },
  })
  expect(app.read(getLocationDescription)).toBe('')
  expect(app.read(getLocationKey)).not.toBe(key)
  expect(app.read(getLocationKey)).toBeTruthy()
})

const record = () => [
  changeOrganizationSelection({ value: simulator.data.lookups.Organization?.[0]?.id }),
  changeLocationTypeSelection({ value: simulator.data.lookups.LocationType?.[0]?.id }),
  submitLocation,
]

it.each<[string, () => unknown]>([
  ['stop', arriveAndLook],
  ['group of stops', () => app.send(({ state }) => getPendingStops(state).map(selectBulkStop), prepareGroup)],
])('goes back to the %s at which the location was recorded', async (_, open) => {
  await drive('Duende', 'La Puerta')
  await open()
  const pages = app.pages()
  app.send(pushNavigation('AddLocationPage'), ...record())
  await until(() => app.page() !== 'AddLocationPage')
  expect(app.pages()).toBe(pages)
})

it('leaves the driver alone who has gone on before the answer', async () => {
  await logIn(app, simulator)
  simulator.control.delay('addLocation', 100)
  app.send(pushNavigation('AddLocationPage'), ...record())
  app.send(popNavigation(), pushNavigation('AddLocationPage'), changeLocationDescription('The next one'))
  await until(() => !app.read(hasPendingRequests))
  expect([app.page(), app.read(getLocationDescription)]).toEqual(['AddLocationPage', 'The next one'])
})
