import type { Time } from '../records'

export const LANGUAGES = [
  { language: 'en', description: 'English', dateFormat: 'MM/dd/yyyy' },
  { language: 'es', description: 'Español', dateFormat: 'dd/MM/yyyy' },
  { language: 'pt', description: 'Português', dateFormat: 'dd/MM/yyyy' },
  { language: 'fr', description: 'Français', dateFormat: 'dd/MM/yyyy' },
  { language: 'de', description: 'Deutsch', dateFormat: 'dd.MM.yyyy' },
  { language: 'it', description: 'Italiano', dateFormat: 'dd/MM/yyyy' },
  { language: 'ja', description: '日本語', dateFormat: 'yyyy/MM/dd' },
  { language: 'ru', description: 'русский', dateFormat: 'dd.MM.yyyy' },
  { language: 'th', description: 'ไทย', dateFormat: 'dd/MM/yyyy' },
]

/** What the server says when it refuses something, and the notices of the phone that only the server has. */
const TEXTS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  'Route.Locked': {
    en: 'The office is changing this route. Please try again in a minute.',
    es: 'La oficina está cambiando esta ruta. Intente de nuevo en un minuto.',
  },
  EntityNotFound: {
    en: 'The office no longer knows this record.',
    es: 'La oficina ya no conoce este registro.',
  },
  'hos.eventOfLunchWasNotRegistered': {
    en: 'You have recorded no lunch today.',
    es: 'Hoy no registró ningún almuerzo.',
  },
  'hos.userNeedRegisterOffDuty': {
    en: 'Please record the end of your workday.',
    es: 'Registre el fin de su jornada.',
  },
}

export const serverTexts = (locales: readonly (typeof LANGUAGES)[number][], updatedAt: Time) =>
  Object.entries(TEXTS).flatMap(([key, texts]) =>
    locales.flatMap(i18nlocale => {
      const value = texts[i18nlocale.language]
      return value ? [{ key, value, updatedAt, i18nlocale, module: { key: 'VelmoraDriver' } }] : []
    }),
  )
