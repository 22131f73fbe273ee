import { requestApiCall } from '../../calls/connectivity/actions'
import { FETCH_EQUIPMENT } from '../../equipment/actions'
import { FETCH_I18N_LOCALE_LIST } from '../../i18n/actions'
import { type BuildInfo, buildInfo } from '../../platform/buildInfo'
import { toServerAddress } from '../../session/settings/serverAddress'
import type { AsyncFieldValidation, FieldError } from './actions'

export const requiredField = (value?: string): FieldError | undefined =>
  value?.trim() ? undefined : 'required'

/** Passwords go to the address: it must be one of the maker's, and encrypted. */
export function validateServer(
  typed: string,
  { QA, makerDomain }: Pick<BuildInfo, 'QA' | 'makerDomain'> = buildInfo,
): FieldError | undefined {
  if (QA) return undefined
  const address = toServerAddress(typed)
  if (['https://', 'https://-1'].includes(address)) return 'required'
  const host = URL.canParse(address) ? new URL(address).hostname : ''
  return host.endsWith(`.${makerDomain}`) && address === `https://${host}` ? undefined : 'url'
}

type Submission = Pick<AsyncFieldValidation, 'form' | 'afterSuccessAsyncValidation'>

/** Whether a server answers at the address. */
export const serverFieldCheck = ({
  server,
  ...submission
}: Submission & { readonly server: string }): readonly AsyncFieldValidation[] => [
  {
    ...submission,
    field: 'server',
    error: 'serverNotFound',
    request: requestApiCall('fetchI18nLocaleList', { server }, FETCH_I18N_LOCALE_LIST),
  },
]

/** Whether there is equipment with the key. */
export const equipmentFieldCheck = ({
  equipment,
  ...submission
}: Submission & { readonly equipment: string }): readonly AsyncFieldValidation[] => [
  {
    ...submission,
    field: 'equipment',
    error: 'equipmentNotFound',
    errorOffline: 'unreachable',
    request: requestApiCall('fetchEquipment', { equipmentKey: equipment }, FETCH_EQUIPMENT),
    successEvaluator: data => Object.keys(data ?? {}).length > 0,
  },
]
