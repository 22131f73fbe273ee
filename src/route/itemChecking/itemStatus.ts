import type { Id, Sizes, Table } from '../../server/records'
import { getEntitySizes, SLOTS } from '../rules/sizes'
import type { CheckedItem, ItemEdit, ItemValidation } from './rows'

/** "INTEGRATION": not checked here, but delivered through another app. */
export type ItemStatus = 'OK' | 'EDITED' | 'REMOVED' | 'UNTOUCHED' | 'INTEGRATION'

type Item = Pick<CheckedItem<Sizes & { readonly fromIntegration?: boolean }>, 'entity' | 'rowId'>

export const getRowId = (type: string, id: Id | string): string => `${type}_${id}`

export const isAsPlanned = (entity: Sizes, edit: ItemEdit): boolean => {
  const planned = getEntitySizes(entity)
  return SLOTS.every(
    slot =>
      (edit[`quantity${slot}`] ?? planned[`plannedSize${slot}`]) === planned[`plannedSize${slot}`] &&
      !edit[`damaged${slot}`],
  )
}

export function getStatus(entity: Item['entity'], validation: ItemValidation | undefined): ItemStatus {
  if (validation === undefined) return entity.fromIntegration ? 'INTEGRATION' : 'UNTOUCHED'
  if (typeof validation === 'object') return isAsPlanned(entity, validation) ? 'OK' : 'EDITED'
  return validation === true ? 'OK' : 'REMOVED'
}
export const calculateItemStatus = (
  { entity, rowId }: Item,
  validations: Table<ItemValidation>,
): ItemStatus => getStatus(entity, validations[rowId])

/** The driver has said nothing but that it goes as planned. */
export const isByPlan = (validation: ItemValidation | undefined): boolean => (validation ?? true) === true

/** Nothing of it is delivered: so the driver said, or counted none, with a reason. */
export const isRefusal = (validation: ItemValidation | undefined): boolean =>
  typeof validation === 'object'
    ? SLOTS.some(slot => validation[`quantity${slot}`] === 0) &&
      SLOTS.every(slot => !validation[`quantity${slot}`])
    : !isByPlan(validation)

/** The status that all items share; "EDITED" when they differ. */
export function calculateMultipleItemsStatus(
  items: Iterable<Item>,
  validations: Table<ItemValidation>,
): ItemStatus {
  let common: ItemStatus | undefined
  const kindOf = (status: ItemStatus) => (status === 'INTEGRATION' ? 'UNTOUCHED' : status)
  for (const item of items) {
    const status = calculateItemStatus(item, validations)
    if (common && kindOf(common) !== kindOf(status)) return 'EDITED'
    common = status
  }
  return common ?? 'UNTOUCHED'
}
