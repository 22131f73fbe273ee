import english from './messages/en.json'

/** All texts by their keys. */
export type Messages = Readonly<typeof english>

interface BaseLocale {
  /** The language's own name, by which the driver chooses it. */
  readonly description: string
  readonly currency: string
  readonly bigDistanceUnit: 'km' | 'mi'
}

/** The languages that the app knows by itself. */
export const i18nBase: Readonly<Record<string, BaseLocale>> = {
  de: { description: 'Deutsch', currency: 'EUR', bigDistanceUnit: 'km' },
  en: { description: 'English', currency: 'USD', bigDistanceUnit: 'mi' },
  es: { description: 'Español', currency: 'MXN', bigDistanceUnit: 'km' },
  fr: { description: 'Français', currency: 'EUR', bigDistanceUnit: 'km' },
  it: { description: 'Italiano', currency: 'EUR', bigDistanceUnit: 'km' },
  ja: { description: '日本語', currency: 'JPY', bigDistanceUnit: 'km' },
  pt: { description: 'Português', currency: 'BRL', bigDistanceUnit: 'km' },
  ru: { description: 'русский', currency: 'RUB', bigDistanceUnit: 'km' },
  th: { description: 'ไทย', currency: 'THB', bigDistanceUnit: 'km' },
}
export const DEFAULT_LOCALE = 'en'

/** Servers also name the country, as "pt-BR" or "pt_BR"; the app's languages have none. */
export const languageOf = (locale: string): string => locale.split(/[-_]/)[0]?.toLowerCase() ?? locale
export const getBaseLocale = (locale: string): BaseLocale | undefined => i18nBase[languageOf(locale)]

/** As numbers and dates are written with. */
export const toLanguageTag = (locale: string): string => locale.replaceAll('_', '-')

/** What the server is asked for, beside the phone's own texts. */
export const requiredKeys: readonly string[] = Object.keys(english)

/** English is there from the start, the other languages once they're needed. */
const loaded = new Map<string, Messages>([[DEFAULT_LOCALE, english]])
const files = import.meta.glob<Messages>(['./messages/*.json', '!./messages/en.json'], { import: 'default' })

/** Makes sure that `getBaseMessages` knows a language that the app has. */
export async function loadBaseMessages(locale: string): Promise<void> {
  const language = languageOf(locale)
  const load = files[`./messages/${language}.json`]
  if (load && !loaded.has(language)) loaded.set(language, await load())
}

/** English, for a language that only the server knows or that couldn't be loaded. */
export const getBaseMessages = (locale: string): Messages => loaded.get(languageOf(locale)) ?? english
