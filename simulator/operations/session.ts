/*
 * Handles what happens around a session: logging in and out, changing or recalling a password, and
 * making a device known. Login checks the user's record and opens the session; the device calls
 * then find or create the device by its number. Calls needed before anyone is logged in share an
 * option that frees them from having a session. Refusals are thrown, so code after a check runs
 * only when it passed.
 */
import { FAILURES, Refusal, refusedWithText } from '../failures'
import { ask, get, type Operations, type ServerCall } from '../operation'
import type { Data, Device, Id } from '../records'

/** Keys under which the app may name itself. */
const MODULES = ['VelmoraMerchandiser', 'MERCHANDISER']

/**
 * Used twice: changePassword tests against these rules, and fetchPasswordHints sends them to the
 * app. They are strings rather than regular expressions so that they survive as JSON. 'Abcdef1!'
 * meets all five; 'abcdefg1' lacks a capital and a special character.
 */
const PASSWORD_RULES = [
  { rule: '.{8,}', resource: 'PasswordPolicy.Hint.MinimumLength' },
  { rule: '[a-z]', resource: 'PasswordPolicy.Hint.LowerCaseCharacters' },
  { rule: '[A-Z]', resource: 'PasswordPolicy.Hint.UpperCaseCharacters' },
  { rule: '\\d', resource: 'PasswordPolicy.Hint.MustHaveNumber' },
  { rule: '[^a-zA-Z\\d]', resource: 'PasswordPolicy.Hint.MustHaveNonAlphanumeric' },
]

interface LoginForm {
  j_username: string
  j_password: string
}

function logIn({ data, body, address, openSession }: ServerCall<LoginForm>) {
  const user = data.users.find(({ login }) => login === body.j_username)
  // An unknown login yields undefined here and so gets the same refusal as a wrong password.
  // Expiry is looked at afterwards, so only someone with the right password learns of it.
  if (user?.password !== body.j_password) throw new Refusal(FAILURES['wrong password'])
  if (user.isExpired) throw new Refusal(FAILURES['expired password'])
  openSession(user.login)
  return { targetUrl: address }
}

/**
 * Only tells whose login it is, by the driver record of that name; the password is left to logIn,
 * which serves both login operations.
 */
const isHelper = ({ data, body }: ServerCall<LoginForm>) =>
  data.drivers.some(driver => driver.login === body.j_username && driver.driverType === 'HELPER')

interface PasswordChange {
  login: string
  oldPassword: string
  password: string
  passwordConfirmation: string
}

function changePassword({ data, body }: ServerCall<PasswordChange>) {
  const user = data.users.find(({ login }) => login === body.login)
  // The old password stands in for a session, since a user whose password has expired cannot log
  // in to change it.
  if (user?.password !== body.oldPassword) throw refusedWithText('loader.login.error')
  // The patterns are not anchored, so each asks only that its characters occur somewhere in the
  // password.
  const isGood = PASSWORD_RULES.every(({ rule }) => new RegExp(rule).test(body.password))
  if (!isGood || body.password !== body.passwordConfirmation)
    throw refusedWithText('loader.validation.invalid.value')
  // Clearing the expiry together with the new password is what lets the next logIn through.
  Object.assign(user, { password: body.password, isExpired: false })
}

function remindOfPassword({ data, body }: ServerCall<{ login: string }>) {
  if (!data.users.some(({ login }) => login === body.login)) throw refusedWithText('loader.login.error')
}

/** A phone keeps its number longer than this server its memory, so an unknown number is taken up. */
function deviceById({ devices }: Data, id: Id): Device {
  // Compares strictly, so callers convert the number from the path first.
  const known = devices.find(device => device.id === id)
  if (known) return known
  const device = { id }
  devices.push(device)
  return device
}

function registerDevice({ data, body }: ServerCall<{ uniqueDeviceId: string }>) {
  const { uniqueDeviceId } = body
  const known = data.devices.find(device => device.uniqueDeviceId === uniqueDeviceId)
  // A phone seen before keeps its id and has its details refreshed from the body; a new one takes
  // the next id.
  const device = known ?? deviceById(data, data.nextId('device'))
  return { mobileDevice: Object.assign(device, body) }
}

/**
 * Callers run this before they write anything, so a refused module leaves no trace in the data.
 */
function checkModule(key: string | undefined) {
  if (!MODULES.includes(key ?? '')) throw new Refusal(FAILURES['unknown module'], `Module ${key}`)
}

const loginOptions = { withoutSession: true }

export const sessionOperations = {
  helperLogin: ask('/login', logIn, ['j_username', 'j_password'], { ...loginOptions, appliesTo: isHelper }),
  login: ask('/login', logIn, ['j_username', 'j_password'], loginOptions),
  logout: get('/logout', ({ closeSession }) => closeSession(), [], loginOptions),
  registerDevice: ask('/MobileDevice/Register', registerDevice, ['uniqueDeviceId']),
  logDevice: ask('/MobileDevice/:deviceId/Log', ({ data, params }) => ({
    mobileDevice: deviceById(data, Number(params.deviceId)),
  })),
  updatePushKey: ask<{ pushKey: string }>(
    '/MobileDevice/:deviceId/UpdatePushKey',
    ({ data, query, body }) => {
      checkModule(query.module)
      // A push key that is known keeps its count; only a new one starts at 0.
      data.lastSequences[body.pushKey] ??= 0
    },
    ['pushKey'],
  ),
  bindModule: ask<{ module: { key: string }; appVersion: string }>(
    '/MobileDevice/:deviceId/BindModule',
    ({ data, params, body }) => {
      checkModule(body.module.key)
      return deviceById(data, Number(params.deviceId))
    },
    ['module', 'appVersion'],
  ),
  fetchAppVersion: get('/MobileVersion/Device/:deviceId', ({ data }) => data.appVersion),
  serverConnectivity: get('/ServerVersion', () => ({ commercialVersion: '7.11' }), [], loginOptions),
  fetchPasswordHints: get('/PasswordPolicy/ByLogin', () => PASSWORD_RULES, [], loginOptions),
  changePassword: ask(
    '/User/ChangePassword',
    changePassword,
    ['login', 'oldPassword', 'password', 'passwordConfirmation'],
    loginOptions,
  ),
  forgotPassword: ask('/User/ForgotPassword', remindOfPassword, ['login'], loginOptions),
} satisfies Operations
