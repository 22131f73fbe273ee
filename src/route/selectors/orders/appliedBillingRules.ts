import { createSelector } from 'reselect'
import {
  BILLING_APPLIED_RULE_DOCUMENT_TYPE,
  BILLING_APPLIED_RULE_ORDER_TYPE,
  BILLING_APPLIED_RULE_REPORT_TYPE,
  getBillingAppliedRulesByType,
} from '../../rules/billingRules'
import { getBillingAppliedRules } from '../tables/documentFields'

const ofType = (type: string) =>
  createSelector([getBillingAppliedRules], rules => getBillingAppliedRulesByType(rules, type))

export const getOrderBillingAppliedRules = ofType(BILLING_APPLIED_RULE_ORDER_TYPE)
export const getDocumentBillingAppliedRules = ofType(BILLING_APPLIED_RULE_DOCUMENT_TYPE)
export const getReportBillingAppliedRules = ofType(BILLING_APPLIED_RULE_REPORT_TYPE)
