import { createAnswers } from '../server/callSet'
import { type ActionType, action } from '../store/action'

const answers = createAnswers('i18n')

export const FETCH_I18N_DATA = answers('FETCH_I18N_DATA')
/** Its answer also shows that a server is there. */
export const FETCH_I18N_LOCALE_LIST = answers('FETCH_I18N_LOCALE_LIST')

/** Carries the language's name or its code. */
export const CHANGED_LANGUAGE = 'i18n/CHANGED_LANGUAGE' as ActionType<string>
export const changeLanguage = action(CHANGED_LANGUAGE)

/** The texts of this locale are there: all that's on screen changes at once. */
export const SHOWN_LOCALE = 'i18n/SHOWN_LOCALE' as ActionType<string>
export const showLocale = action(SHOWN_LOCALE)

/** They were another company's. */
export const FORGOT_SERVER_TEXTS = 'i18n/FORGOT_SERVER_TEXTS' as ActionType
export const forgetServerTexts = action(FORGOT_SERVER_TEXTS)
