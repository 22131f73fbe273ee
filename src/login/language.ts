import { requestApiCall } from '../calls/connectivity/actions'
import { services } from '../calls/services'
import {
  CHANGED_LANGUAGE,
  FETCH_I18N_DATA,
  FETCH_I18N_LOCALE_LIST,
  forgetServerTexts,
  showLocale,
} from '../i18n/actions'
import { loadBaseMessages } from '../i18n/base'
import { i18nNativeResources } from '../i18n/nativeResources'
import { getLocale, getUpdatedAt } from '../i18n/selectors'
import { LOAD } from '../persistence/actions'
import { LOGIN } from '../session/security/actions'
import { SETTINGS_SET } from '../session/settings/actions'
import { getServer, hasServerChanged } from '../session/settings/selectors'
import { call, read, send } from '../store/effects'
import { latest, type Routine } from '../store/watch'

function* showLanguage() {
  const locale = yield* read(getLocale)
  try {
    yield* call(loadBaseMessages, locale)
  } catch (error) {
    const { reports } = yield* services()
    reports.reportError({ error })
  }
  return showLocale(locale)
}

/** Asks for the texts that the company has changed since the last time. */
function* updateTexts(server?: string) {
  const updatedAt = yield* read(getUpdatedAt)
  const locale = yield* read(getLocale)
  return requestApiCall(
    'fetchI18nData',
    { server, updatedAt, locale, i18nNativeResources, ignoreLoadingFeedback: true },
    FETCH_I18N_DATA,
  )
}

/** Another server has other texts. The session may still belong to the old one, so the new one is named. */
function* onSettingsSet() {
  if (!(yield* read(hasServerChanged))) return yield* updateTexts()
  yield* send(forgetServerTexts())
  return yield* updateTexts(yield* read(getServer))
}

export const i18nRoutine = [
  latest([LOAD, CHANGED_LANGUAGE, FETCH_I18N_LOCALE_LIST.SUCCEEDED], showLanguage),
  latest(CHANGED_LANGUAGE, () => updateTexts()),
  latest(SETTINGS_SET, onSettingsSet),
  latest(LOGIN.SUCCEEDED, ({ payload: { args } }) =>
    args.ignoreCallsAfterLogin ? undefined : updateTexts(),
  ),
] satisfies Routine
