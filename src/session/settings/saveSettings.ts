import { type FormHandle, formAsyncValidation } from '../../app/form/actions'
import { serverFieldCheck } from '../../app/form/fieldChecks'
import { getLanguage } from '../../i18n/selectors'
import { setSettings } from './actions'

/** Takes what was typed once a server answers at the address. */
export const saveSettings = (
  form: FormHandle,
  typed: { readonly server: string; readonly phone?: string },
) => {
  const server = typed.server.trim()
  return formAsyncValidation(
    serverFieldCheck({
      form,
      server,
      afterSuccessAsyncValidation: ({ state }) =>
        setSettings({ ...typed, server, language: getLanguage(state) }),
    }),
  )
}
