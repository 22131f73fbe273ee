import type { Id, Sizes, Table } from '../../server/records'
import { getEntitySizes, SLOTS } from '../rules/sizes'
import type { ItemEdit, ItemRow, ItemValidation } from './rows'

/** "INTEGRATION": not checked here, but delivered through another app. */
export type ItemStatus = 'OK' | 'EDITED' | 'REMOVED' | 'UNTOUCHED' | 'INTEGRATION'

type CheckedRow = Pick<
  ItemRow<Sizes & { readonly fromIntegration?: boolean }>,
  'entity' | 'rowId' | 'groupRowId'
>

export const getRowId = (type: string, id: Id | string): string => `${type}_${id}`

/** An item without a validation of its own has that of its group. */
export const getItemValidation = (
  { rowId, groupRowId }: Pick<CheckedRow, 'rowId' | 'groupRowId'>,
  validations: Table<ItemValidation>,
): ItemValidation | undefined => validations[rowId] ?? validations[groupRowId]

export const isAsPlanned = (entity: Sizes, edit: ItemEdit): boolean => {
  const planned = getEntitySizes(entity)
  return SLOTS.every(
    slot =>
      (edit[`quantity${slot}`] ?? planned[`plannedSize${slot}`]) === planned[`plannedSize${slot}`] &&
      !edit[`damaged${slot}`],
  )
}

export function calculateItemStatus(row: CheckedRow, validations: Table<ItemValidation>): ItemStatus {
  const validation = getItemValidation(row, validations)
  if (validation === undefined) return row.entity.fromIntegration ? 'INTEGRATION' : 'UNTOUCHED'
  if (typeof validation === 'object') return isAsPlanned(row.entity, validation) ? 'OK' : 'EDITED'
  return validation === true ? 'OK' : 'REMOVED'
}

/** Nothing of it is delivered: so the driver said, or counted none, with a reason. */
export const isRefusal = (validation: ItemValidation | undefined): boolean =>
  typeof validation === 'object'
    ? SLOTS.some(slot => validation[`quantity${slot}`] === 0) &&
      SLOTS.every(slot => !validation[`quantity${slot}`])
    : validation !== undefined && validation !== true

/** The status that all rows share; "EDITED" when they differ. */
export function calculateMultipleItemsStatus(
  rows: Iterable<CheckedRow>,
  validations: Table<ItemValidation>,
): ItemStatus {
  let common: ItemStatus | undefined
  const kindOf = (status: ItemStatus) => (status === 'INTEGRATION' ? 'UNTOUCHED' : status)
  for (const row of rows) {
    const status = calculateItemStatus(row, validations)
    if (common && kindOf(common) !== kindOf(status)) return 'EDITED'
    common = status
  }
  return common ?? 'UNTOUCHED'
}
