import { asSent } from '../answers'
import { QUEUE_RETRY_POLICY } from '../http'
import { get, type Operation, orOlder, patch, path, post, query } from '../operation'
import { createFilters, where } from '../query'
import type { Id, Named, Ref } from '../records'
import { normalizePaymentMethods } from '../schemas'

interface PendingPayment {
  readonly paymentID: Id
  readonly amountPayed: number
  readonly paymentMethod?: Ref
  readonly paymentDocument?: string
}

const RESOLVE_PENDING_PAYMENT = '/RouteLocationPendingPayment/ResolvePendingPayment'

interface Invoice {
  /** Of an invoice that the server has already. */
  readonly orderInvoiceId?: Id
  readonly orderId?: Id
  readonly orderKey?: string
  readonly printedFormId?: string
  readonly generatedFormId: string
  readonly totalValue: number
  /** What is on the paper, for the phone alone. */
  readonly content?: string
}

interface InvoiceEmail {
  readonly orderId?: Id
  readonly orderKey?: string
  /** Addresses. */
  readonly to: readonly string[]
  readonly subject: string
  readonly body: string
  readonly attachment: string
  /** What is on the document, for the phone alone. */
  readonly content?: string
}

export interface DocumentTemplate {
  readonly id?: Id
  readonly value?: string
  readonly description?: string
  readonly documentTemplateType?: string
  readonly locale?: { readonly language?: string; readonly description?: string }
}

/** How prices and documents are made; the formulas and filters are expressions. */
export interface BillingAppliedRule extends Ref {
  /** "ORDER", "DOCUMENT" or "REPORT". */
  readonly billingAppliedRuleType?: string
  readonly filter?: string
  readonly consolidation?: string
  readonly lineItemUnitPrice?: string
  readonly lineItemDiscountFormula?: string
  readonly lineItemTaxFormula?: string
  readonly orderTaxFormula?: string
  readonly templates?: readonly DocumentTemplate[]
  /** The only one, from older servers. */
  readonly template?: DocumentTemplate
}

export interface MobileDocument extends Named {
  readonly documentTemplate?: DocumentTemplate
  readonly filter?: string
  readonly context?: string
}

/** A list: the first rule that fits counts. */
const billingRules = (...fields: readonly string[]) =>
  query(
    'BillingAppliedRule',
    createFilters(fields),
    where(),
    asSent<readonly BillingAppliedRule[] | undefined>,
  )

const fetchMobileDocumentTemplate: Operation<object, readonly MobileDocument[] | undefined> = (
  server,
  args,
) =>
  query(
    'MobileDocument',
    createFilters(['id', 'description', 'documentTemplate.*', 'filter', 'context']),
    where({ attr: 'module.key', eq: server.build.module }),
    asSent<readonly MobileDocument[] | undefined>,
  )(server, args)

export const documentOperations = {
  resolvePendingPayment: orOlder(
    post(
      RESOLVE_PENDING_PAYMENT,
      ({ paymentID, amountPayed, paymentDocument, paymentMethod }: PendingPayment) => ({
        id: paymentID,
        amountPayed,
        paymentDocument,
        paymentMethod,
      }),
    ),
    post(
      RESOLVE_PENDING_PAYMENT,
      ({ paymentID, amountPayed }) => ({ id: paymentID, amountPayed }),
      undefined,
      { withDefaultHeaders: true },
    ),
  ),
  fetchPaymentMethod: get(
    ({ organizationId }: { readonly organizationId: Id }) =>
      path`/PaymentMethod/RetrieveByOrganization/${organizationId}`,
    normalizePaymentMethods,
  ),

  addOrderInvoices: post(
    '/OrderInvoice',
    (invoice: Invoice) => ({
      order: invoice.orderKey ? { key: invoice.orderKey } : { id: invoice.orderId },
      printedFormId: invoice.printedFormId,
      generatedFormId: invoice.generatedFormId,
      totalValue: invoice.totalValue,
      delivered: false,
      orderInvoiceSource: 'SYSTEM',
      ...(invoice.orderInvoiceId && { id: invoice.orderInvoiceId }),
    }),
    asSent<Partial<Ref> | undefined>,
  ),
  deliverOrderInvoice: patch(
    '/OrderInvoice',
    ({ orderInvoiceId, delivered }: { readonly orderInvoiceId: Id; readonly delivered: boolean }) => ({
      id: orderInvoiceId,
      delivered,
    }),
    undefined,
    { retryPolicy: QUEUE_RETRY_POLICY },
  ),
  sendDocument: post(
    '/StopDocument/Deliver',
    ({ documentId, delivered }: { readonly documentId: Id; readonly delivered: boolean }) => ({
      id: documentId,
      delivered,
    }),
  ),
  sendInvoiceEmail: post(
    '/Invoice/SendEmail',
    ({ orderId, orderKey, to, body, subject, attachment }: InvoiceEmail) => ({
      orderId,
      orderKey,
      to,
      body,
      subject,
      attachment,
    }),
  ),

  fetchBillingAppliedRule: orOlder(
    billingRules('*', 'templates.*', 'templates.locale.*', 'billingAppliedRuleType'),
    billingRules('*', 'template.*', 'billingAppliedRuleType'),
    500,
  ),
  fetchMobileDocumentTemplate,
}
