import type { PaymentMethod } from '../../route/paymentMethod/reducer'
import type { GroupedStop } from '../../route/selectors'
import type { PricedLineItem, PricedOrder } from '../../route/selectors/orders/priceStop'
import type { SkuPrice } from '../../route/skuPrices'
import type { BillingAppliedRule } from '../../server/operations/documents'
import type { Id, OrderPaymentRecord, Table } from '../../server/records'

/** What the documents of a stop are made of, under the names that the office's formulas have for it. */
export interface InvoiceSources {
  readonly stop: Partial<GroupedStop>
  /** Those of the stop, by id. */
  readonly orders: Table<PricedOrder>
  readonly lineItems: Table<PricedLineItem>
  /** By the keys of the SKUs. */
  readonly skusPrices: Table<SkuPrice>
  readonly paymentMethods: Table<PaymentMethod>
  /** Those for documents. */
  readonly billingAppliedRules: readonly BillingAppliedRule[]
  readonly driverName?: string
  readonly getAllImplicitSkus: Table<Id>
  readonly routeOrigin?: object
  readonly driverLocale: string
  readonly activeRoute: object
  readonly paymentMethodsChangedToOrder: Table<{ readonly orderPayments: readonly OrderPaymentRecord[] }>
}

/** The same, with what's known of one of the orders. */
export interface OrderSources extends InvoiceSources {
  readonly location: GroupedStop['location']
  readonly isNewOrder: boolean
  readonly order: PricedOrder
  readonly paymentMethod?: PaymentMethod
  readonly billingAppliedRule: BillingAppliedRule
}
