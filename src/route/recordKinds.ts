/** Kinds of records by which lists are grouped, and of which their rows are. */
export const ROUTE = 'ROUTE'
export const TRANSPORT = 'TRANSPORT'
export const STOP = 'STOP'
export const ORDER = 'ORDER'
export const LINE_ITEM = 'LINE_ITEM'
export const SKU = 'SKU'
export const BRAND = 'BRAND'
export const MANIFEST = 'MANIFEST'

/** At which of them the driver checks what is delivered. */
export type DetailLevel = typeof STOP | typeof ORDER | typeof LINE_ITEM
