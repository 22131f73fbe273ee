import type { BillingAppliedRule } from '../../server/operations/documents'
import type { Sizes, SkuRecord, Table } from '../../server/records'
import { add, multiply, roundAmount } from '../../util/decimal'
import { type ExpressionInputs, evaluate, findFault, getProperty } from '../../util/expression'
import { isRecord } from '../../util/record'
import { isNotDelivered, isPartiallyDelivered } from './deliveryOutcome'
import { atMostPlanned, isShort, type PricedItem } from './prices'
import { getFirstPlannedSlot } from './sizes'

/** What a billing rule is for. */
export const BILLING_APPLIED_RULE_DOCUMENT_TYPE = 'DOCUMENT'
export const BILLING_APPLIED_RULE_REPORT_TYPE = 'REPORT'
export const BILLING_APPLIED_RULE_ORDER_TYPE = 'ORDER'

export const CONSOLIDATION_TYPE = {
  DEBIT: 'DEBIT',
  CREDIT: 'CREDIT',
  NOT_APPLICABLE: 'NOT_APPLICABLE',
} as const

/** An amount as it counts towards what the customer pays. Without a consolidation it's a debit. */
export function applyConsolidationSign(amount: number, consolidation: string | undefined): number {
  if (consolidation === CONSOLIDATION_TYPE.NOT_APPLICABLE) return 0
  return consolidation === CONSOLIDATION_TYPE.CREDIT ? multiply(amount, -1) : amount
}

/** The customer pays for it. */
export const isDebit = ({ consolidationType }: { readonly consolidationType?: string }): boolean =>
  consolidationType !== CONSOLIDATION_TYPE.CREDIT && consolidationType !== CONSOLIDATION_TYPE.NOT_APPLICABLE

export const getBillingAppliedRulesByType = (
  rules: readonly BillingAppliedRule[],
  type: string,
): readonly BillingAppliedRule[] => rules.filter(rule => rule.billingAppliedRuleType === type)

/** Names that rules know, with what they stand for where there's nothing to give. */
type KnownNames = Readonly<Record<string, unknown>>
type Given<Names> = { readonly [Name in keyof Names]?: unknown }

const FILTER_NAMES = {
  orderClass: {},
  isNewOrder: undefined,
  allOrdersOfStop: [],
  order: {},
  paymentMethod: {},
  reasonCode: {},
  /** "bill" or "credit". */
  selfBillingType: '',
  stop: {},
  /** Line items. */
  items: [],
  /** "documentReport" for the report at the end of the day. */
  word: '',
  /** "SUBJECT", "BODY" or "ATTACHMENT". */
  emailComponent: '',
}

const DOCUMENT_NAMES = {
  stop: {},
  orders: {},
  lineItems: {},
  skusPrices: {},
  paymentMethods: {},
  billingAppliedRules: [],
  driverName: '',
  getAllImplicitSkus: {},
  routeOrigin: {},
  driverLocale: '',
  activeRoute: {},
  paymentMethodsChangedToOrder: {},
  location: {},
  isNewOrder: undefined,
  order: {},
  orderClass: {},
  orderSize: {},
  firstPlannedOrder: 0,
  firstActualOrder: 0,
  paymentMethodId: undefined,
  paymentMethod: {},
  billingAppliedRule: {},
  orderPayments: [],
  prevSubTotalItem: 0,
  skuPrice: undefined,
}

/** A formula knows the same names wherever it's used, so that a rule that prices the cart prices the order too. */
const FORMULA_NAMES = {
  lineItemTaxFormula: {
    lineItem: {},
    sku: {},
    skusPrices: {},
    /** The quantity that's charged, and the planned one. */
    unid: 0,
    qty: 0,
    isImplicitSku: false,
    isDelivery: false,
    isReturn: false,
    order: {},
    paymentMethod: {},
    skuPrice: undefined,
    unitTaxSize: 0,
    location: {},
  },
  orderTaxFormula: { ...DOCUMENT_NAMES, result: {} },
  lineItemUnitPrice: { ...DOCUMENT_NAMES, lineItem: {}, sku: {}, unitTaxSize: 0 },
  lineItemDiscountFormula: {
    ...DOCUMENT_NAMES,
    lineItem: {},
    sku: {},
    unitTaxSize: 0,
    price: 0,
    lineItemSize: {},
    planned: 0,
    actual: 0,
    unid: 0,
  },
}
type FormulaName = keyof typeof FORMULA_NAMES

const toInputs = (names: KnownNames, given: KnownNames): ExpressionInputs => ({
  getProperty,
  ...Object.fromEntries(Object.entries(names).map(([name, nothing]) => [name, given[name] ?? nothing])),
})

const FILTER_FUNCTIONS = {
  isPartialDelivery: (item: unknown) =>
    isRecord(item) && isPartiallyDelivered(item as Sizes) && isShort(item as PricedItem),
  isCancelled: (item: unknown) => isRecord(item) && isNotDelivered(item as Sizes),
}

