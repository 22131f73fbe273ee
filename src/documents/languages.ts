import { createSelector } from 'reselect'
import { getLocale } from '../i18n/selectors'
import type { LanguageOption } from '../route/actions/documents'
import { getDocument, getDocumentBillingAppliedRules, getLocationLanguage } from '../route/selectors'
import type { RootState } from '../store/state'

/** Those in which the office writes its invoices. */
export const getAvailableInvoiceLanguages = createSelector(
  [getDocumentBillingAppliedRules],
  ([invoiceRule]): readonly LanguageOption[] =>
    (invoiceRule?.templates ?? []).flatMap(({ locale }) =>
      locale?.language ? { value: locale.language, label: locale.description } : [],
    ),
)
/** The one that the driver chose for the customer, or else the driver's own. */
const getSelectedLanguage = (state: RootState): LanguageOption | undefined => {
  const chosen = getLocationLanguage(state)
  return chosen?.value
    ? chosen
    : getAvailableInvoiceLanguages(state).find(({ value }) => value === getLocale(state))
}

/** In which it's written, also where the driver's own is none of the office's. */
export const getDocumentLocale = (state: RootState) => getSelectedLanguage(state)?.value ?? 'en'

/** What is about to be printed or sent. */
export const getDocumentWithLocale = createSelector([getDocument, getDocumentLocale], (document, locale) => ({
  ...document,
  locale,
}))
