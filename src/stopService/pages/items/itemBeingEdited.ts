import { createSelector } from 'reselect'
import {
  getAllowOver,
  getAllowShort,
  getDeliveryReasonCodes,
  getMandatoryReasonForDamaged,
  getMandatoryReasonForDelivery,
  getMandatoryReasonForOver,
  getMandatoryReasonForPickup,
  getMandatoryReasonForShort,
} from '../../../configuration/selectors'
import type { ItemEdit } from '../../../route/itemChecking/rows'
import { getEntitySizes, hasDeliverySizes, hasPickupSizes } from '../../../route/rules/sizes'
import type { RootState } from '../../../store/state'
import { deliveryDetailSelectors } from '../../selectors'
import { type EditedSlot, type EditRules, editSlots } from './itemEdit'
import { getRowEntity } from './rowEntity'

const NOTHING_TYPED: ItemEdit = {}

const getItemBeingEdited = deliveryDetailSelectors.getItemOrGroupBeingEdited
export const getGroupBeingEdited = createSelector(
  [getItemBeingEdited, deliveryDetailSelectors.getGroups],
  (item, groups) => groups.find(({ rowId }) => item && 'groupRowId' in item && rowId === item.groupRowId),
)

const getEditRules = createSelector(
  [
    getItemBeingEdited,
    getGroupBeingEdited,
    getAllowShort,
    getAllowOver,
    getMandatoryReasonForShort,
    getMandatoryReasonForOver,
    getMandatoryReasonForDamaged,
    getMandatoryReasonForDelivery,
    getMandatoryReasonForPickup,
  ],
  (item, group, allowShort, allowOver, forShort, forOver, forDamaged, forDelivery, forPickup): EditRules => {
    const forAnyChange = item && hasPickupSizes(item.entity) ? forPickup : forDelivery
    return {
      isPickup: item !== undefined && !hasDeliverySizes(item.entity),
      allowShort: allowShort || Boolean(group && getRowEntity(group).allowShort),
      allowOver,
      mustExplainShort: forShort || forAnyChange,
      mustExplainOver: forOver || forAnyChange,
      mustExplainDamaged: forDamaged,
    }
  },
)

/** The units in which the item is planned. */
export const getEditedSlots = createSelector(
  [
    getItemBeingEdited,
    (state: RootState) => deliveryDetailSelectors.getValuesBeingEdited(state) ?? NOTHING_TYPED,
    getEditRules,
    getDeliveryReasonCodes,
  ],
  (item, edit, rules, reasonCodes): readonly EditedSlot[] =>
    item ? editSlots(getEntitySizes(item.entity), edit, rules, reasonCodes) : [],
)
