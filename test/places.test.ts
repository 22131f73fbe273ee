import { expect, it } from 'vitest'
import { submitLocation } from '../src/places/newLocation'
import {
  changeDeliveryDays,
  changeLocationDescription,
  changeLocationTypeSelection,
  changeOrganizationSelection,
} from '../src/route/actions'
import { getErrors, getLocationDescription, getLocationKey } from '../src/route/selectors'
import { pushNavigation } from '../src/ui/actions'
import { app, logIn, simulator, startEachTestAnew, until } from './driverApp'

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
  await until(() => app.page() === 'StopListPage')
  expect(simulator.data.locations.find(each => each.key === key)).toMatchObject({
    description: 'Kiosk at the bridge',
    deliveryDays: 'F,M',
    organization: { id: organization?.id },
  })
  expect(app.read(getLocationDescription)).toBe('')
  expect(app.read(getLocationKey)).not.toBe(key)
  expect(app.read(getLocationKey)).toBeTruthy()
})
