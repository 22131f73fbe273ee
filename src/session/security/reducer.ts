import { mergeStored } from '../../persistence/record'
import type { ApiError } from '../../server/apiError'
import type { PasswordHint } from '../../server/operations/session'
import type { Id } from '../../server/records'
import { type Case, createReducer, on, replaceOn } from '../../store/reducer'
import type { Failure, RequestActionSet } from '../../store/requestActionSet'
import { isRecord } from '../../util/record'
import {
  ANNOUNCE_HELPER_LOGIN,
  ANNOUNCE_MULTIPLE_HELPER_LOGIN,
  type AnnouncedHelper,
  CHANGE_PASSWORD,
  CLEAR_SECURITY_ERRORS,
  FETCH_PASSWORD_HINTS,
  FORGOT_PASSWORD,
  HELPER_LOGIN,
  LOGIN,
  LOGIN_OFFLINE,
  LOGOUT,
  RESET_SECURITY_REDUCER_STATE,
  SAVE_SHA256_PASSWORD,
  SESSION_EXPIRED,
  SET_SESSION_SERVER,
  SET_SESSION_STARTING,
} from './actions'

/** Who uses the app. The password itself is only in the phone's credential store. */
export interface SecurityState {
  /** Online or offline. */
  readonly isLoggedIn: boolean
  /** The server knows the session: never so after an offline login. */
  readonly hasValidSession: boolean
  /** Of the last login that the server accepted, in ms. */
  readonly loginTime?: number
  /** Of the last login, as it was sent. */
  readonly username?: string
  /** The address in the settings at the last login that started a session. */
  readonly sessionServer?: string
  /** The address that the server answered the login with: calls go there. */
  readonly targetUrl?: string
  /** Why the last login or session failed. Older apps stored true when the server said nothing about it. */
  readonly authenticationError?: ApiError | boolean
  /** The server forgot the session, and no login has been tried since. */
  readonly hasSessionExpired?: boolean
  /** Why the password couldn't be changed or recovered. */
  readonly preconditionFailed?: ApiError
  /** Digest of the last accepted password, for the offline login. */
  readonly sha256Password: string
  readonly passwordHints: readonly PasswordHint[]
  /** Between the login and the first page of the day. */
  readonly isSessionStarting: boolean
  readonly isAuthenticating: boolean
  readonly isFetchingPasswordHints: boolean
  readonly isChangingPassword: boolean
  readonly isLoadingForgetPassword: boolean
  /** The helpers who give their passwords one after the other, by id. */
  readonly helpersLoginBeingAnnounced: Readonly<Record<Id, HelperLogin>>
  readonly isMultipleHelperLogin: boolean
}

type HelperLogin = AnnouncedHelper & { readonly hasAuthenticationSucceeded?: boolean }

const initialState: SecurityState = {
  isLoggedIn: false,
  hasValidSession: false,
  sha256Password: '',
  passwordHints: [],
  isSessionStarting: false,
  isAuthenticating: false,
  isFetchingPasswordHints: false,
  isChangingPassword: false,
  isLoadingForgetPassword: false,
  helpersLoginBeingAnnounced: {},
  isMultipleHelperLogin: false,
}

/** A flag that is on while a call runs. */
const whileRunning = (
  set: RequestActionSet,
  flag: 'isAuthenticating' | 'isFetchingPasswordHints' | 'isChangingPassword' | 'isLoadingForgetPassword',
): Case<SecurityState>[] => [
  replaceOn(set.REQUESTED, state => ({ ...state, [flag]: true })),
  replaceOn([set.SUCCEEDED, set.FAILED], state => ({ ...state, [flag]: false })),
]

const endSession = (state: SecurityState, staysLoggedIn: boolean, error?: Failure): SecurityState => ({
  ...state,
  isLoggedIn: state.isLoggedIn && staysLoggedIn,
  hasValidSession: false,
  targetUrl: undefined,
  authenticationError: error ?? false,
})

