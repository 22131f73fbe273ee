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
