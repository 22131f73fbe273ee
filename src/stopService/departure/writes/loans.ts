import { pushItem } from '../../../calls/queue/actions'
import { ADD_CONSIGNED_SKU, RESOLVE_CONSIGNED_SKU } from '../../../route/actions'
import { SLOTS } from '../../../route/rules/sizes'
import {
  getActiveRouteId,
  getRawNewConsignedSkus,
  getRawPlannedConsignedSkus,
  getSelectedStop,
  getSelectedStopLocation,
} from '../../../route/selectors'
import type { ConsignedSkuRecord } from '../../../server/records'
import type { StopWrite } from '../departure'
import { isOfCustomer } from './isOfCustomer'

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
  return loans.filter(hasActualSizes).flatMap(loan => {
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

export const returnedLoans: StopWrite = state => {
  const isHere = isOfCustomer(state, getRawPlannedConsignedSkus(state))
  return Object.values(state.route.stop.loanConsignedSKUStatusById)
    .filter(loan => isHere(loan.id) && hasActualSizes(loan))
    .map(loan => {
      const { id, amountReceived } = loan
      const consignedSku = { id, amountReceived, ...pickActualSizes(loan) }
      return pushItem('resolveConsignedSku', { consignedSku }, RESOLVE_CONSIGNED_SKU)
    })
}