export const reducer = createReducer<SecurityState>(
  initialState,
  whileRunning(LOGIN, 'isAuthenticating'),
  whileRunning(FETCH_PASSWORD_HINTS, 'isFetchingPasswordHints'),
  whileRunning(CHANGE_PASSWORD, 'isChangingPassword'),
  whileRunning(FORGOT_PASSWORD, 'isLoadingForgetPassword'),

  // A new attempt clears the error of the one before.
  on(
    [LOGIN.REQUESTED, CHANGE_PASSWORD.REQUESTED, FORGOT_PASSWORD.REQUESTED, CLEAR_SECURITY_ERRORS],
    security => {
      security.authenticationError = undefined
      security.hasSessionExpired = undefined
      security.preconditionFailed = undefined
    },
  ),
  on(LOGIN.REQUESTED, (security, { args }) => {
    security.username = args.username
  }),
  replaceOn(LOGIN.SUCCEEDED, (security, { data }, { at }) => ({
    ...security,
    ...data,
    loginTime: at,
    isLoggedIn: true,
    hasValidSession: true,
    authenticationError: undefined,
  })),
  replaceOn(LOGIN_OFFLINE, (security, { args }) => ({
    ...security,
    isLoggedIn: true,
    hasValidSession: false,
    authenticationError: undefined,
    username: args.username,
  })),
  replaceOn(LOGIN.FAILED, (security, { args, error }) => {
    const wasLoggedIn = Boolean(args.ignoreCallsAfterLogin)
    // After a logout nobody waits for it.
    return wasLoggedIn && !security.isLoggedIn ? security : endSession(security, wasLoggedIn, error)
  }),
  // Something may still be sent after a logout: then there was no session to lose.
  replaceOn(SESSION_EXPIRED, (security, { error }) =>
    security.isLoggedIn ? { ...endSession(security, true, error), hasSessionExpired: true } : security,
  ),
  replaceOn(LOGOUT.REQUESTED, security => ({ ...endSession(security, false), hasSessionExpired: undefined })),

  on(SET_SESSION_STARTING, (security, isStarting) => {
    security.isSessionStarting = isStarting
  }),

  on(SET_SESSION_SERVER, (security, server) => {
    security.sessionServer = server
  }),

  on(SAVE_SHA256_PASSWORD, (security, digest) => {
    security.sha256Password = digest
  }),
  on(CHANGE_PASSWORD.SUCCEEDED, security => {
    security.sha256Password = ''
  }),
  on(FETCH_PASSWORD_HINTS.SUCCEEDED, (security, { data }) => {
    security.passwordHints = [...data]
  }),
  on([CHANGE_PASSWORD.FAILED, FORGOT_PASSWORD.FAILED], (security, { error }) => {
    security.preconditionFailed = error
  }),

  on(ANNOUNCE_HELPER_LOGIN, security => {
    security.isMultipleHelperLogin = false
  }),
  on(ANNOUNCE_MULTIPLE_HELPER_LOGIN, (security, helpers) => {
    security.isMultipleHelperLogin = true
    security.helpersLoginBeingAnnounced = helpers
  }),
  on([HELPER_LOGIN.SUCCEEDED, HELPER_LOGIN.FAILED], (security, { args }, { type }) => {
    const helper = security.helpersLoginBeingAnnounced[args.helperId]
    if (helper && security.isMultipleHelperLogin) {
      helper.hasAuthenticationSucceeded = type === HELPER_LOGIN.SUCCEEDED
    }
  }),

  on(RESET_SECURITY_REDUCER_STATE, () => initialState),
)

/** After a restart nothing runs any more. */
export const toStored = ({
  isSessionStarting: _1,
  isAuthenticating: _2,
  isFetchingPasswordHints: _3,
  isChangingPassword: _4,
  isLoadingForgetPassword: _5,
  ...security
}: SecurityState): unknown => security

/** Older apps stored the password too. */
export function restore(initial: SecurityState, stored: unknown): SecurityState {
  if (!isRecord(stored)) return initial
  const { password: _, ...withoutPassword } = stored
  return mergeStored(initial, withoutPassword)
}

declare module '../../store/state' {
  interface RootState {
    readonly security: ReturnType<typeof reducer>
  }
}
