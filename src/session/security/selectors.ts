import type { CallFlags } from '../../server/callSet'
import type { RootState } from '../../store/state'
import type { SecurityState } from './reducer'

const field =
  <Field extends keyof SecurityState>(name: Field) =>
  ({ security }: RootState): SecurityState[Field] =>
    security[name]

export const isLoggedIn = field('isLoggedIn')
export const hasValidSession = field('hasValidSession')
/** The driver was at work when this login was asked for, and has logged out since. */
export const isLoginOver = (state: RootState, { ignoreCallsAfterLogin }: CallFlags): boolean =>
  Boolean(ignoreCallsAfterLogin) && !isLoggedIn(state)
export const isSessionStarting = field('isSessionStarting')
export const isAuthenticating = field('isAuthenticating')
export const isLoadingForgetPassword = field('isLoadingForgetPassword')
/** In ms; the server knows the driver since then. */
export const getLoginTime = ({ security }: RootState): number => security.loginTime ?? 0
export const getUsername = field('username')
export const getSessionServer = field('sessionServer')
export const getTargetUrl = field('targetUrl')
export const getAuthenticationError = field('authenticationError')
export const hasSessionExpired = field('hasSessionExpired')
export const getPreconditionFailed = field('preconditionFailed')
export const getSha256Password = field('sha256Password')
export const getPasswordHints = field('passwordHints')
export const getHelpersLoginBeingAnnounced = field('helpersLoginBeingAnnounced')
export const isMultipleHelperLogin = field('isMultipleHelperLogin')
