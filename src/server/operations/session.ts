import { asSent, recordIn, recordsIn } from '../answers'
import { type Answer, isFailed } from '../http'
import { get, type Operation, path, post, type Server } from '../operation'
import type { Id, Ref } from '../records'

interface Credentials {
  readonly username: string
  readonly password: string
}

interface LoginAnswer {
  /** The address that the session belongs to. */
  readonly targetUrl?: string
}

const sendLogin = (
  server: Server,
  { username, password }: Credentials,
  extra: { readonly withDefaultHeaders?: boolean; readonly withoutSession?: boolean } = {},
) =>
  server.send({
    method: 'POST',
    path: '/login',
    body: new URLSearchParams({ j_username: username, j_password: password }),
    ...extra,
  }) as Promise<Answer<LoginAnswer | undefined>>

/**
 * A server may send the app on to another one, where it logs in again. The password goes to the maker's servers
 * only, and only once more.
 */
const login: Operation<Credentials, LoginAnswer> = async (server, credentials) => {
  const { address, build } = server
  const answer = await sendLogin(server, credentials)
  if (isFailed(answer)) return answer
  const targetUrl = (answer.data?.targetUrl || address).replace(/^http:/i, 'https:')
  if (build.QA || targetUrl === address) return { data: { ...answer.data, targetUrl: address } }
  if (!isUnder(targetUrl, build.makerDomain)) {
    return { error: { message: 'The login leads to a foreign server' } }
  }
  const next = await sendLogin(server.at(targetUrl), credentials, { withDefaultHeaders: true })
  return isFailed(next) ? next : { data: { ...next.data, targetUrl } }
}

function isUnder(address: string, domain: string): boolean {
  try {
    const { protocol, hostname } = new URL(address)
    return protocol === 'https:' && hostname.endsWith(`.${domain}`)
  } catch {
    return false
  }
}

/** Only checks a helper's password: the driver's session stays. */
const helperLogin: Operation<Credentials, LoginAnswer | undefined> = (server, credentials) =>
  sendLogin(server, credentials, { withoutSession: true })

/** The phone as it is registered at the server. */
interface DeviceRegistrationInfo {
  readonly uniqueDeviceId: string
  readonly deviceModel?: string
  readonly platform?: string
  readonly platformVersion?: string
  readonly registrationIp?: string
  readonly imei?: string
  readonly registrationAccuracy?: number
  readonly registrationLatitude?: number
  readonly registrationLongitude?: number
  readonly registrationGPSProvider?: string
}

interface MobileDeviceLog {
  readonly fromIP?: string | null
  readonly accuracy?: number | null
  readonly latitude?: number | null
  readonly longitude?: number | null
  readonly gpsProvider?: string
  readonly device: Ref
  readonly user?: Partial<Ref>
  readonly phoneNumber?: string | null
  readonly batteryLevel?: number | null
  readonly simSerialNumber?: string | null
}

interface DeviceAnswer {
  readonly mobileDevice?: Partial<Ref>
}

const takeDevice = (answer?: DeviceAnswer) => answer?.mobileDevice

/** An app build that the phone must install; without fields when there's none. */
export interface UpdaterConfiguration {
  readonly url?: string
  readonly checksum?: string
}

export interface PasswordHint {
  /** A regular expression that the password must match. */
  readonly rule: string
  /** Translation key of its text. */
  readonly resource: string
  readonly status: 'OK' | 'NOT_OK'
}

export const sessionOperations = {
  login,
  helperLogin,
  /** Some servers answer with their own login page. */
  logout: get('/logout', undefined, { acceptsPages: true }),

  registerDevice: post(
    '/MobileDevice/Register',
    ({ mobileDevice }: { readonly mobileDevice: DeviceRegistrationInfo }) => mobileDevice,
    takeDevice,
  ),
  logDevice: post(
    ({ mobileDeviceId }: { readonly mobileDeviceId: Id; readonly mobileDeviceLog: MobileDeviceLog }) =>
      path`/MobileDevice/${mobileDeviceId}/Log`,
    ({ mobileDeviceLog }) => mobileDeviceLog,
    takeDevice,
  ),
  updatePushKey: post(
    ({ deviceId, module }: { readonly deviceId: Id; readonly pushKey: string; readonly module: string }) =>
      path`/MobileDevice/${deviceId}/UpdatePushKey?module=${module}`,
    ({ pushKey }) => ({ pushKey }),
  ),
  bindModule: post(
    ({
      mobileDeviceId,
    }: {
      readonly mobileDeviceId: Id
      readonly version: string
      readonly module: string
    }) => path`/MobileDevice/${mobileDeviceId}/BindModule?returnEntity=true`,
    ({ module, version }) => ({ module: { key: module }, appVersion: version }),
    asSent<Partial<Ref> | undefined>,
  ),
  fetchAppVersion: get(
    ({ mobileDeviceId }: { readonly mobileDeviceId: Id }) => path`/MobileVersion/Device/${mobileDeviceId}`,
    recordIn<UpdaterConfiguration>,
  ),
  serverConnectivity: get('/ServerVersion', (answer?: { readonly commercialVersion?: unknown }) =>
    Boolean(answer?.commercialVersion),
  ),

  fetchPasswordHints: get(
    ({ username }: { readonly username: string }) => path`/PasswordPolicy/ByLogin?login=${username}`,
    (hints?: readonly Omit<PasswordHint, 'status'>[]): readonly PasswordHint[] =>
      recordsIn(hints).map(hint => ({ ...hint, status: 'NOT_OK' })),
  ),
  changePassword: post(
    '/User/ChangePassword',
    (args: {
      readonly username: string
      readonly currentPassword: string
      readonly newPassword: string
      readonly confirmNewPassword: string
    }) => ({
      login: args.username,
      oldPassword: args.currentPassword,
      password: args.newPassword,
      passwordConfirmation: args.confirmNewPassword,
    }),
    undefined,
    { withDefaultHeaders: true },
  ),
  forgotPassword: post('/User/ForgotPassword', ({ username }: { readonly username: string }) => ({
    login: username,
  })),
}
