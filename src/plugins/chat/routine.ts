import { INTEGRATE_APP, requestPluginCall } from '../../calls/phone/actions'
import {
  FETCH_GLOBAL_CONFIGURATION,
  FETCH_NODE_CONFIGURATION,
  FETCH_USER_CONFIGURATION,
} from '../../configuration/actions'
import {
  getAllowChatBetweenDrivers,
  getCompanyId,
  getMinutesToSyncChatMessages,
  getNodeHostname,
  getNodePort,
  getNodeProtocol,
} from '../../configuration/selectors'
import { FETCH_DRIVER } from '../../driver/actions'
import * as driver from '../../driver/selectors'
import { getLanguage, getLocale } from '../../i18n/selectors'
import { VL_INTEGRATION, VL_INTEGRATION_POST_CHAT_CONFIG } from '../../platform/phone/calls'
import type { ChatLogoutArgs } from '../../platform/phone/integration'
import { LOGIN, LOGOUT } from '../../session/security/actions'
import { getServer } from '../../session/settings/selectors'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine, together } from '../../store/watch'
import { chatAvailable, chatUnavailable, logoutChat } from './actions'
import { isAvailable } from './selectors'

/** Who the driver is for the chat, unless something of it isn't known. */
function getChatUser(state: RootState): ChatLogoutArgs | undefined {
  const id = driver.getId(state)
  const organizationId = driver.getOrganizationId(state)
  const organizationKey = driver.getOrganizationKey(state)
  const companyId = getCompanyId(state)
  const server = getServer(state)
  return id && organizationId && organizationKey && companyId && server
    ? [id, organizationId, organizationKey, companyId, server]
    : undefined
}

/** Tells the chat, which is an app of its own, who drives and where its messages are. */
export const requestChatConfiguration =
  (bringsChatToForeground: boolean) =>
  ({ state }: Now) => {
    const user = getChatUser(state)
    const hostname = getNodeHostname(state)
    if (!user || !hostname) return
    return requestPluginCall(
      VL_INTEGRATION,
      VL_INTEGRATION_POST_CHAT_CONFIG,
      [
        ...user,
        hostname,
        getNodePort(state),
        getNodeProtocol(state),
        getAllowChatBetweenDrivers(state),
        getMinutesToSyncChatMessages(state),
        getLocale(state),
        getLanguage(state),
        bringsChatToForeground,
      ],
      INTEGRATE_APP,
    )
  }

const follow =
  (isThere: boolean) =>
  ({ state }: Now) => {
    if (isAvailable(state) !== isThere) return isThere ? chatAvailable() : chatUnavailable()
  }

type Answer = { readonly payload: { readonly functionName: string } }
const isAboutChat = ({ payload }: Answer) => payload.functionName === VL_INTEGRATION_POST_CHAT_CONFIG

export const chatRoutine = [
  // All of them come after a login. What one driver's login lacked isn't made up for by the next one's.
  together(
    [
      FETCH_DRIVER.SUCCEEDED,
      FETCH_GLOBAL_CONFIGURATION.SUCCEEDED,
      FETCH_USER_CONFIGURATION.SUCCEEDED,
      FETCH_NODE_CONFIGURATION.SUCCEEDED,
    ],
    () => (now: Now) => requestChatConfiguration(false)(now) ?? follow(false)(now),
    { restart: [LOGOUT.REQUESTED] },
  ),
  // After a login without the server that's all it takes: the rest is known from before.
  latest(LOGIN.SUCCEEDED, ({ payload: { args } }) => ({ state }: Now) => {
    if (args.ignoreCallsAfterLogin && !isAvailable(state)) return requestChatConfiguration(false)
  }),
  latest(INTEGRATE_APP.SUCCEEDED, event => (isAboutChat(event) ? follow(true) : undefined)),
  latest(INTEGRATE_APP.FAILED, event => (isAboutChat(event) ? follow(false) : undefined)),
  latest(FETCH_NODE_CONFIGURATION.FAILED, () => follow(false)),
  latest(LOGOUT.REQUESTED, () => ({ state }: Now) => {
    const user = getChatUser(state)
    return user && logoutChat(user)
  }),
] satisfies Routine
