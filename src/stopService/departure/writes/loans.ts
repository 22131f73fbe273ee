import { pushItem } from '../../../calls/queue/actions'
import { ADD_CONSIGNED_SKU, RESOLVE_CONSIGNED_SKU } from '../../../route/actions'
import { SLOTS } from '../../../route/rules/sizes'
import {
  getActiveRouteId,
  getRawNewConsignedSkus,
  getRawPlannedConsignedSkus,
  getSelectedStop,
  getSelectedStopConsignedSkus,
  getSelectedStopLocation,
} from '../../../route/selectors'
import type { ConsignedSkuRecord } from '../../../server/records'
import type { StopWrite } from '../departure'

type ActualSizes = Pick<ConsignedSkuRecord, 'actualSize1' | 'actualSize2' | 'actualSize3'>
const pickActualSizes = ({ actualSize1, actualSize2, actualSize3 }: ActualSizes) => ({
  actualSize1,
  actualSize2,
  actualSize3,
})
const hasActualSizes = (loan: ActualSizes) => SLOTS.some(slot => Number(loan[`actualSize${slot}`]) > 0)

/** Packaging that was lent here. What was lent at other stops of today goes out from there. */
export const newLoans: StopWrite = state => {
  const routeId = getActiveRouteId(state)
  const { id: stopId = 0 } = getSelectedStop(state)
  const { id: locationId } = getSelectedStopLocation(state)
  const loans = Object.values(getRawNewConsignedSkus(state)[stopId] ?? {})
  return loans
    .filter(loan => !loan.isReported && hasActualSizes(loan))
    .flatMap(loan => {
      const { sku, dateConsigned = '', size1Alias, size2Alias, size3Alias } = loan
      if (!sku || !locationId || routeId === undefined) return []
      const consignedSku = {
        dateConsigned,
        location: { id: locationId },
        sku: { id: sku },
        ...pickActualSizes(loan),
        ...(size1Alias && { size1Alias: { id: size1Alias } }),
        ...(size2Alias && { size2Alias: { id: size2Alias } }),
        ...(size3Alias && { size3Alias: { id: size3Alias } }),
      }
      return pushItem('addConsignedSku', { routeId, consignedSku }, ADD_CONSIGNED_SKU)
    })
}

/** With the value of what came back. That nothing did after all is told only where the office has heard otherwise. */
export const returnedLoans: StopWrite = state => {
  const known = getRawPlannedConsignedSkus(state)
  return getSelectedStopConsignedSkus(state)
    .filter(loan => loan.isRecorded && (hasActualSizes(loan) || hasActualSizes(known[loan.id] ?? {})))
    .map(loan => {
      const { id, amountReceived } = loan
      const consignedSku = { id, amountReceived, ...pickActualSizes(loan) }
      return pushItem('resolveConsignedSku', { consignedSku }, RESOLVE_CONSIGNED_SKU)
    })
}
