import { createSelector } from 'reselect'
import { getLocale } from '../../i18n/selectors'
import { findBillingAppliedRule } from '../../route/rules/billingRules'
import {
  getBillingAppliedRules,
  getDocument,
  getDocumentBillingAppliedRules,
  getLocationLanguage,
  getTemplate,
} from '../../route/selectors'
import type { DocumentTemplate } from '../../server/operations/documents'
import type { RootState } from '../../store/state'
import {
  BILLING_DOCUMENT_TEMPLATE_EMAIL_TYPE,
  evaluateTemplateExpression,
  SUBJECT_EMAIL_COMPONENT,
} from '../templates'

const getEmailBillingAppliedRules = createSelector([getDocumentBillingAppliedRules], rules =>
  rules.filter(({ templates = [] }) =>
    templates.some(
      ({ documentTemplateType }) => documentTemplateType === BILLING_DOCUMENT_TEMPLATE_EMAIL_TYPE,
    ),
  ),
)

/** The office writes its documents in several forms, and e-mails among them: without one nothing could be sent. */
export const isAllowedEmail = (state: RootState): boolean =>
  getBillingAppliedRules(state).some(({ templates = [] }) => templates.length > 1) &&
  getEmailBillingAppliedRules(state).length > 0

/** A part of the e-mail, in the customer's language if it's written in that. An e-mail is never empty. */
export const getEmailComponent =
  (component: string) =>
  (state: RootState): DocumentTemplate | undefined => {
    const rule = findBillingAppliedRule({
      billingAppliedRules: getEmailBillingAppliedRules(state),
      emailComponent: component,
    })
    return getTemplate(rule?.templates, undefined, getLocationLanguage(state)?.value || getLocale(state))
  }

/** What the subject can speak of. */
interface MailedDocument {
  readonly order?: { readonly orderClass?: object }
  readonly orderClass?: object
  readonly paymentMethod?: object
  readonly location?: object
}
export function getSubjectComponent(state: RootState): string {
  const {
    order,
    orderClass = order?.orderClass,
    paymentMethod,
    location,
  }: MailedDocument = getDocument(state) ?? {}
  return evaluateTemplateExpression({
    template: getEmailComponent(SUBJECT_EMAIL_COMPONENT)(state),
    order,
    orderClass,
    paymentMethod,
    location,
  })
}
