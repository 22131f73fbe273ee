import { createDevice, startDriverApp } from '../../test/driverApp'
import { getLoadingTextResource } from '../calls/connectivity/selectors'
import type { Services } from '../calls/services'
import { shouldShowLoadingTextOnPage } from '../frame/selectors'
import { classifyApiError } from '../server/apiError'
import type { ApiCallName } from '../server/callNames'
import type { Answer } from '../server/http'
import { isSessionStarting } from '../session/security/selectors'
import type { RootState } from '../store/state'
import { isOnPage } from '../ui/selectors'
import { getLoginErrorText } from './errorTexts'

/** What a server says on which everything is well, and no route has been started. */
const data: { readonly [Name in ApiCallName]?: unknown } = {
  login: { targetUrl: 'https://test.velmora.example' },
  registerDevice: { id: 7 },
  bindModule: { id: 70 },
  fetchAppVersion: {},
  fetchDriver: { id: 3, login: 'dana', organization: { id: 1 } },
  fetchDriverStatus: { eventType: 'OFF_DUTY', eventTime: '2024-05-31T18:00:00.000Z' },
  fetchUserConfiguration: { detailLevel: 'LINEITEM' },
  fetchGlobalConfiguration: { authConfigId: 1 },
  fetchMapConfiguration: { tmsUrl: 'https://tiles.velmora.example' },
  fetchHosServiceTypeList: { 1: { id: 1, description: 'Day shift' } },
  fetchSurveys: { surveys: [], surveyTriggers: [] },
  fetchStartedRouteViews: {},
  fetchI18nLocaleList: { English: { description: 'English', language: 'en' } },
}

export const refused = (status: number, body?: object): Answer => ({ error: classifyApiError(status, body) })
export const unreachable: Answer = { error: { message: 'No network', connectivityError: true } }

/** The real app without screens, on a phone of its own, and a server that says what the test wants. */
export async function createTestApp() {
  const answers: { [Name in ApiCallName]?: Answer | Answer[] } = {}
  const delays: { [Name in ApiCallName]?: number } = {}
  const calls: { readonly name: ApiCallName; readonly args: unknown; readonly address: string }[] = []
  const callServer: Services['callServer'] = async (name, args, { address }) => {
    calls.push({ name, args, address })
    await new Promise(resolve => setTimeout(resolve, delays[name] ?? 1))
    const answer = answers[name]
    return ((Array.isArray(answer) ? answer.shift() : answer) ?? { data: data[name] }) as never
  }

  const device = createDevice()
  const app = await startDriverApp(device, {
    callServer,
    runActionJob: () => new Promise(() => {}),
    fetch: async () => new Response(),
  })
  return {
    ...app,
    /** What the server says to a call from now on, instead of that all is well. A list is used up. */
    answers,
    /** How long it takes for that, in ms. */
    delays,
    calls,
    storage: device.storage,
    credentials: device.credentials,
    /** Key of the words on screen that say what is wrong, or what the driver waits for. */
    message: () => app.read(getMessage),
  }
}

export type TestApp = Awaited<ReturnType<typeof createTestApp>>

function getMessage(state: RootState): string {
  const error = isOnPage(state, 'LoginPage') && getLoginErrorText(state)
  if (error) return error
  const { notice } = state.notification
  if (notice?.spec === 'NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT') return notice.props.id
  if (notice?.spec === 'NOTIFICATION_SPEC_CONNECTIVITY_LOST') return 'loader.server.unreachable'
  if (notice?.spec === 'NOTIFICATION_SPEC_SERVER_ERROR') return 'server.error'
  const isWaiting = shouldShowLoadingTextOnPage(state) || isSessionStarting(state)
  return (isWaiting && getLoadingTextResource(state)) || ''
}
