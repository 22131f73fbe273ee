import { createSelector } from 'reselect'
import {
  getCancelReasons,
  getReasonCodeReasons,
  getUndeliverableReasons,
} from '../../configuration/reasonSelectors'
import { getActiveDriver, getLocation } from '../../driver/selectors'
import { findBillingAppliedRule } from '../../route/rules/billingRules'
import {
  getActiveLineItems,
  getActiveOrders,
  getActiveStops,
  getAllPaymentsToSelect,
  getDocumentBillingAppliedRules,
  getIntlFromProps,
  getOrderInvoices,
  getOrderPaymentsRegisteredByOrder,
  getRawOrganizations,
  getRawRoute,
  getTotalAmount,
  getTotalAmountByType,
} from '../../route/selectors'
import type { Id } from '../../server/records'
import { getToday } from '../../ui/today'
import { groupBy } from '../../util/collections'
import { toAmountText } from '../invoices/totals'
import { PRINT_TYPE_REPORT } from '../templates'
import { reportBills } from './reportedBills'
import { sumUpBankChecks } from './reportedChecks'

const getReasons = createSelector(
  [getReasonCodeReasons, getUndeliverableReasons, getCancelReasons],
  (items, undeliverable, canceled) => ({ items, undeliverable, canceled }),
)
const getRouteFields = createSelector([getRawRoute, getRawOrganizations], (route, organizations) =>
  route
    ? {
        routeKey: route.key,
        routeDate: route.date,
        organizationKey: organizations[route.organization ?? '']?.key,
      }
    : {},
)
const getStopsById = createSelector(
  [getActiveStops],
  stops => new Map(stops.map(stop => [stop.id as Id | undefined, stop])),
)
const getReportedBills = createSelector(
  [
    getActiveOrders,
    getActiveLineItems,
    getStopsById,
    getDocumentBillingAppliedRules,
    getOrderInvoices,
    getReasons,
  ],
  (orders, lineItems, stops, billingAppliedRules, printed, reasons) =>
    reportBills(orders, {
      stops,
      lineItemsOf: groupBy(lineItems, ({ orderId }) => orderId),
      billingAppliedRules,
      getPrinted: ({ id, key = '' }) => printed[id] ?? printed[key],
      reasons,
    }),
)
const getReportedChecks = createSelector(
  [getOrderPaymentsRegisteredByOrder, getStopsById, getToday],
  sumUpBankChecks,
)
const getReportTemplate = createSelector([getDocumentBillingAppliedRules], billingAppliedRules => {
  const { template, templates } =
    findBillingAppliedRule({ billingAppliedRules, word: 'documentReport' }) ?? {}
  return template?.value ?? templates?.[0]?.value ?? ''
})

/** All documents of the day, with the money that was taken. Each page has a selector of its own. */
export const generateDocumentReportSelector = () =>
  createSelector(
    [
      getReportTemplate,
      getRouteFields,
      getReportedBills,
      getReportedChecks,
      getAllPaymentsToSelect,
      getTotalAmount,
      getTotalAmountByType,
      getActiveDriver,
      getLocation,
      getIntlFromProps,
    ],
    (
      template,
      routeFields,
      reportedBills,
      checks,
      payments,
      total,
      { debit, credit },
      driver,
      company,
      intl,
    ) => ({
      template,
      data: {
        name: PRINT_TYPE_REPORT,
        userKey: driver.key,
        companyName: company.description ?? '',
        documentQuantity: toAmountText(total),
        quantityCounted: toAmountText(debit),
        quantityCredit: toAmountText(credit),
        allPayments: payments.map(({ description, total, shouldTranslate }) => ({
          description: shouldTranslate ? intl.formatMessage({ id: description as never }) : description,
          amount: toAmountText(total),
        })),
        ...checks,
        ...routeFields,
        reportedBills,
      },
    }),
  )
