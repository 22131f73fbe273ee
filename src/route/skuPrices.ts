import { byKey } from '../server/answers'
import type { SkuPriceRecord } from '../server/operations/stock'
import type { Table } from './records'

export interface SkuPrice {
  readonly price?: number
  readonly appliedTax: number
  readonly tax: number
}

/** Prices by the keys of their SKUs. A price without a SKU is left out. */
export const pricesBySku = (prices: readonly SkuPriceRecord[] = []): Table<SkuPrice> =>
  byKey(
    prices.filter(({ sku }) => sku?.key),
    ({ sku }) => sku?.key ?? '',
    ({ price, appliedTax, tax }) => ({ price, appliedTax: appliedTax || 0, tax: tax || 0 }),
  )
