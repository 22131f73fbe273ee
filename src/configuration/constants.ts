// How the routes are found that the driver may load.
export const CRITERIA_DRIVER = 'DRIVER'
export const CRITERIA_EQUIPMENT = 'EQUIPMENT'
export const CRITERIA_DRIVER_AND_EQUIPMENT = 'DRIVER_AND_EQUIPMENT'
/** By the key that the driver types. */
export const CRITERIA_ROUTE = 'ROUTE'

// The server's lists of reasons.
export const UNDELIVERABLE_REASON_TYPE = 'UndeliverableCode'
export const CANCEL_REASON_TYPE = 'CancelCode'
export const REASON_CODE_REASON_TYPE = 'ReasonCode'

export const REASON_CODE_TYPE_DELIVERY = 'D'
export const REASON_CODE_TYPE_SELF_BILLING = 'L'
export const REASON_CODE_TYPE_SIGNATURE = 'S'

// What an undeliverable code is for.
export const UNDELIVERABLE_TYPE = 'U'
export const REDELIVERY_TYPE = 'L'
export const UNDELIVERABLE_REDELIVERY_TYPE = 'B'

/** What was late. */
export const DELAY_TYPE = { ROUTE_START: 'ROUTE_START', ROUTE_END: 'ROUTE_END', STOP: 'STOP' } as const

/** How closely the driver checks what is delivered. The server writes the line items' level without "_". */
export const DETAIL_LEVEL = { ORDER: 'ORDER', LINE_ITEM: 'LINEITEM', STOP: 'STOP' } as const
