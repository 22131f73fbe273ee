import { expect, it } from 'vitest'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { requestPluginCall } from '../src/calls/phone/actions'
import { READ_FIELD_QR_CODE } from '../src/login/qrcode/actions'
import { QRCODE, QRCODE_SCAN_FUNCTION } from '../src/platform/phone/calls'
import { getPushKey } from '../src/plugins/pushNotification/selectors'
import { CHANGE_PASSWORD } from '../src/session/security/actions'
import { getSha256Password } from '../src/session/security/selectors'
import { helperLoginPopupActions } from '../src/ui/actions'
import { app, device, logIn, simulator, startEachTestAnew, until } from './driverApp'

const PASSWORDS = ['Camion-12', 'from-the-helper', 'from-the-code', 'Camion-13']

startEachTestAnew()

it('leaves no password in storage, in a dump or in the record of actions', async () => {
  await logIn(app, simulator)

  await until(() => app.read(getSha256Password) && app.read(getPushKey))
  const firstDigest = app.read(getSha256Password)
  app.send(helperLoginPopupActions.savePopUpData({ password: 'from-the-helper' }))
  app.phone.controls.setNextScan(JSON.stringify({ login: 'lucia', password: 'from-the-code' }))
  const form = { setValue: () => {}, setError: () => {}, submit: () => {} }
  app.send(
    requestPluginCall(QRCODE, QRCODE_SCAN_FUNCTION, { prompt: '', field: 'login', form }, READ_FIELD_QR_CODE),
    requestApiCall(
      'changePassword',
      {
        username: 'lucia',
        currentPassword: 'Camion-12',
        newPassword: 'Camion-13',
        confirmNewPassword: 'Camion-13',
      },
      CHANGE_PASSWORD,
    ),
  )
  await until(() => app.read(({ qrcode }) => qrcode.password))
  await until(() => app.read(getSha256Password) !== firstDigest)
  await app.services.saved()

  // All of them are in the app's memory right now, so this finds what leaks.
  expect(JSON.stringify(app.store.getState())).toContain('from-the-helper')
  const dump = app.services.reports.getReadableExtraInfo()
  const traces = JSON.stringify([...(await device.storage.readAll(''))]) + dump
  expect(traces).toContain('lucia')
  for (const password of PASSWORDS) expect(traces).not.toContain(password)
  // The phone keeps the digest for a login without a network, and nobody else gets it.
  expect(dump).not.toContain(app.read(getSha256Password))
  expect(dump).not.toContain(app.read(getPushKey))
})
