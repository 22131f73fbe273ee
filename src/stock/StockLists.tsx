import { type ReactNode, useState } from 'react'
import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import { createSearchList } from '../frame/createSearchList'
import { DataRow } from '../kit/DataRow'
import { ListHeader } from '../kit/ListHeader'
import { ListRow } from '../kit/ListRow'
import { type Size, SizeView } from '../kit/SizeView'
import { damagedItemsTabActions, intactItemsTabActions, missingItemsTabActions } from '../route/actions'
import type { SizeAlias, SizeSlot } from '../route/records'
import { SLOTS } from '../route/rules/sizes'
import {
  damagedItemsTabSelectors,
  getSkuKey,
  getSkuTitle,
  intactItemsTabSelectors,
  missingItemsTabSelectors,
  type StockEntry,
  type StockRow,
} from '../route/selectors'

import styles from './StockLists.module.css'

/** As many decimals as the unit has. What is missing on the truck keeps its sign. */
function useQuantityFormat() {
  const { formatNumber } = useIntl()
  return (quantity = 0, unit?: SizeAlias) => {
    const decimals = unit?.sizeDecimalPlaces ?? 0
    return formatNumber(quantity, { minimumFractionDigits: decimals, maximumFractionDigits: decimals })
  }
}

interface ProductProps {
  readonly sku: StockRow
  readonly sizes: readonly Size[]
  /** Shown when the row is tapped. */
  readonly children?: ReactNode
}
function Product({ sku, sizes, children }: ProductProps) {
  const [isExpanded, setIsExpanded] = useState(false)
  return (
    <ListRow
      title={getSkuTitle(sku)}
      subtitle={getSkuKey(sku)}
      right={<SizeView sizes={sizes} />}
      {...(children !== undefined && { isExpanded, onTap: () => setIsExpanded(!isExpanded) })}
    >
      {children}
    </ListRow>
  )
}

const unitOf = (entry: StockEntry, slot: SizeSlot) => entry[`size${slot}AliasConfig`]

/** How what there is of one unit came about. */
function Breakdown({ entry, slot }: { readonly entry: StockEntry; readonly slot: SizeSlot }) {
  const { formatMessage } = useIntl()
  const format = useQuantityFormat()
  const unit = unitOf(entry, slot)
  const lines = [
    ['driver.stock.initial', '', entry[`plannedSize${slot}`]],
    ['driver.stock.missing', '−', entry[`missingSize${slot}`]],
    ['driver.stock.delivered', '−', entry[`actualSize${slot}`]],
    ['driver.stock.collected', '+', entry[`actualPickupSize${slot}`]],
    ['driver.stock.actual', '', entry[`stockSize${slot}`]],
  ] as const
  return (
    <div className={styles.breakdown}>
      {lines.map(([label, sign, quantity = 0]) => (
        <DataRow
          key={label}
          isStrong={label === 'driver.stock.actual'}
          label={formatMessage({ id: label })}
          value={`${quantity ? sign : ''}${format(quantity, unit)} ${unit?.key ?? ''}`}
        />
      ))}
    </div>
  )
}

function IntactProduct({ entry }: { readonly entry: StockEntry }) {
  const format = useQuantityFormat()
  const first = SLOTS.find(slot => unitOf(entry, slot)) ?? 1
  const sizes = SLOTS.filter(slot => slot === first || entry[`stockSize${slot}`]).map(slot => ({
    unit: unitOf(entry, slot)?.key ?? '',
    planned: format(entry[`stockSize${slot}`], unitOf(entry, slot)),
  }))
  const moved = SLOTS.filter(slot => entry[`plannedSize${slot}`] || entry[`stockSize${slot}`])
  return (
    <Product sku={entry} sizes={sizes}>
      {moved.map(slot => (
        <Breakdown key={slot} entry={entry} slot={slot} />
      ))}
    </Product>
  )
}

/** So much of a product in one unit. */
interface Line {
  readonly sku: StockRow
  readonly quantity?: number
  readonly unit?: SizeAlias
}
function LineOfStock({ line: { sku, quantity, unit } }: { readonly line: Line }) {
  const format = useQuantityFormat()
  return <Product sku={sku} sizes={[{ unit: unit?.key ?? '', planned: format(quantity, unit) }]} />
}

const getDamagedLines = createSelector([damagedItemsTabSelectors.getFilteredItems], items =>
  items.flatMap((sku): readonly Line[] =>
    SLOTS.filter(slot => sku[`damagedSize${slot}`]).map(slot => ({
      sku,
      quantity: sku[`damagedSize${slot}`],
      unit: sku[`size${slot}AliasConfig`],
    })),
  ),
)
const getMissingLines = createSelector([missingItemsTabSelectors.getFilteredItems], items =>
  items.map((sku): Line => ({ sku, quantity: sku.quantity, unit: sku.sizeAlias })),
)

function Columns() {
  const { formatMessage } = useIntl()
  return (
    <ListHeader
      columns={[
        formatMessage({ id: 'selfBilling.article' }),
        '',
        formatMessage({ id: 'driver.stock.actual' }),
      ]}
    />
  )
}

export const IntactItems = createSearchList<StockEntry>({
  selectors: intactItemsTabSelectors,
  actions: intactItemsTabActions,
  header: <Columns />,
  getKey: ({ id }) => id,
  renderRow: entry => <IntactProduct entry={entry} />,
  rowHeight: 66,
})

const lines = {
  header: <Columns />,
  getKey: ({ sku, unit }: Line) => `${sku.id} ${unit?.id}`,
  renderRow: (line: Line) => <LineOfStock line={line} />,
  rowHeight: 66,
}
export const DamagedItems = createSearchList<Line>({
  ...lines,
  selectors: { getFilter: damagedItemsTabSelectors.getFilter, getFilteredItems: getDamagedLines },
  actions: damagedItemsTabActions,
})
export const MissingItems = createSearchList<Line>({
  ...lines,
  selectors: { getFilter: missingItemsTabSelectors.getFilter, getFilteredItems: getMissingLines },
  actions: missingItemsTabActions,
})
