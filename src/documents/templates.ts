import mustache from 'mustache'
import type { DocumentTemplate } from '../server/operations/documents'
import { evaluate } from '../util/expression'
import { isRecord, type PlainRecord } from '../util/record'

// What is printed, and the parts of an e-mail, as the server names them.
export const PRINT_TYPE_REPORT = 'report'
export const BILLING_DOCUMENT_TEMPLATE_EMAIL_TYPE = 'EMAIL'
export const SUBJECT_EMAIL_COMPONENT = 'SUBJECT'
export const BODY_EMAIL_COMPONENT = 'BODY'
export const ATTACHMENT_EMAIL_COMPONENT = 'ATTACHMENT'

/** Fields of a document that its calculations see wherever they stand. */
const SHARED_FIELDS = ['order', 'location', 'paymentMethod', 'stop', 'route', 'orderPayments']

/** Records and lists have no text. */
const hasText = (value: unknown) => typeof value !== 'object' || value === null

function calculate(expression: string, data: PlainRecord): string {
  const result = evaluate(expression, { data })
  return result.ok && hasText(result.value) ? String(result.value ?? '') : ''
}

/**
 * Fills in a template in Mustache. The text of a section named `applyCalculation` is an expression: it sees, as
 * `data`, the record around it, such as the row of a list, and behind it the shared fields of the document.
 */
export function renderDocumentTemplate(
  template: string,
  data: PlainRecord,
  sharedFields: readonly string[] = SHARED_FIELDS,
): string {
  const shared = Object.fromEntries(
    sharedFields.filter(field => (data[field] ?? null) !== null).map(field => [field, data[field]]),
  )
  const applyCalculation = () =>
    function (this: unknown, expression: string) {
      return calculate(expression, { ...shared, ...(isRecord(this) && this) })
    }
  try {
    return mustache.render(template, { ...data, applyCalculation })
  } catch {
    // A broken template is shown as it stands, so that the office sees what's wrong.
    return template
  }
}

/** The template goes through lists, and none has anything in it: the heads of its tables would be all that's left. */
export function hasOnlyEmptyLists(template: string, data: PlainRecord): boolean {
  const lists = Object.entries(data).flatMap(([name, value]) =>
    Array.isArray(value) && new RegExp(`{{#\\s*${name}\\s*}}`).test(template) ? [value] : [],
  )
  return lists.length > 0 && lists.every(({ length }) => length === 0)
}

interface SubjectInputs {
  readonly template: DocumentTemplate | undefined
  readonly order?: object
  readonly paymentMethod?: object
  readonly orderClass?: object
  readonly location?: object
}

/** The subject of an e-mail is an expression, or a plain text, which stands for itself. */
export function evaluateTemplateExpression({
  template,
  order = {},
  paymentMethod = {},
  orderClass = {},
  location = {},
}: SubjectInputs): string {
  const text = template?.value ?? ''
  const result = evaluate(text, { order, paymentMethod, orderClass, location })
  return result.ok && hasText(result.value) ? String(result.value || '') : text
}
