import { getLanguage } from '../i18n/selectors'
import type { FormHandle } from '../kit/useFormHandle'
import { setSettings } from '../session/settings/actions'
import { toServerAddress } from '../session/settings/serverAddress'
import { formAsyncValidation } from './form/actions'
import { serverFieldCheck } from './form/fieldChecks'

/** Takes what was typed once a server answers at the address. */
export const saveSettings = (
  form: FormHandle,
  typed: { readonly server: string; readonly phone?: string },
) => {
  const server = toServerAddress(typed.server)
  return formAsyncValidation(
    serverFieldCheck({
      form,
      server,
      afterSuccessAsyncValidation: ({ state }) =>
        setSettings({ ...typed, server, language: getLanguage(state) }),
    }),
  )
}
