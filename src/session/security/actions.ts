import { createCallSet } from '../../server/callSet'
import type { HosEventType } from '../../server/operations/hoursOfService'
import type { Id, Time } from '../../server/records'
import { type ActionType, action } from '../../store/action'
import type { Failure } from '../../store/requestActionSet'

export const LOGIN = createCallSet<'login', { readonly usesProxy?: boolean }>('security', 'LOGIN')
export const LOGOUT = createCallSet<'logout', { readonly keepNavigation?: boolean }>('security', 'LOGOUT')
/** The driver's own wish: what waits is sent first. */
export const SIGN_OUT = 'security/SIGN_OUT' as ActionType
export const signOut = action(SIGN_OUT)
export const FETCH_PASSWORD_HINTS = createCallSet<'fetchPasswordHints'>('security', 'FETCH_PASSWORD_HINTS')
export const CHANGE_PASSWORD = createCallSet<'changePassword'>('security', 'CHANGE_PASSWORD')
export const FORGOT_PASSWORD = createCallSet<'forgotPassword'>('security', 'FORGOT_PASSWORD')

/** Between the login and the first page of the day: the driver waits. */
export const SET_SESSION_STARTING = 'security/SET_SESSION_STARTING' as ActionType<boolean>
export const setSessionStarting = action(SET_SESSION_STARTING)

/** What the phone knows from now on is of the server at this address. */
export const SET_SESSION_SERVER = 'security/SET_SESSION_SERVER' as ActionType<string>
export const setSessionServer = action(SET_SESSION_SERVER)

/** The server can't be reached, but the phone knows the driver's password. */
export const LOGIN_OFFLINE = 'security/LOGIN_OFFLINE' as ActionType<{
  readonly args: { readonly username: string }
}>
export const loginOffline = action(LOGIN_OFFLINE, (username: string) => ({ args: { username } }))

/** The server no longer knows the session: the driver stays logged in without one. */
export const SESSION_EXPIRED = 'security/SESSION_EXPIRED' as ActionType<{
  readonly args: { readonly server: string }
  readonly error: Failure
}>
export const loseSession = action(SESSION_EXPIRED, (server: string, error: Failure) => ({
  args: { server },
  error,
}))

export const SAVE_SHA256_PASSWORD = 'security/SAVE_SHA256_PASSWORD' as ActionType<string>
export const saveSha256Password = action(SAVE_SHA256_PASSWORD)

export const CLEAR_SECURITY_ERRORS = 'security/CLEAR_SECURITY_ERRORS' as ActionType
export const clearSecurityErrors = action(CLEAR_SECURITY_ERRORS)

export const RESET_SECURITY_REDUCER_STATE = 'security/RESET_SECURITY_REDUCER_STATE' as ActionType

/** Checks a helper's own password before something is recorded for the helper. */
export const HELPER_LOGIN = createCallSet<'helperLogin', { readonly helperId: Id }>(
  'security',
  'HELPER_LOGIN',
)

/** A helper who must give the password, and what it's for. */
export interface AnnouncedHelper {
  readonly helperId: Id
  readonly helperUsername: string
  readonly args: {
    readonly hosType?: HosEventType
    readonly eventTime?: Time
    readonly isAssigningHelper?: boolean
  }
}

export const ANNOUNCE_HELPER_LOGIN = 'security/ANNOUNCE_HELPER_LOGIN' as ActionType<AnnouncedHelper>
export const announceHelperLogin = action(
  ANNOUNCE_HELPER_LOGIN,
  (helperId: Id, helperUsername: string, args: AnnouncedHelper['args'] = {}) => ({
    helperId,
    helperUsername,
    args,
  }),
)

/** By the id of the helper: they give their passwords one after the other. */
export const ANNOUNCE_MULTIPLE_HELPER_LOGIN = 'security/ANNOUNCE_MULTIPLE_HELPER_LOGIN' as ActionType<
  Readonly<Record<Id, AnnouncedHelper>>
>
export const announceMultipleHelperLogin = action(ANNOUNCE_MULTIPLE_HELPER_LOGIN)
