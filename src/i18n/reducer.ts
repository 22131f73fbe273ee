import type { Draft } from 'immer'
import { LOAD } from '../persistence/actions'
import type { LocaleRecord } from '../server/configurationRecords'
import type { Table, Time } from '../server/records'
import { createReducer, on } from '../store/reducer'
import {
  CHANGED_LANGUAGE,
  FETCH_I18N_DATA,
  FETCH_I18N_LOCALE_LIST,
  FORGOT_SERVER_TEXTS,
  SHOWN_LOCALE,
} from './actions'
import { DEFAULT_LOCALE, getBaseLocale, i18nBase, type Messages, toLanguageTag } from './base'

interface I18nState {
  /** The name of the language that the driver chose. */
  readonly language: string
  /** Its code. */
  readonly locale: string
  /** The one on screen, until the texts of another are there. */
  readonly shownLocale: string
  /** The server's own texts, by locale. */
  readonly texts: Readonly<Record<string, Partial<Messages>>>
  /** When the newest of them was changed. */
  readonly updatedAt: Readonly<Record<string, Time>>
  /** The server's languages, by name. */
  readonly localeList: Table<LocaleRecord>
  readonly isFetching: boolean
}

const initialState: I18nState = {
  language: 'English',
  locale: DEFAULT_LOCALE,
  shownLocale: DEFAULT_LOCALE,
  texts: {},
  updatedAt: {},
  localeList: {},
  isFetching: false,
}

/**
 * Finds a language by its name or code. Where the server only has it for a country, that counts: its dates, texts and
 * papers go by it. Before the server's languages are known, it's the app's own, for the country that the code names.
 */
function findLanguage({ localeList }: I18nState, nameOrCode: string) {
  const offered = Object.values(localeList).filter(({ language }) => isFormattable(language))
  const [code] = Object.entries(i18nBase).find(([, { description }]) => description === nameOrCode) ?? [
    nameOrCode,
  ]
  const own = getBaseLocale(code)
  return (
    offered.find(({ language, description }) => description === nameOrCode || language === nameOrCode) ??
    offered.find(({ language = '' }) => own && getBaseLocale(language) === own) ??
    (own && isFormattable(code) ? { language: code, description: own.description } : undefined)
  )
}

function chooseLanguage(i18n: Draft<I18nState>, nameOrCode: string) {
  const found = findLanguage(i18n, nameOrCode)
  if (!found?.language) return
  i18n.language = found.description
  i18n.locale = found.language
}

/** Numbers and dates can't be written for a code that nobody knows. */
function isFormattable(locale?: string): locale is string {
  try {
    return locale !== undefined && Intl.getCanonicalLocales(toLanguageTag(locale)).length > 0
  } catch {
    return false
  }
}

export const reducer = createReducer<I18nState>(
  initialState,
  on(CHANGED_LANGUAGE, (i18n, nameOrCode) => chooseLanguage(i18n, nameOrCode)),
  on(SHOWN_LOCALE, (i18n, locale) => {
    i18n.shownLocale = locale
  }),
  on(FETCH_I18N_LOCALE_LIST.SUCCEEDED, (i18n, { data }) => {
    i18n.localeList = data
  }),
  // An older app didn't look for the server's own form of a language.
  on([FETCH_I18N_LOCALE_LIST.SUCCEEDED, LOAD], i18n => chooseLanguage(i18n, i18n.locale)),
  on(FETCH_I18N_DATA.REQUESTED, i18n => {
    i18n.isFetching = true
  }),
  on([FETCH_I18N_DATA.SUCCEEDED, FETCH_I18N_DATA.FAILED], i18n => {
    i18n.isFetching = false
  }),
  on(FETCH_I18N_DATA.SUCCEEDED, (i18n, { args: { locale = DEFAULT_LOCALE }, data }) => {
    const texts: Record<string, string> = { ...i18n.texts[locale] }
    for (const { key, value, updatedAt = '' } of data ?? []) {
      if (value) texts[key] = value
      if (Date.parse(updatedAt) > Date.parse(i18n.updatedAt[locale] ?? '1970'))
        i18n.updatedAt[locale] = updatedAt
    }
    i18n.texts[locale] = texts
  }),
  on(FORGOT_SERVER_TEXTS, i18n => {
    i18n.texts = {}
    i18n.updatedAt = {}
  }),
)

/** After a restart the texts of the chosen language are loaded anew, and no call runs any more. */
export const toStored = ({ shownLocale: _1, isFetching: _2, ...i18n }: I18nState): unknown => i18n

declare module '../store/state' {
  interface RootState {
    readonly i18n: ReturnType<typeof reducer>
  }
}
