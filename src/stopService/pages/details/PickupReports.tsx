import { useIntl } from 'react-intl'
import { DocumentView } from '../../../documents/DocumentView'
import { hasOnlyEmptyLists } from '../../../documents/templates'
import { NUMBER_CONFIG_ZERO_DECIMALS } from '../../../i18n/formats'
import type { TextKey } from '../../../i18n/messages'
import { getPickupDifferencesForReport, getStopMobileDocumentTemplates } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { getSummaryDifferencesForReport } from '../../departure/differencesReport'

/** The templates know these names. */
const LABELS = {
  pickupMaterialTitle: 'driver.pickup.materialsPickup',
  plannedMaterialTitle: 'driver.pickup.plannedMaterial',
  nonPlannedMaterialTitle: 'driver.pickup.collectedMaterial',
  itemLabel: 'driver.pickup.item',
  plannedLabel: 'driver.pickup.planned',
  collectedLabel: 'driver.pickup.collected',
  differencesLabel: 'driver.pickup.differences',
  quantityLabel: 'driver.pickup.quantity',
  loanItemsLabel: 'driver.pickup.loanItems',
  actualLabel: 'driver.pickup.actual',
  typeLabel: 'driver.pickup.type',
  documentsSummaryLabel: 'driver.pickup.documentsSummary',
  plannedAbbrevLabel: 'driver.pickup.plannedAbbreviated',
  actualAbbrevLabel: 'driver.pickup.actualAbbreviated',
  diffAbbrevLabel: 'driver.pickup.diffAbbreviated',
  doneWithdrawLabel: 'driver.pickup.doneWithdraw',
  plannedWithdrawLabel: 'driver.pickup.plannedWithdraw',
  retornableMaterialsLabel: 'driver.pickup.retornableMaterials',
  totalLabel: 'driver.pickup.total',
  otherMaterialsLabel: 'driver.pickup.otherMaterials',
} satisfies Record<string, TextKey>

/** What was planned and collected of packaging, as the office wants it shown. */
export const PickupReports = bind({
  documentTemplates: getStopMobileDocumentTemplates,
  pickupDifferences: getPickupDifferencesForReport,
  ordersWithLineItems: getSummaryDifferencesForReport,
})(({ documentTemplates, pickupDifferences: report, ordersWithLineItems }) => {
  const { formatMessage, formatNumber } = useIntl()
  const format = (amount: number) => formatNumber(amount, NUMBER_CONFIG_ZERO_DECIMALS)
  const withPrices = (items: readonly { readonly totalPrice: number }[]) =>
    items.map(item => ({ ...item, totalPrice: format(item.totalPrice) }))

  const data = {
    ...Object.fromEntries(Object.entries(LABELS).map(([name, id]) => [name, formatMessage({ id })])),
    nonPlannedMaterials: report.nonPlannedMaterials,
    plannedMaterials: withPrices(report.plannedMaterials),
    plannedWithdrawsMaterial: withPrices(report.plannedWithdrawsMaterial),
    collectedWithdrawsMaterial: withPrices(report.collectedWithdrawsMaterial),
    collectedNonPlannedWithdrawsMaterial: withPrices(report.collectedNonPlannedWithdrawsMaterial),
    differences: report.differences.map(difference => ({
      ...difference,
      label: formatMessage({
        id: difference.labelIndicator ? 'driver.pickup.leftOver' : 'driver.pickup.missing',
      }),
      totalDiffPrice: format(difference.totalDiffPrice),
      totalPlannedPrice: format(difference.totalPlannedPrice),
      totalRealPrice: format(difference.totalRealPrice),
    })),
    sumTotalPriceColected: format(report.sumTotalPriceColected),
    sumTotalPricePlanned: format(report.sumTotalPricePlanned),
    ordersWithLineItems,
  }
  return documentTemplates.map(({ id, description = '', documentTemplate }) => {
    const template = documentTemplate?.value ?? ''
    return hasOnlyEmptyLists(template, data) ? null : (
      <DocumentView
        key={id}
        title={description}
        template={template}
        data={{ ...data, documentDescription: description }}
      />
    )
  })
})
