import {
  DATABASE_CLEAN_AND_TRANSFER_DEVICE,
  DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS,
  DATABASE_CLEAN_AND_TRANSFER_RESOURCES,
  DATABASE_CLEAN_AND_TRANSFER_ROUTE,
  DATABASE_LOGIN,
  DATABASE_LOGOUT,
  requestPluginCall,
} from '../../calls/phone/actions'
import { FETCH_USER_CONFIGURATION, STORE_CONFIGURATION } from '../../configuration/actions'
import { pickUserConfiguration } from '../../configuration/userConfiguration'
import { FETCH_DRIVER, STORE_DRIVER } from '../../driver/actions'
import { STORE_EQUIPMENT } from '../../equipment/actions'
import { getActiveEquipment } from '../../equipment/selectors'
import { FETCH_I18N_DATA } from '../../i18n/actions'
import { getMessagesToNativeLayer } from '../../i18n/selectors'
import {
  DATABASE,
  DATABASE_CLEAN_AND_TRANSFER_CONFIGURATION_FUNCTION,
  DATABASE_CLEAN_AND_TRANSFER_DEVICE_FUNCTION,
  DATABASE_CLEAN_AND_TRANSFER_DRIVER_FUNCTION,
  DATABASE_CLEAN_AND_TRANSFER_EQUIPMENT_FUNCTION,
  DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS_FUNCTION,
  DATABASE_CLEAN_AND_TRANSFER_RESOURCES_FUNCTION,
  DATABASE_CLEAN_AND_TRANSFER_ROUTE_FUNCTION,
  DATABASE_LOGIN_FUNCTION,
  DATABASE_LOGOUT_FUNCTION,
} from '../../platform/phone/calls'
import { FETCH_ROUTE_DETAILS, SYNC_ROUTE_BY_NOTIFICATION } from '../../route/actions'
import { getAllStopEtaListeners, getLoadOutcome } from '../../route/selectors'
import { getActiveRouteView } from '../../routeView/selectors'
import { REGISTER_DEVICE } from '../../session/mobileDevice/actions'
import { LOGIN, LOGOUT } from '../../session/security/actions'
import { next, send } from '../../store/effects'
import type { Now } from '../../store/state'
import { latest, type Routine } from '../../store/watch'

const mirrorEquipment = ({ state }: Now) =>
  requestPluginCall(
    DATABASE,
    DATABASE_CLEAN_AND_TRANSFER_EQUIPMENT_FUNCTION,
    getActiveEquipment(state),
    STORE_EQUIPMENT,
  )

/** The route, and the visits of others whose arrival times the phone follows. */
const mirrorRoute = ({ state }: Now) => [
  requestPluginCall(
    DATABASE,
    DATABASE_CLEAN_AND_TRANSFER_ROUTE_FUNCTION,
    getActiveRouteView(state)?.route ?? {},
    DATABASE_CLEAN_AND_TRANSFER_ROUTE,
  ),
  requestPluginCall(
    DATABASE,
    DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS_FUNCTION,
    getAllStopEtaListeners(state),
    DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS,
  ),
]

/** What the phone's own parts are told: they keep a database of their own, which nobody here reads. */
export const nativeMirrorRoutine = [
  latest(LOGIN.SUCCEEDED, function* ({ payload: { args } }) {
    yield* send(requestPluginCall(DATABASE, DATABASE_LOGIN_FUNCTION, [], DATABASE_LOGIN))
    const driver = yield* next(FETCH_DRIVER.SUCCEEDED)
    return requestPluginCall(
      DATABASE,
      DATABASE_CLEAN_AND_TRANSFER_DRIVER_FUNCTION,
      { ...driver.payload.data, password: args.password },
      STORE_DRIVER,
    )
  }),
  latest(LOGOUT.REQUESTED, () => requestPluginCall(DATABASE, DATABASE_LOGOUT_FUNCTION, [], DATABASE_LOGOUT)),
  latest(FETCH_USER_CONFIGURATION.SUCCEEDED, ({ payload: { data = {} } }) =>
    Object.keys(data).length > 0
      ? requestPluginCall(
          DATABASE,
          DATABASE_CLEAN_AND_TRANSFER_CONFIGURATION_FUNCTION,
          { ...data, ...pickUserConfiguration(data) },
          STORE_CONFIGURATION,
        )
      : undefined,
  ),
  latest(REGISTER_DEVICE.SUCCEEDED, ({ payload: { args, data } }) =>
    requestPluginCall(
      DATABASE,
      DATABASE_CLEAN_AND_TRANSFER_DEVICE_FUNCTION,
      { ...args.mobileDevice, id: data?.id },
      DATABASE_CLEAN_AND_TRANSFER_DEVICE,
    ),
  ),
  latest(
    FETCH_I18N_DATA.SUCCEEDED,
    () =>
      ({ state, now }) =>
        requestPluginCall(
          DATABASE,
          DATABASE_CLEAN_AND_TRANSFER_RESOURCES_FUNCTION,
          getMessagesToNativeLayer(state, now),
          DATABASE_CLEAN_AND_TRANSFER_RESOURCES,
        ),
  ),
  latest(
    FETCH_ROUTE_DETAILS.SUCCEEDED,
    ({ payload: { args } }) =>
      ({ state }: Now) =>
        args.hasLoadedRouteBefore || getLoadOutcome(state) === 'ignored'
          ? undefined
          : [mirrorEquipment, mirrorRoute],
  ),
  latest(
    SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED,
    () =>
      ({ state }: Now) =>
        getLoadOutcome(state) === 'news' ? mirrorRoute : undefined,
  ),
] satisfies Routine
