import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import type { TextKey } from '../../i18n/messages'
import { Card, Cards } from '../../kit/Card'
import { ListHeader } from '../../kit/ListHeader'
import { ListRow } from '../../kit/ListRow'
import { Placeholder } from '../../kit/Placeholder'
import { SLOTS } from '../../route/rules/sizes'
import {
  getDamagedForStockOrdered,
  getItemsForStockOrdered,
  getMissingItemsForStockOrdered,
  getPrintedQuantity,
  getSkuKey,
  type StockRow,
} from '../../route/selectors'
import { bind } from '../../store/bind'
import { printStockReport } from './printStockReport'

/** "3 CS / 5 UN": all units that the row has. */
function getQuantities(row: StockRow): string {
  const units = [row.size1AliasConfig ?? row.sizeAlias, row.size2AliasConfig, row.size3AliasConfig]
  return SLOTS.flatMap(slot => {
    const unit = units[slot - 1]?.key
    const quantity = getPrintedQuantity(row, slot) || (slot === 1 ? (row.quantity ?? 0) : 0)
    // A number never stands on another line than its unit.
    return unit ? `${quantity}\u00a0${unit}` : []
  }).join(' / ')
}

const Section = ({ title, rows }: { readonly title: TextKey; readonly rows: readonly StockRow[] }) => {
  const { formatMessage } = useIntl()
  if (rows.length === 0) return null
  return (
    <>
      <ListHeader title={formatMessage({ id: title })} />
      {rows.map(row => (
        <ListRow
          // What wasn't loaded may be listed in several units.
          key={`${row.id} ${row.sizeAlias?.id}`}
          title={getSkuKey(row)}
          subtitle={row.description}
          right={getQuantities(row)}
        />
      ))}
    </>
  )
}

/** The stock as it's printed. */
export const PrintStockPreviewPage = bind(
  {
    intact: getItemsForStockOrdered,
    damaged: getDamagedForStockOrdered,
    missing: getMissingItemsForStockOrdered,
  },
  { print: () => printStockReport },
)(({ intact, damaged, missing, print }) => {
  const { formatMessage } = useIntl()
  const isEmpty = intact.length + damaged.length + missing.length === 0
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.stock.print.report' })}
      bottomBarItemsRight={
        <ActionButton
          id="print"
          label={formatMessage({ id: 'document.print' })}
          icon={<IconPrinter />}
          action={print}
        />
      }
    >
      <Cards>
        <Card isFlush title={formatMessage({ id: 'driver.stock.report' })}>
          {isEmpty && <Placeholder text={formatMessage({ id: 'loader.nothing.found' })} />}
          <Section title="driver.stock.intact" rows={intact} />
          <Section title="driver.stock.damaged" rows={damaged} />
          <Section title="driver.stock.missing" rows={missing} />
        </Card>
      </Cards>
    </PageWithToolbars>
  )
})
