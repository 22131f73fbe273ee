import type { SkuRecord } from '../../../server/records'
import type { SkuWithPrice } from './joined'

/** The SKU as the server sends it, but for its company, which is only an id in the tables. */
export const toSkuRecord = ({ organization: _, ...sku }: SkuWithPrice): SkuRecord => sku
