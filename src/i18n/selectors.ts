import { createSelector } from 'reselect'
import type { NativeResourceMessage } from '../platform/phone/calls'
import type { Time } from '../server/records'
import type { RootState } from '../store/state'
import { getBaseLocale, getBaseMessages, i18nBase, type Messages, toLanguageTag } from './base'
import { i18nNativeResources } from './nativeResources'

const DEFAULT_DATE_FORMAT = 'MM/dd/yyyy'

export const getLocale = ({ i18n }: RootState) => i18n.locale
export const getLanguage = ({ i18n }: RootState) => i18n.language
const getLocaleList = ({ i18n }: RootState) => i18n.localeList
export const isFetching = ({ i18n }: RootState) => i18n.isFetching
/** The server is asked for texts that were changed later. */
export const getUpdatedAt = ({ i18n }: RootState): Time | undefined => i18n.updatedAt[i18n.locale]
/** False while the texts of another language are still on screen. */
export const isLanguageShown = ({ i18n }: RootState) => i18n.shownLocale === i18n.locale

export const getMessages = createSelector(
  [({ i18n }: RootState) => i18n.shownLocale, ({ i18n }: RootState) => i18n.texts],
  (locale, texts): Messages => ({ ...getBaseMessages(locale), ...texts[locale] }),
)
/** What texts, numbers and dates are written with. */
export const getI18n = createSelector(
  [({ i18n }: RootState) => i18n.shownLocale, getMessages],
  (locale, messages) => ({ locale: toLanguageTag(locale), messages }),
)

export const getCurrency = (state: RootState) => getBaseLocale(getLocale(state))?.currency ?? 'USD'
export const getBigDistanceUnit = (state: RootState) =>
  getBaseLocale(getLocale(state))?.bigDistanceUnit ?? 'km'

const LANGUAGES = Object.values(i18nBase).map(({ description }) => description)
/** The server's languages, or the app's own as long as no server was asked. */
export const getAvailableLanguages = createSelector([getLocaleList], locales => {
  const names = Object.values(locales).map(({ description }) => description)
  return names.length > 0 ? names : LANGUAGES
})
export const getLocaleDateFormat = (state: RootState) =>
  getLocaleList(state)[getLanguage(state)]?.dateFormat ?? DEFAULT_DATE_FORMAT

const nativeKeys: ReadonlySet<string> = new Set(Object.values(i18nNativeResources))
/** The texts that the phone itself shows, for its own database. */
export const getMessagesToNativeLayer = (state: RootState, now: Time): readonly NativeResourceMessage[] => {
  const i18nlocale = { description: getLanguage(state), language: getLocale(state), id: 10000 }
  return Object.entries(getMessages(state))
    .filter(([key]) => nativeKeys.has(key))
    .map(([key, value]) => ({ i18nlocale, key, value, updatedAt: now }))
}
