import { byKey } from '../server/answers'
import type { SkuPriceRecord } from '../server/operations/stock'
import type { Table } from './records'

export interface SkuPrice {
  readonly price?: number
  readonly appliedTax: number
  readonly tax: number
}

/** By the keys of the SKUs; prices of none are left out. */
export const pricesBySku = (prices: readonly SkuPriceRecord[] = []): Table<SkuPrice> =>
  byKey(
    prices.filter(({ sku }) => sku?.key),
    ({ sku }) => sku?.key ?? '',
    ({ price, appliedTax, tax }) => ({ price, appliedTax: appliedTax || 0, tax: tax || 0 }),
  )
