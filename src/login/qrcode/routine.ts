import { requestApiCall } from '../../calls/connectivity/actions'
import { FETCH_EQUIPMENT } from '../../equipment/actions'
import { changeLanguage } from '../../i18n/actions'
import type { FormHandle } from '../../kit/useFormHandle'
import { read, send } from '../../store/effects'
import { latest, type Routine } from '../../store/watch'
import { getCurrentNavigation } from '../../ui/selectors'
import {
  clearFieldQRCodeData,
  disableAutoSubmit,
  READ_FIELD_QR_CODE,
  TRY_TO_CONTINUE_LOADING,
} from './actions'
import { getQRCodeData, isLoading } from './selectors'

/** Gives the form on screen what is meant for it. */
function* fillForm(form: FormHandle) {
  const { server, locale, login, password, equipment, auto } = yield* read(getQRCodeData)
  switch ((yield* read(getCurrentNavigation)).component) {
    case 'SettingsPage':
      if (locale) yield* send(changeLanguage(locale))
      if (!server) return
      form.setValue('server', server)
      if (!auto) return
      form.submit()
      return yield* send(clearFieldQRCodeData('server', 'locale'))

    case 'LoginPage':
      yield* send(clearFieldQRCodeData('server', 'locale'))
      if (login) form.setValue('username', login)
      if (!password) return
      form.setValue('password', password)
      if (!auto) return
      form.submit()
      return yield* send(clearFieldQRCodeData('login', 'password'))

    case 'RouteLoadPage':
      if (!equipment) return
      yield* send(clearFieldQRCodeData('server', 'locale', 'login', 'password'))
      form.setValue('equipment', equipment)
      // Submitting looks for the equipment too.
      if (auto) return form.submit()
      return yield* send(requestApiCall('fetchEquipment', { equipmentKey: equipment }, FETCH_EQUIPMENT))

    case 'HosTypeSelectionPage':
      return

    default:
      yield* send(disableAutoSubmit())
  }
}

export const qrcodeRoutine = [
  latest(READ_FIELD_QR_CODE.SUCCEEDED, ({ payload: { args } }) => fillForm(args.form)),
  latest(TRY_TO_CONTINUE_LOADING, function* ({ payload: form }) {
    if (yield* read(isLoading)) yield* fillForm(form)
    // A code goes as far as the page after the one on which it was scanned.
    yield* send(disableAutoSubmit())
  }),
] satisfies Routine
