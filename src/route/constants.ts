import type { RouteStatus } from './records'

export const NOT_STARTED = 'NOT_STARTED' satisfies RouteStatus
export const STARTED = 'STARTED' satisfies RouteStatus
export const DEPARTED_ORIGIN = 'DEPARTED_ORIGIN' satisfies RouteStatus
/** Back where the route began: the server has no other name for it. */
export const ARRIVED_ORIGIN = 'ARRIVED_ORIGIN' satisfies RouteStatus
export const COMPLETED = 'COMPLETED' satisfies RouteStatus

/** Kinds of records by which lists are grouped, and of which their rows are. */
export const ROUTE = 'ROUTE'
export const TRANSPORT = 'TRANSPORT'
export const STOP = 'STOP'
export const ORDER = 'ORDER'
export const LINE_ITEM = 'LINE_ITEM'
export const SKU = 'SKU'
export const BRAND = 'BRAND'
export const MANIFEST = 'MANIFEST'

/** How the items of a stop can be grouped, in the order in which it's offered. */
export const STOP_GROUPS_OPTIONS = [ORDER, BRAND, SKU, STOP] as const
/** The group of what has no value to group by. */
export const NO_GROUP = 'N/A'

/** Longest titles in lists, in characters. */
export const MAX_GROUP_TITLE_LENGTH = 31
export const MAX_GROUP_SUBTITLE_LENGTH = 40
export const MAX_ITEM_TITLE_LENGTH = 27

/** Stops at which no customer is served. */
export const SPECIAL_STOP_TYPES = [
  'PAID_BREAK',
  'UNPAID_BREAK',
  'PAID_WAIT',
  'UNPAID_WAIT',
  'PAID_OVERNIGHT',
  'UNPAID_OVERNIGHT',
  'DEPOT',
] as const
export const SELF_BILLING_STOP_TYPE = 'CARGO_BILLING'

/** What the driver is billed for, or credited with. */
export const TYPE_SELF_BILLING_MISSING = 'TYPE_SELF_BILLING_MISSING'
export const TYPE_SELF_BILLING_EXCEEDING = 'TYPE_SELF_BILLING_EXCEEDING'

/** For this time a loaded route counts as up to date. */
export const MIN_INTERVAL_FOR_ROUTE_SYNCS_IN_SECS = 300
/** Longest text of a returned amount, with its two decimals. */
export const AMOUNT_RECEIVED_MAX_LENGTH = 15

export const BULK_STOP_CANCEL_ALL = 'BULK_STOP_CANCEL_ALL'
export const BULK_STOP_CANCEL_SELECTED = 'BULK_STOP_CANCEL_SELECTED'

/** The rating of a driver whom the customer hasn't rated. */
export const UNRATED_FEEDBACK = -1
/** Longest name, and longest job title, of someone who signs. */
export const CONSIGNEE_MAX_LENGTH = 45

/** What the driver said to the suggested next stop. */
export const PRO_SUGGESTION_CONFIRMED_ACCEPTED = 'ACCEPTED'
export const PRO_SUGGESTION_CONFIRMED_TIMEOUT = 'AUTOMATIC'
export const PRO_SUGGESTION_CONFIRMED_REFUSED = 'REFUSED'

export const PRINT_TYPE_REPORT = 'report'

/** What a billing rule is for. */
export const BILLING_APPLIED_RULE_DOCUMENT_TYPE = 'DOCUMENT'
export const BILLING_APPLIED_RULE_REPORT_TYPE = 'REPORT'
export const BILLING_APPLIED_RULE_ORDER_TYPE = 'ORDER'

export const BILLING_DOCUMENT_TEMPLATE_EMAIL_TYPE = 'EMAIL'
export const SUBJECT_EMAIL_COMPONENT = 'SUBJECT'
export const BODY_EMAIL_COMPONENT = 'BODY'
export const ATTACHMENT_EMAIL_COMPONENT = 'ATTACHMENT'

/** Payment totals are kept by the method's key, or by its id. */
export const TYPE = 'type'
export const ID = 'Id'

export type DetailLevel = typeof STOP | typeof ORDER | typeof LINE_ITEM
