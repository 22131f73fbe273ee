import type { SkuRecord, Table } from '../../server/records'
import { groupBy } from '../../util/collections'
import { divide, multiply, subtract, sum } from '../../util/decimal'
import { getPiecesPerPackage, splitIntoPackages } from './units'

type Product = Omit<SkuRecord, 'organization'>

/** A product that's picked up: how much was expected of it, and how much came, in loose pieces. */
interface PickupRow {
  readonly currentItem: { readonly sku?: Product }
  readonly expected: number
  readonly collected: number
}

/** By the keys of the SKUs, for one package. */
type Prices = Table<{ readonly price?: number }>

/** Of several lists the first that has a price counts. */
export function getPriceOfPieces(sku: Product | undefined, pieces: number, lists: readonly Prices[]): number {
  const price = lists.map(prices => prices[sku?.key ?? '']?.price).find(Boolean)
  return divide(multiply(pieces, price), getPiecesPerPackage(sku))
}

/** What came otherwise than expected, for the report of a stop. Products of one group make up for each other. */
export function generateReportDifferences(
  rows: readonly PickupRow[],
  skus: readonly Product[],
  prices: readonly Prices[],
) {
  const groups = [...groupBy(rows, ({ currentItem }) => currentItem.sku?.skuGroup?.id)].flatMap(
    ([groupId, same]) => (groupId === undefined ? same.map(row => [row]) : [same]),
  )
  return groups.flatMap(same => {
    const sku = same[0]?.currentItem.sku
    const { key, description, skuGroup, baseUnit, secondaryUnit } = sku ?? {}
    const difference = subtract(sum(same.map(row => row.collected)), sum(same.map(row => row.expected)))
    if (difference === 0) return []
    const ofGroup = skus.filter(each => each.skuGroup?.id !== undefined && each.skuGroup.id === skuGroup?.id)
    const secondaryQty = Math.min(...[sku, ...ofGroup].map(getPiecesPerPackage))
    const { packages, loose } = splitIntoPackages(Math.abs(difference), { ...sku, secondaryQty })
    const priceOf = (kind: 'expected' | 'collected') =>
      sum(same.map(row => getPriceOfPieces(row.currentItem.sku, row[kind], prices)))
    const [totalPlannedPrice, totalRealPrice] = [priceOf('expected'), priceOf('collected')]
    return {
      key: skuGroup?.description ? skuGroup.id : key,
      description: skuGroup?.description || description,
      diff: secondaryUnit?.key
        ? `${packages} ${secondaryUnit.key} / ${loose} ${baseUnit?.key ?? ''} `
        : `${packages} ${baseUnit?.key ?? ''}`,
      labelIndicator: difference > 0,
      color: difference > 0 ? 'green' : 'red',
      totalPlannedPrice,
      totalRealPrice,
      totalDiffPrice: subtract(totalRealPrice, totalPlannedPrice),
    }
  })
}
