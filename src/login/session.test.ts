import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { requestApiCall } from '../calls/connectivity/actions'
import { changeLanguage } from '../i18n/actions'
import {
  getBigDistanceUnit,
  getCurrency,
  getI18n,
  getLanguage,
  getLocale,
  getLocaleDateFormat,
  getMessages,
  isLanguageShown,
} from '../i18n/selectors'
import type { FormHandle } from '../kit/useFormHandle'
import { load } from '../persistence/actions'
import { CHANGE_PASSWORD, LOGIN, LOGOUT } from '../session/security/actions'
import { getSha256Password, isLoggedIn } from '../session/security/selectors'
import { getServer, getSettings } from '../session/settings/selectors'
import { finishOnBoardPage, resetNavigation, restoreFirstTime } from '../ui/actions'
import type { PageName } from '../ui/pages'
import { getPasswordErrorText } from './errorTexts'
import { formAsyncValidation } from './form/actions'
import { equipmentFieldCheck, validateServer } from './form/fieldChecks'
import { READ_FIELD_QR_CODE, tryToContinueLoading } from './qrcode/actions'
import { getQRCodeData } from './qrcode/selectors'
import { saveSettings } from './saveSettings'
import { createTestApp, refused, unreachable } from './testApp'

const SERVER = 'https://test.velmora.example'
const LOGIN_PAGE = 'SettingsPage > LoginPage'

const login = (password = 'secret') => requestApiCall('login', { username: 'dana', password }, LOGIN)
const settle = () => vi.advanceTimersByTimeAsync(100)

async function startLoggedIn() {
  const app = await createTestApp()
  app.send(saveSettings(createForm(), { server: SERVER }))
  await settle()
  app.send(finishOnBoardPage())
  app.send(login())
  await settle()
  return app
}

