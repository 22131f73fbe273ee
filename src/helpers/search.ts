import { createSelector } from 'reselect'
import { requestApiCall } from '../calls/connectivity/actions'
import { getStartHosOnStartRoute } from '../configuration/selectors'
import { announceAssignHelper } from '../driver/actions'
import { DUTY_TIME_DRIVER, ON_DUTY } from '../driver/constants'
import { READ_HELPER_QR_CODE } from '../login/qrcode/actions'
import { FETCH_HELPERS, UPDATE_HELPER_SEARCH, updateHelperSearch } from '../route/actions'
import {
  getAllDriversAndHelpersFromRouteId,
  getAllHelpersFromSearch,
  getHelpersQuery,
} from '../route/selectors'
import { announceHelperLogin, HELPER_LOGIN } from '../session/security/actions'
import { is } from '../store/action'
import { ask, read, send } from '../store/effects'
import type { Sendable } from '../store/sendable'
import type { Now } from '../store/state'
import { debounce, latest, type Routine } from '../store/watch'
import { helperLoginPopupActions, showPage } from '../ui/actions'
import { NOTIFICATION_TYPE_ALERT, notice } from '../ui/notification/actions'
import { helperLoginPopUpSelectors } from '../ui/selectors'
import { isRecord } from '../util/record'
import { toText } from '../util/text'
import { unlessTest } from '../util/timings'
import { addHelper, getDriversDutyTime, type Person } from './assignment'

/** Helpers who aren't on the route, by a part of their name or login; without one the first few. */
const requestHelpers =
  (query: string) =>
  ({ state }: Now): Sendable =>
    requestApiCall(
      'fetchHelpers',
      { driversAndHelpersId: getAllDriversAndHelpersFromRouteId(state), query },
      FETCH_HELPERS,
    )

/** An answer may have been on its way while one of them joined the route. */
export const getFoundHelpers = createSelector(
  [getAllHelpersFromSearch, getAllDriversAndHelpersFromRouteId],
  (found, ids) => Object.values(found).filter(({ id }) => !ids.includes(id)),
)

export const openSearch: Sendable = [updateHelperSearch(''), showPage('AddHelperPage')]

/** What the code of a helper may hold: the login, and what spares the helper the typing. */
interface HelperQrCode {
  readonly login: string
  readonly password?: string
  /** Logs the helper in without a tap. */
  readonly isAuto: boolean
  readonly dutyTime?: string
}

function readCode(data: unknown): HelperQrCode | undefined {
  const login = isRecord(data) && toText(data.login)
  return login
    ? { login, password: toText(data.password), isAuto: data.auto === true, dutyTime: toText(data.dutyTime) }
    : undefined
}

/** Without a time the driver chooses one. */
const announce =
  ({ id, login = '' }: Person, { dutyTime }: HelperQrCode): Sendable =>
  moment => {
    if (!dutyTime) return addHelper({ id, login })
    const eventTime = dutyTime === DUTY_TIME_DRIVER ? getDriversDutyTime(moment, id) : moment.now
    return [
      announceAssignHelper(id, login),
      announceHelperLogin(id, login, { hosType: ON_DUTY, isAssigningHelper: true, eventTime }),
    ]
  }

/** Does with the code what the helper would do: the password goes into the dialog, and nowhere else. */
function* assignHelperFromQrCode(helper: Person, code: HelperQrCode) {
  if (yield* read(getStartHosOnStartRoute)) return addHelper(helper)
  const { password } = code
  yield* ask(announce(helper, code), helperLoginPopupActions.SAVE_POPUP_DATA)
  if (!password || (yield* read(helperLoginPopUpSelectors.getData)).helperId !== helper.id) return
  yield* send(helperLoginPopupActions.savePopUpData({ password }))
  if (!code.isAuto) return
  const { id: helperId, login: username = '' } = helper
  return requestApiCall('helperLogin', { username, password, helperId }, HELPER_LOGIN)
}

function* findHelper({ login }: HelperQrCode) {
  yield* send(updateHelperSearch(login))
  const answer = yield* ask(requestHelpers(login), FETCH_HELPERS.SUCCEEDED, FETCH_HELPERS.FAILED)
  if (is(answer, FETCH_HELPERS.FAILED)) return
  // "ana" finds "mariana" too.
  const isMeant = (found: Person) => found.login?.toLowerCase() === login.toLowerCase()
  const helper = (yield* read(getFoundHelpers)).find(isMeant)
  if (!helper) yield* send(notice('helper.search.empty', NOTIFICATION_TYPE_ALERT))
  return helper
}

export const helperSearchRoutine = [
  debounce(unlessTest(600, 20))(
    UPDATE_HELPER_SEARCH,
    () => (moment: Now) => requestHelpers(getHelpersQuery(moment.state))(moment),
  ),
  latest(READ_HELPER_QR_CODE.SUCCEEDED, function* ({ payload: { data } }) {
    const text = toText(data)
    if (text) return [updateHelperSearch(text), showPage('AddHelperPage')]
    const code = readCode(data)
    const helper = code && (yield* findHelper(code))
    return helper && (yield* assignHelperFromQrCode(helper, code))
  }),
] satisfies Routine
