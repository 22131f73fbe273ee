import type { ConsignedSkuRecord, Id, OrderInvoiceRecord, Ref, Table } from '../server/records'
import type { Entity, TableName } from '../server/schemas'

export type { Id, Ref, RouteStatus, SizeKind, SizeSlot, Sizes, Table, Time } from '../server/records'

// The records of the route as the phone keeps them: in tables, with the ids of other records in place of them.
// Most are just what the server sent. Here stands what the phone adds.

/** Why less, more, or something else was delivered than planned. */
type Reasons = {
  readonly [Field in `${'delivery' | 'over' | 'short' | 'damaged' | 'pickup'}ReasonCode`]?: Ref
}

/** The one that isn't marked `etaRoute` is driven; the others belong to drivers who visit the same locations. */
export type Route = Entity<'routes'>

/** A record that was made on the phone has an invented id, and keeps it. */
interface MadeOnPhone {
  /** The id that the server gave it meanwhile, or 0. Where it's absent, `id` is the server's. */
  readonly serverId?: Id
}

interface Followed {
  /**
   * Nobody has counted it: its quantities are those of the plan, and change with it. False: somebody has. Without a
   * mark nothing is known but what the office says.
   */
  readonly byPlan?: boolean
}

export interface Stop extends Entity<'stops'>, MadeOnPhone, Followed {
  /** Of the clone that the server was asked for, until it says that it has made it. */
  readonly cloneKey?: string
}

/** An invoice that the phone printed has an `orderInvoiceId`, once the server gave one, instead of an `id`. */
export interface OrderInvoice extends OrderInvoiceRecord {
  readonly orderInvoiceId?: Id
  readonly orderInvoiceKey?: string
  readonly orderId?: Id
  readonly orderKey?: string
  /** What is on the paper, where this phone has printed it. */
  readonly content?: string
}

export interface Order extends Omit<Entity<'orders'>, 'orderInvoices'>, Reasons, MadeOnPhone, Followed {
  readonly orderInvoices?: readonly OrderInvoice[]
  /** Made by another app on the phone, as its line items. */
  readonly fromIntegration?: boolean
}

export interface LineItem extends Entity<'lineItems'>, Reasons, Followed {
  /** Of an order that was made on the road. */
  readonly isNew?: boolean
  readonly fromIntegration?: boolean
}

export type Sku = Entity<'skus'> & {
  /** Picked for a new order, which isn't made yet. */
  readonly selected?: boolean
}

export type Location = Entity<'locations'>
export type SizeAlias = Entity<'sizeAliases'>
export type StopType = Entity<'stopTypes'>
export type Driver = Entity<'drivers'>
export type ConsignedSku = Entity<'consignedSkus'>
/** What the driver lends. */
export type LentPackaging = ConsignedSku & {
  /** On its way to the office. */
  readonly isReported?: boolean
}

interface ChangedRecords {
  stops: Stop
  orders: Order
  lineItems: LineItem
  skus: Sku
}

export type RouteTableName = Exclude<TableName, 'paymentMethods'>

export type RecordOf<Name extends RouteTableName> = Name extends keyof ChangedRecords
  ? ChangedRecords[Name]
  : Entity<Name>

export type RouteTables = { readonly [Name in RouteTableName]: Table<RecordOf<Name>> }

/** A loan while the driver works on it: its SKU and units are records, its location is an id. */
export type ConsignedSkuInWork = Omit<ConsignedSkuRecord, 'location'> & { readonly location?: Id }
