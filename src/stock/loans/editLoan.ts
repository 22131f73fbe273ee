import { createSelector } from 'reselect'
import {
  addConsignedSkuToCart,
  createNewConsignedSkus,
  receivedConsignedSKU,
  selectConsignedSku,
} from '../../route/actions'
import type { ConsignedSkuInWork, SizeSlot } from '../../route/records'
import { SLOTS } from '../../route/rules/sizes'
import {
  getAllSizeAliases,
  getConsignedSkuCart,
  getLocationIdBySelectedStop,
  getNewSelectedConsignedSku,
  getSelectedConsignedSku,
  getSelectedStopId,
  type LendingRow,
  type LoanRow,
} from '../../route/selectors'
import { toSkuRecord } from '../../route/selectors/tables/skuRecord'
import type { Sendable } from '../../store/sendable'
import { consignedSkuManagementPopupActions, popNavigation } from '../../ui/actions'
import { consignedSkuManagementPopupSelectors } from '../../ui/selectors'
import { getLentRows, getReturnedRows } from './quantityRows'

// Quantities of a loan are entered in a dialog, and count once they're confirmed there.

/** How much of the packaging the customer gets. */
export const lend =
  ({ id, sku }: LendingRow): Sendable =>
  ({ state, now }) => {
    const loan: ConsignedSkuInWork = {
      id,
      sku,
      location: getLocationIdBySelectedStop(state),
      dateConsigned: now,
      newRouteConsignedSku: true,
      plannedSize1: sku.plannedSize1,
      plannedSize2: sku.plannedSize2,
      plannedSize3: sku.plannedSize3,
      size1Alias: sku.size1AliasConfig,
      size2Alias: sku.size2AliasConfig,
      size3Alias: sku.size3AliasConfig,
    }
    return [selectConsignedSku(loan, false), consignedSkuManagementPopupActions.showPopUp()]
  }

/** The customer doesn't get the quantity in this slot after all. */
export const takeOut = (loan: ConsignedSkuInWork, slot: SizeSlot) =>
  addConsignedSkuToCart(loan, {
    [`size${slot}Alias`]: undefined,
    [`plannedSize${slot}`]: undefined,
    [`actualSize${slot}`]: undefined,
  })

const quantitiesOf = ({ id, ...loan }: LoanRow, quantityOf: (planned?: number) => number) => ({
  id,
  actualSize1: quantityOf(loan.plannedSize1),
  actualSize2: quantityOf(loan.plannedSize2),
  actualSize3: quantityOf(loan.plannedSize3),
})
export const toAllReturned = (loan: LoanRow) => quantitiesOf(loan, (planned = 0) => planned)
export const toNoneReturned = (loan: LoanRow) => quantitiesOf(loan, () => 0)

/** How much of an earlier loan comes back. */
export const editReturned = (loan: LoanRow): Sendable => [
  selectConsignedSku({ ...loan, sku: loan.sku && toSkuRecord(loan.sku) }, true),
  consignedSkuManagementPopupActions.showPopUp(),
]

export const getEditedRows = createSelector(
  [
    getSelectedConsignedSku,
    getNewSelectedConsignedSku,
    consignedSkuManagementPopupSelectors.getData,
    getAllSizeAliases,
  ],
  (loan, inCart, entered, sizeAliases) =>
    loan.isRecovering
      ? getReturnedRows(loan, entered)
      : getLentRows(
          loan,
          inCart,
          entered,
          Object.values(sizeAliases).filter(({ key }) => key),
        ),
)

const record: Sendable = ({ state }) => {
  const { isVisible: _, ...entered } = consignedSkuManagementPopupSelectors.getData(state)
  const { isRecovering, id, ...loan } = getSelectedConsignedSku(state)
  if (id === undefined || Object.keys(entered).length === 0) return
  const rows = getEditedRows(state)
  const rowOf = (slot: SizeSlot) => rows.find(row => row.slot === slot && row.quantity > 0)
  const actual = Object.fromEntries(SLOTS.map(slot => [`actualSize${slot}`, rowOf(slot)?.quantity ?? 0]))
  if (isRecovering) return receivedConsignedSKU({ id, ...actual })
  const planned = SLOTS.map(slot => [`plannedSize${slot}`, rowOf(slot)?.quantity ?? 0])
  const units = SLOTS.map(slot => [`size${slot}Alias`, rowOf(slot)?.unit])
  return addConsignedSkuToCart({ id, ...loan }, { ...actual, ...Object.fromEntries([...planned, ...units]) })
}
export const confirmQuantities: Sendable = [record, consignedSkuManagementPopupActions.resetReducerState()]

/** From now on it's lent. */
export const confirmLoans: Sendable = ({ state }) => [
  createNewConsignedSkus(getSelectedStopId(state), getConsignedSkuCart(state)),
  popNavigation(),
]
