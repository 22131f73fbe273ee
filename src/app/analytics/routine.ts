import { services } from '../../calls/services'
import { FETCH_USER_CONFIGURATION } from '../../configuration/actions'
import { FETCH_DRIVER } from '../../driver/actions'
import { getActiveDriver } from '../../driver/selectors'
import { LOAD } from '../../persistence/actions'
import type { Analytics } from '../../platform/analytics'
import { TAKE_PICTURE } from '../../plugins/camera/actions'
import { FETCH_FORRO_CONFIG } from '../../route/actions'
import type { UserConfiguration } from '../../server/configurationRecords'
import { FEATURE_TOGGLES_SET } from '../../session/featureToggle/actions'
import { getDataToAnalytics } from '../../session/featureToggle/selectors'
import { LOGOUT } from '../../session/security/actions'
import { getServer } from '../../session/settings/selectors'
import { read } from '../../store/effects'
import type { RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { FETCH_ROUTE_SURVEYS } from '../../survey/actions'
import { POPPED_NAVIGATION, PUSHED_NAVIGATION } from '../../ui/actions'
import { getCurrentNavigation } from '../../ui/selectors'

const getUserId = (state: RootState) => getActiveDriver(state).key ?? getActiveDriver(state).login

/** The settings that the maker wants to know, by the dimensions in which they're counted. */
const SETTINGS = {
  dimension1: 'askEndJourneyInCompleteRoute',
  dimension12: 'detailLevel',
  dimension16: 'driverMustDoStartService',
  dimension17: 'confirmDeliveriesBeforeDepart',
  dimension18: 'stopAskDelayGreaterThan',
  dimension19: 'routeEndAskDelayGreaterThan',
  dimension20: 'allowShort',
  dimension21: 'allowOver',
} as const satisfies Record<string, keyof UserConfiguration>

const readSettings = (configuration: UserConfiguration) =>
  Object.fromEntries(
    Object.entries(SETTINGS).map(([dimension, name]) => [
      dimension,
      String(configuration[name] ?? '(not set)'),
    ]),
  )

/** Nothing is told of somebody who isn't known. */
function* tell(say: (analytics: Analytics, userId: string) => void) {
  const userId = yield* read(getUserId)
  if (userId) say((yield* services()).analytics, userId)
}

function* trackPageView() {
  const { component } = yield* read(getCurrentNavigation)
  yield* tell(analytics => analytics.pageView(component))
}

function* setFields(fields: Parameters<Analytics['set']>[0]) {
  yield* tell(analytics => analytics.set(fields))
  yield* trackPageView()
}

function* startSession() {
  const { build } = yield* services()
  const server = yield* read(getServer)
  yield* tell((analytics, userId) => {
    const testMode = build.mode !== 'production' || build.QA
    analytics.initialize(build.analyticsId, { userId, testMode })
    analytics.set({
      checkProtocolTask: null,
      checkStorageTask: null,
      historyImportTask: null,
      sessionControl: 'start',
    })
  })
  const referrer = server.replace(`.${build.makerDomain}`, '').replace('https://', '')
  yield* setFields({ location: server, referrer })
}

/** How the app is used: by whom, on which pages, with which settings. */
export const analyticsRoutine = [
  every(PUSHED_NAVIGATION, () =>
    tell(analytics => analytics.event({ category: 'navigation', action: 'pushNavigation' })),
  ),
  every(POPPED_NAVIGATION, () =>
    tell(analytics => analytics.event({ category: 'navigation', action: 'popNavigation' })),
  ),
  latest([LOAD, FETCH_DRIVER.SUCCEEDED], startSession),
  latest(FETCH_USER_CONFIGURATION.SUCCEEDED, function* ({ payload: { data } }) {
    const { build } = yield* services()
    yield* setFields({ ...readSettings(data ?? {}), dimension14: build.module, dimension15: build.version })
  }),
  every(FETCH_ROUTE_SURVEYS.SUCCEEDED, ({ payload: { data } }) =>
    setFields({ dimension2: String((data?.surveys?.length ?? 0) > 0) }),
  ),
  every(FEATURE_TOGGLES_SET, function* () {
    yield* setFields(yield* read(getDataToAnalytics))
  }),
  every(FETCH_FORRO_CONFIG.SUCCEEDED, ({ payload: { data } }) =>
    setFields({ dimension10: String(Boolean(data?.proactiveRouteOptConfig)) }),
  ),
  latest(TAKE_PICTURE.SUCCEEDED, () => setFields({ dimension11: true })),
  // The session ends also for somebody who was never known.
  every(LOGOUT.REQUESTED, function* () {
    const { analytics } = yield* services()
    analytics.set({ sessionControl: 'end' })
    yield* trackPageView()
  }),
] satisfies Routine
