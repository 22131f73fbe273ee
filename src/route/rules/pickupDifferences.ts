import type { Id, Sizes, SkuRecord, Table } from '../../server/records'
import { add, divide, multiply, subtract, sum } from '../../util/decimal'
import { getPiecesPerPackage } from './units'

/** What was to be picked up, and what the driver typed in packages and in loose pieces. */
interface PickupRow {
  readonly currentItem?: Sizes & { readonly sku?: SkuRecord }
  readonly firstQuantity: number
  readonly secondQuantity: number
}

/** By the keys of the SKUs, for one package. */
type Prices = Table<{ readonly price?: number }>

const getSku = (row: PickupRow | undefined) => row?.currentItem?.sku

/** Both slots count in base units, packages in the first. */
function sumRowQuantitiesAndPrices(rows: readonly PickupRow[], prices: Prices, fallbackPrices: Prices) {
  const counted = rows.map(row => {
    const sku = getSku(row)
    const packageSize = getPiecesPerPackage(sku)
    const price = prices[sku?.key ?? '']?.price || fallbackPrices[sku?.key ?? '']?.price
    const plannedSize1 = multiply(row.currentItem?.plannedSize1, packageSize)
    const plannedSize2 = row.currentItem?.plannedSize2
    const collectedSize1 = multiply(row.firstQuantity, packageSize)
    const collectedSize2 = row.secondQuantity
    const priceOf = (pieces: number) => divide(multiply(pieces, price), packageSize)
    return {
      plannedSize1,
      plannedSize2,
      collectedSize1,
      collectedSize2,
      totalPlannedPrice: priceOf(add(plannedSize1, plannedSize2)),
      totalRealPrice: priceOf(add(collectedSize1, collectedSize2)),
    }
  })
  const total = (field: keyof (typeof counted)[number]) => sum(counted.map(row => row[field]))
  return {
    plannedSize1: total('plannedSize1'),
    plannedSize2: total('plannedSize2'),
    collectedSize1: total('collectedSize1'),
    collectedSize2: total('collectedSize2'),
    totalPlannedPrice: total('totalPlannedPrice'),
    totalRealPrice: total('totalRealPrice'),
  }
}

/** The smallest package among the products of a group. */
const getMinSecondaryQtyOfGroup = (groupId: Id, skus: Iterable<SkuRecord>): number => {
  const quantities = [...skus].filter(sku => sku.skuGroup?.id === groupId).map(getPiecesPerPackage)
  return quantities.length > 0 ? Math.min(...quantities) : 1
}

interface Totals {
  readonly totalPlannedPrice: number
  readonly totalRealPrice: number
  readonly totalDiffPrice: number
}

/** A row of the report. The difference is in base units: above 0 something is missing. */
function createDifferenceItem(
  key: Id | string | undefined,
  description: string | undefined,
  packageSize: number,
  difference: number,
  row: PickupRow | undefined,
  totals: Totals,
) {
  const { baseUnit, secondaryUnit } = getSku(row) ?? {}
  const pieces = Math.abs(difference)
  // What is weighed comes in no packages: 0.75 kg are more than none.
  const packages = packageSize === 1 ? pieces : Math.floor(pieces / packageSize)
  const rest = subtract(pieces, multiply(packages, packageSize))
  const baseKey = baseUnit?.key ?? ''
  const isTooMuch = difference < 0
  return {
    key,
    description,
    diff: secondaryUnit?.key
      ? `${packages} ${secondaryUnit.key} / ${rest} ${baseKey} `
      : `${packages} ${baseKey}`,
    labelIndicator: isTooMuch,
    color: isTooMuch ? 'green' : 'red',
    ...totals,
  }
}

/** What was picked up otherwise than planned. Products of one group make up for each other. */
export function generateReportDifferences(
  rows: readonly PickupRow[],
  skuGroupId: Id | undefined,
  skus: Iterable<SkuRecord>,
  prices: Prices,
  fallbackPrices: Prices,
) {
  const counted = skuGroupId === undefined ? rows.map(row => [row]) : [rows]
  return counted.flatMap(together => {
    const [first] = together
    const sku = getSku(first)
    const totals = sumRowQuantitiesAndPrices(together, prices, fallbackPrices)
    const difference = subtract(
      add(totals.plannedSize1, totals.plannedSize2),
      add(totals.collectedSize1, totals.collectedSize2),
    )
    if (difference === 0) return []
    const groupName = skuGroupId === undefined ? undefined : sku?.skuGroup?.description
    const { totalPlannedPrice, totalRealPrice } = totals
    return createDifferenceItem(
      groupName ? skuGroupId : sku?.key,
      groupName || sku?.description,
      skuGroupId === undefined ? getPiecesPerPackage(sku) : getMinSecondaryQtyOfGroup(skuGroupId, skus),
      difference,
      first,
      { totalPlannedPrice, totalRealPrice, totalDiffPrice: subtract(totalRealPrice, totalPlannedPrice) },
    )
  })
}