const TEXT_NAMES = { filter: { ...FILTER_NAMES, ...FILTER_FUNCTIONS }, ...FORMULA_NAMES }

/** What of a rule the phone can't read, and so passes over. */
export const findUnreadable = (rule: BillingAppliedRule): readonly string[] =>
  Object.entries(TEXT_NAMES).flatMap(([field, names]) => {
    const text = rule[field as keyof typeof TEXT_NAMES]
    const fault = text && findFault(text, toInputs(names, {}))
    return fault ? [`${field}: ${fault}`] : []
  })

/** The first rule whose filter accepts what's given. The order of the rules is part of their meaning. */
export function findBillingAppliedRule({
  billingAppliedRules,
  ...given
}: Given<typeof FILTER_NAMES> & { readonly billingAppliedRules: readonly BillingAppliedRule[] }):
  | BillingAppliedRule
  | undefined {
  const inputs = { ...toInputs(FILTER_NAMES, given), ...FILTER_FUNCTIONS }
  return billingAppliedRules.find(({ filter = '' }) => {
    const result = evaluate(filter, inputs)
    return result.ok && result.value
  })
}

/** An amount; undefined where the rule has no such formula, or it can't be read or gives no number. */
export function evaluateFormula<Name extends FormulaName>(
  rule: BillingAppliedRule | undefined,
  name: Name,
  given: Given<(typeof FORMULA_NAMES)[Name]>,
): number | undefined {
  const result = evaluate(rule?.[name] ?? '', toInputs(FORMULA_NAMES[name], given))
  const amount = result.ok && typeof result.value !== 'object' ? Number(result.value) : Number.NaN
  return Number.isFinite(amount) ? amount : undefined
}

type Rule = BillingAppliedRule | undefined

/** A rule without such a formula is about quantities only. Undefined is a price that nobody knows, never 0. */
export const evaluateLineItemTaxFormula = ({
  billingAppliedRule: rule,
  ...given
}: Given<(typeof FORMULA_NAMES)['lineItemTaxFormula']> & { readonly billingAppliedRule: Rule }):
  | number
  | undefined => (rule?.lineItemTaxFormula ? evaluateFormula(rule, 'lineItemTaxFormula', given) : 0)

type TaxNames = Given<(typeof FORMULA_NAMES)['orderTaxFormula']> & { readonly result?: object }

/** With the tax that the rule puts on top, if any; undefined where one of them isn't known. */
export function withTax(rule: Rule, subTotal: number | undefined, names: TaxNames = {}) {
  if (subTotal === undefined) return undefined
  const result = { ...names.result, subTotalOrder: subTotal }
  const tax = rule?.orderTaxFormula ? evaluateFormula(rule, 'orderTaxFormula', { ...names, result }) : 0
  return tax === undefined ? undefined : { subTotal, tax }
}

/** What a line item costs by the office's formulas; undefined where they can't be read. */
export function priceByRule(
  rule: Rule,
  names: Omit<Parameters<typeof evaluateLineItemTaxFormula>[0], 'billingAppliedRule'>,
): number | undefined {
  const { skuPrice, location } = names
  const subTotal = evaluateLineItemTaxFormula({ ...names, billingAppliedRule: rule })
  const price = withTax(rule, subTotal, { skuPrice, location })
  return price && add(price.subTotal, price.tax)
}

interface TaxedItem {
  readonly unitTaxSize1?: number
  readonly unitTaxSize2?: number
  readonly unitTaxSize3?: number
}

export const getUnitTaxSize = ({ unitTaxSize1 = 0, unitTaxSize2 = 0, unitTaxSize3 = 0 }: TaxedItem): number =>
  [unitTaxSize1, unitTaxSize2].find(tax => tax > 0) ?? unitTaxSize3

interface LineInputs {
  readonly lineItem: PricedItem & TaxedItem & { readonly sku?: Pick<SkuRecord, 'key'> }
  readonly order: object
  /** By the keys of the SKUs. */
  readonly skusPrices: Table<object>
  readonly location?: object
  readonly paymentMethod?: object
}

/**
 * What is left of a short line item costs this by the office's rule; undefined where that says nothing of it. A gift stays
 * one, as does what has no price, and what was sold keeps the price that was agreed on: the office has it too.
 */
export function priceLineByRule(rule: Rule, inputs: LineInputs): number | undefined {
  const { lineItem, skusPrices } = inputs
  const { sku, isNew, plannedPrice } = lineItem
  if (!rule?.lineItemTaxFormula || isNew || !plannedPrice || !isShort(lineItem)) return
  const { plannedSize, actualSize } = getFirstPlannedSlot(lineItem)
  const price = priceByRule(rule, {
    ...inputs,
    sku,
    unid: actualSize,
    qty: plannedSize,
    skuPrice: skusPrices[sku?.key ?? ''],
    unitTaxSize: getUnitTaxSize(lineItem),
  })
  return price === undefined ? undefined : roundAmount(atMostPlanned(lineItem, price))
}