/** A form that remembers what happened to it. */
function createForm(submit = () => {}) {
  const values: Record<string, string> = {}
  const errors: Record<string, string> = {}
  const form: FormHandle = {
    setValue: (field, value) => {
      values[field] = value
    },
    setError: (field, error) => {
      errors[field] = error
    },
    submit: vi.fn(submit),
  }
  return { ...form, values, errors }
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

describe('the address of the server', () => {
  it.each([
    ['', 'required'],
    ['https://', 'required'],
    ['https://north.velmora.example', undefined],
    [' https://a.b.velmora.example ', undefined],
    ['http://north.velmora.example', 'url'],
    ['https://velmora.example', 'url'],
    ['https://North.velmora.example/', undefined],
    ['https://north.velmora.example:8443', 'url'],
    ['https://thief.example/x.velmora.example', 'url'],
    ['https://thief.example?.velmora.example', 'url'],
    ['https://x.velmora.example@thief.example', 'url'],
    ['north.velmora.example', undefined],
    ['https://https://north.velmora.example', undefined],
    ['thief.example', 'url'],
  ])('"%s" is judged %s', (address, error) => {
    expect(validateServer(address, { QA: false, makerDomain: 'velmora.example' })).toBe(error)
  })
})

describe('saving the settings', () => {
  it('keeps the old ones when no server answers', async () => {
    const app = await createTestApp()
    const form = createForm()
    app.answers.fetchI18nLocaleList = unreachable
    app.send(saveSettings(form, { server: SERVER }))
    await settle()
    expect(form.errors).toEqual({ server: 'serverNotFound' })
    expect(app.read(getServer)).toBe('https://')
    expect(app.pages()).toBe('SettingsPage')
  })

  it('leads through the tour to the login, the first time', async () => {
    const app = await createTestApp()
    app.send(saveSettings(createForm(), { server: ` ${SERVER} `, phone: '555' }))
    await settle()
    expect(app.read(getSettings)).toMatchObject({ server: SERVER, phone: '555', language: 'English' })
    expect(app.pages()).toBe('SettingsPage > OnBoardingPage')
    app.send(finishOnBoardPage())
    expect(app.pages()).toBe(LOGIN_PAGE)
  })

  it("doesn't keep the driver waiting for the company's texts", async () => {
    const app = await createTestApp()
    app.delays.fetchI18nData = 60_000
    app.send(saveSettings(createForm(), { server: SERVER }))
    await vi.advanceTimersByTimeAsync(2100)
    expect(app.pages()).toBe('SettingsPage > OnBoardingPage')
    app.send(finishOnBoardPage())
    expect(app.pages()).toBe(LOGIN_PAGE)
  })

  const work: PageName[] = ['RouteAtAGlancePage', 'StopListPage']
  it.each([
    ['the same server leads back', SERVER, work.join(' > '), true],
    ['another server asks for a new login', 'https://other.velmora.example', LOGIN_PAGE, false],
  ])('during the work: %s', async (_, server, pages, staysLoggedIn) => {
    const app = await startLoggedIn()
    app.send(resetNavigation([...work, 'SettingsPage']), saveSettings(createForm(), { server }))
    await settle()
    expect(app.pages()).toBe(pages)
    expect(app.read(isLoggedIn)).toBe(staysLoggedIn)
    const loggedOutAt = app.calls.filter(({ name }) => name === 'logout').map(({ address }) => address)
    expect(loggedOutAt).toEqual(staysLoggedIn ? [] : [SERVER])
  })

  it('shows the tour again to a driver who wants it, and then the page from before', async () => {
    const app = await startLoggedIn()
    app.send(
      resetNavigation([...work, 'SettingsPage']),
      restoreFirstTime(),
      saveSettings(createForm(), { server: SERVER }),
    )
    await settle()
    expect(app.pages()).toBe([...work, 'SettingsPage', 'OnBoardingPage'].join(' > '))
    app.send(finishOnBoardPage())
    expect(app.pages()).toBe(work.join(' > '))
  })
})

it.each([
  ['an unknown truck', { data: {} }, 'equipmentNotFound'],
  ['a server that is away', unreachable, 'unreachable'],
])('the key of %s is marked for what is wrong', async (_, answer, error) => {
  const app = await createTestApp()
  const form = createForm()
  app.answers.fetchEquipment = answer
  app.send(
    formAsyncValidation(equipmentFieldCheck({ form, equipment: 'T-12', afterSuccessAsyncValidation: [] })),
  )
  await settle()
  expect(form.errors).toEqual({ equipment: error })
})

describe('a set-up code', () => {
  const code = { server: SERVER, login: 'dana', password: 'secret', equipment: 'T-12', auto: true }
  const scan = (form: FormHandle, data: unknown) => ({
    type: READ_FIELD_QR_CODE.SUCCEEDED,
    payload: { args: { field: 'login', form, prompt: '' }, data },
  })

  it('brings a known driver to the route at a tap', async () => {
    const app = await startLoggedIn()
    app.send(requestApiCall('logout', {}, LOGOUT))
    await settle()

    const loginForm = createForm(() => app.send(login(loginForm.values.password)))
    app.send(scan(loginForm, code))
    await settle()
    expect(loginForm.values).toEqual({ username: 'dana', password: 'secret' })
    expect(app.pages()).toBe(`${LOGIN_PAGE} > RouteLoadPage`)

    const routeForm = createForm()
    app.send(tryToContinueLoading(routeForm))
    expect(routeForm.values).toEqual({ equipment: 'T-12' })
    expect(routeForm.submit).toHaveBeenCalledOnce()
    expect(app.read(getQRCodeData)).toEqual({ equipment: 'T-12', auto: false })
  })

  it('stops submitting after a refused login', async () => {
    const app = await createTestApp()
    app.send(resetNavigation(['SettingsPage', 'LoginPage']))
    app.answers.login = refused(403)
    const form = createForm(() => app.send(login()))
    app.send(scan(form, code))
    await settle()
    app.send(tryToContinueLoading(form))
    expect(form.submit).toHaveBeenCalledOnce()
  })

  it("may be another system's: only what is of use gets in", async () => {
    const app = await createTestApp()
    app.send(resetNavigation(['SettingsPage', 'LoginPage']))
    const form = createForm()
    app.send(
      scan(form, { login: { name: 'dana' }, password: null, equipment: 12, auto: 'yes', color: 'red' }),
    )
    expect(app.read(getQRCodeData)).toEqual({ equipment: '12' })
    expect(form.values).toEqual({})
    app.send(load({ qrcode: { login: { name: 'dana' } } }))
    expect(app.read(getQRCodeData)).toEqual({})
  })

  it('may be a mere name', async () => {
    const app = await createTestApp()
    app.send(resetNavigation(['SettingsPage', 'LoginPage']))
    const form = createForm()
    app.send(scan(form, 4711))
    expect(form.values).toEqual({ username: '4711' })
    expect(form.submit).not.toHaveBeenCalled()
  })
})

describe('passwords', () => {
  it.each([
    ['the driver', false],
    ['the driver, after somebody who is none,', true],
  ])('are changed when they have expired, and %s is in', async (_, isAfterAnother) => {
    const app = await createTestApp()
    app.send(resetNavigation(['SettingsPage', 'LoginPage']))
    if (isAfterAnother) {
      app.answers.fetchDriver = { error: { notDriver: true } }
      app.send(requestApiCall('login', { username: 'office', password: 'x' }, LOGIN))
      await settle()
      delete app.answers.fetchDriver
    }
    app.answers.login = refused(403, { error: 'CredentialsExpiredException' })
    app.answers.fetchPasswordHints = { data: [{ rule: '.{8}', resource: 'x', status: 'NOT_OK' }] }
    const typed = { username: 'dana', password: 'secret', ignoreCallsAfterLogin: app.read(isLoggedIn) }
    app.send(requestApiCall('login', typed, LOGIN))
    await settle()
    expect(app.pages()).toBe(`${LOGIN_PAGE} > ChangePasswordPage`)
    expect(app.read(getPasswordErrorText)).toBe('loader.session.expired')

    delete app.answers.login
    const change = { currentPassword: 'secret', newPassword: 'new secret', confirmNewPassword: 'new secret' }
    const request = requestApiCall('changePassword', { username: 'dana', ...change }, CHANGE_PASSWORD)
    app.answers.changePassword = refused(412, { errorMessage: { message: 'loader.login.error' } })
    app.send(request)
    await settle()
    expect(app.read(getPasswordErrorText)).toBe('loader.login.error')

    app.answers.changePassword = refused(412, { errorMessage: { message: 'Password.tooPlain' } })
    app.send(request)
    await settle()
    expect(app.read(getPasswordErrorText)).toBe('error.id.unknown')

    delete app.answers.changePassword
    app.send(request)
    await settle()
    expect(app.pages()).toBe(`${LOGIN_PAGE} > RouteLoadPage`)
    expect(await app.credentials.get()).toBe('new secret')
  })

  it('are never stored, and forgotten with the logout', async () => {
    const app = await startLoggedIn()
    await app.services.saved()
    const stored = JSON.stringify([...(await app.storage.readAll('')).values()])
    expect(stored).toContain(app.read(getSha256Password))
    expect(stored).not.toContain('secret')
    expect(await app.credentials.get()).toBe('secret')

    app.send(requestApiCall('logout', {}, LOGOUT))
    await settle()
    expect(await app.credentials.get()).toBeUndefined()
  })

  it('are forgotten by a logout right after the login, too', async () => {
    const app = await startLoggedIn()
    const { payload } = requestApiCall('login', { username: 'dana', password: 'secret' }, LOGIN)
    app.send({ type: LOGIN.SUCCEEDED, payload: { args: payload.args, data: {} } })
    app.send(requestApiCall('logout', {}, LOGOUT))
    await settle()
    expect(await app.credentials.get()).toBeUndefined()
  })
})

describe('texts', () => {
  it.each([
    ['pt-BR', 'pt-BR', 'BRL', 'km', 'Salvar'],
    ['es_MX', 'es-MX', 'MXN', 'km', 'Guardar'],
    ['nl_NL', 'nl-NL', 'USD', 'km', 'Save'],
  ])("of the server's %s are the language's own", async (language, tag, currency, distance, save) => {
    const app = await createTestApp()
    app.answers.fetchI18nLocaleList = { data: { Here: { description: 'Here', language } } }
    app.send(saveSettings(createForm(), { server: SERVER }))
    await settle()
    app.send(changeLanguage('Here'))
    await vi.waitUntil(() => app.read(isLanguageShown), 5000)
    const { locale, messages } = app.read(getI18n)
    expect([
      locale,
      app.read(getCurrency),
      app.read(getBigDistanceUnit),
      messages['driver.button.save'],
    ]).toEqual([tag, currency, distance, save])
    expect(app.calls.at(-1)).toMatchObject({ name: 'fetchI18nData', args: { locale: language } })
  })

  const here = { description: 'Español (Chile)', language: 'es_CL', dateFormat: 'dd/MM/yyyy' }

  it.each([
    ['the driver', 'Español', {}],
    ['a set-up code', 'es_CL', { Español: { description: 'Español', language: 'es' } }],
  ])(
    'and dates are the country’s, also where %s chose before the server was known',
    async (_, chosen, others) => {
      const app = await createTestApp()
      app.answers.fetchI18nLocaleList = { data: { ...others, [here.description]: here } }
      app.send(changeLanguage(chosen))
      await vi.waitUntil(() => app.read(isLanguageShown), 5000)
      app.send(saveSettings(createForm(), { server: SERVER }))
      await settle()
      expect([app.read(getI18n).locale, app.read(getLanguage), app.read(getLocaleDateFormat)]).toEqual([
        'es-CL',
        here.description,
        here.dateFormat,
      ])
      expect(app.calls.at(-1)).toMatchObject({ name: 'fetchI18nData', args: { locale: 'es_CL' } })
    },
  )

  it('and dates are the country’s after an update of an app that had kept to the language', async () => {
    const app = await createTestApp()
    const i18n = { language: 'Español', locale: 'es', localeList: { [here.description]: here } }
    app.send(load({ i18n }))
    expect([app.read(getLocale), app.read(getLocaleDateFormat)]).toEqual([here.language, here.dateFormat])
  })

  const text = (value: string, language: string, updatedAt: string) => ({
    key: 'driver.button.save',
    value,
    updatedAt,
    i18nlocale: { language },
  })

  it("are the company's own where it has some, for each language", async () => {
    const app = await startLoggedIn()
    app.answers.fetchI18nLocaleList = { data: { Nederlands: { description: 'Nederlands', language: 'nl' } } }
    app.answers.fetchI18nData = { data: [text('Bewaren', 'nl', '2024-03-01T00:00:00Z')] }
    app.send(saveSettings(createForm(), { server: SERVER }))
    await settle()

    app.send(changeLanguage('Nederlands'))
    await settle()
    expect(app.read(getLocale)).toBe('nl')
    expect(app.read(getMessages)).toMatchObject({
      'driver.button.save': 'Bewaren',
      'loader.server.connected': expect.stringContaining('Connected'),
    })

    app.send(changeLanguage('Nederlands'))
    await settle()
    const asked = app.calls.filter(({ name }) => name === 'fetchI18nData').map(({ args }) => args)
    expect(asked.slice(-2)).toMatchObject([
      { locale: 'nl', updatedAt: undefined },
      { locale: 'nl', updatedAt: '2024-03-01T00:00:00Z' },
    ])
  })
})
