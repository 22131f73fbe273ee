import { INTEGRATE_APP, requestPluginCall } from '../../calls/phone/actions'
import { now } from '../../calls/services'
import { getUndeliverableReasons, getUndeliverableSelectedReason } from '../../configuration/selectors'
import * as driver from '../../driver/selectors'
import { getActiveEquipmentKey } from '../../equipment/selectors'
import * as phone from '../../platform/phone/calls'
import type { IntegrationRouteEventArgs, IntegrationStopEventArgs } from '../../platform/phone/integration'
import {
  ARRIVE_DESTINATION,
  ARRIVE_STOP,
  CANCEL_STOP,
  COMPLETE_ROUTE,
  DEPART_ORIGIN,
  DEPART_STOP,
  FETCH_ROUTE_DETAILS,
  START_ROUTE,
  START_SERVICE,
  UNDELIVER_STOP,
} from '../../route/actions'
import { SPECIAL_STOP_TYPES } from '../../route/rules/stopTypes'
import {
  getActiveRouteKey,
  getActiveRoutePlannedSizes,
  getAllStops,
  getCanceledStopsDataToIntegration,
  getLoadOutcome,
  getRouteOrganizationKey,
} from '../../route/selectors'
import { read } from '../../store/effects'
import type { RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { toDayText } from '../../util/dates'

/** Breaks, waits and the depot are nobody else's business. */
function isSpecial(state: RootState, keys: readonly string[]) {
  const type = getAllStops(state).find(({ key }) => keys.includes(key))?.stopType?.type
  return SPECIAL_STOP_TYPES.some(special => special === type)
}

/** By the stop that the event names: after a manager's approval the driver may be at another one. */
function getStopArgs(
  state: RootState,
  { stopKeys, undeliverableCodeId }: { stopKeys: readonly string[]; undeliverableCodeId?: number },
): IntegrationStopEventArgs | undefined {
  if (isSpecial(state, stopKeys)) return
  const stop = getAllStops(state).find(({ key }) => key === stopKeys[0])
  const reason =
    getUndeliverableReasons(state).find(({ id }) => id === undeliverableCodeId) ??
    getUndeliverableSelectedReason(state)
  return [stopKeys[0], stop?.location?.key, reason?.key]
}

function* getRouteArgs() {
  const today = toDayText(new Date(yield* now()))
  return yield* read((state: RootState): IntegrationRouteEventArgs => {
    const sizes = getActiveRoutePlannedSizes(state)
    return [
      driver.getDriverUsername(state),
      getActiveEquipmentKey(state),
      getRouteOrganizationKey(state),
      getActiveRouteKey(state),
      today,
      sizes.plannedSize1,
      sizes.plannedSize2,
      sizes.plannedSize3,
      sizes.plannedPickupSize1,
      sizes.plannedPickupSize2,
      sizes.plannedPickupSize3,
    ]
  })
}

/** At the tap, with or without a network. */
const stopEvents = [
  [ARRIVE_STOP.QUEUED, phone.VL_INTEGRATION_POST_ARRIVE_STOP],
  [START_SERVICE.QUEUED, phone.VL_INTEGRATION_POST_START_SERVICE_STOP],
  [DEPART_STOP.QUEUED, phone.VL_INTEGRATION_POST_DEPART_STOP],
  [UNDELIVER_STOP.QUEUED, phone.VL_INTEGRATION_POST_REDELIVER_STOP],
] as const

/** Once the office has accepted them. */
const routeEvents = [
  [START_ROUTE.SUCCEEDED, phone.VL_INTEGRATION_POST_START_ROUTE],
  [DEPART_ORIGIN.SUCCEEDED, phone.VL_INTEGRATION_POST_DEPART_ORIGIN],
  [ARRIVE_DESTINATION.SUCCEEDED, phone.VL_INTEGRATION_POST_ARRIVE_DESTINATION],
  [COMPLETE_ROUTE.SUCCEEDED, phone.VL_INTEGRATION_POST_COMPLETE_ROUTE],
] as const

/** What other apps on the phone hear of the driver's way. */
export const eventsForOtherAppsRoutine = [
  ...stopEvents.map(([type, functionName]) =>
    every(type, function* ({ payload }) {
      const args = yield* read(getStopArgs, payload.args)
      return args && requestPluginCall(phone.VL_INTEGRATION, functionName, args, INTEGRATE_APP)
    }),
  ),
  every(CANCEL_STOP.QUEUED, function* ({ payload: { args } }) {
    const keys = args.stopsKeys.map(({ key }) => key)
    if (yield* read(isSpecial, keys)) return
    const canceled = yield* read(getCanceledStopsDataToIntegration, args)
    return requestPluginCall(
      phone.VL_INTEGRATION,
      phone.VL_INTEGRATION_POST_CANCEL_STOP,
      canceled,
      INTEGRATE_APP,
    )
  }),
  ...routeEvents.map(([type, functionName]) =>
    every(type, function* () {
      return requestPluginCall(phone.VL_INTEGRATION, functionName, yield* getRouteArgs(), INTEGRATE_APP)
    }),
  ),
  every(FETCH_ROUTE_DETAILS.SUCCEEDED, function* ({ payload: { args } }) {
    if (args.preventNavigationOnSuccess || (yield* read(getLoadOutcome)) === 'ignored') return
    return requestPluginCall(
      phone.VL_INTEGRATION,
      phone.VL_INTEGRATION_POST_LOAD_ROUTE,
      yield* getRouteArgs(),
      INTEGRATE_APP,
    )
  }),
] satisfies Routine
