import { getConfirmDeliveriesBeforeDepart } from '../../configuration/selectors'
import {
  CHECK_PRICES_AFTER_EDIT_ITEM,
  CHECK_PRICES_AFTER_TOGGLE_ITEM,
  DELETE_ORDER,
  deliveryDetailActions,
  FETCH_ROUTE_DETAILS,
  type NewPrices,
  removeNewPricesFromOrder,
  removeNewTotalPriceToOrderAndLineItems,
  resetDataToChangePayments,
  SELECT_STOP,
  SYNC_ROUTE_BY_NOTIFICATION,
  saveNewPricesData,
  setNewTotalPriceToOrderAndLineItems,
  updateEntities,
} from '../../route/actions'
import { FORGOTTEN_DONE } from '../../route/entities/nothingDone'
import { asPlanned } from '../../route/entities/quantitiesAtStops'
import { entitiesReducer } from '../../route/entities/reducer'
import { asSaid } from '../../route/itemChecking/actualQuantities'
import { isUntold } from '../../route/itemChecking/itemChecking'
import { getRowId } from '../../route/itemChecking/itemStatus'
import {
  getItemIds,
  type ItemCheckingRow,
  type ItemEdit,
  type ItemValidation,
} from '../../route/itemChecking/rows'
import { LINE_ITEM, ORDER } from '../../route/recordKinds'
import type { Id, Sizes, Table } from '../../route/records'
import { isCountedOtherwise } from '../../route/rules/deliveryOutcome'
import { isUnplanned, pickSizes } from '../../route/rules/sizes'
import {
  getLineItemCalculatedPrices,
  getNewPricesTemporaryState,
  getOrderCalculatedPrices,
  getSelectedStopLineItems,
  getSelectedStopOrders,
} from '../../route/selectors'
import { byId } from '../../server/answers'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { fixAmountsPopup, goBackToNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { getSelectedStopItems, getSelectedStopOrdersWithItems, getSelectedStopsUnmerged } from '../selectors'
import { changeOrders, mustPaymentsFollow, payWithoutGone } from './registeredPayments'

/** The orders that these items are about, with those of their line items that they stand for. */
function getOrdersOfItems(state: RootState, rowIds: readonly string[]) {
  return getSelectedStopOrdersWithItems(state).flatMap(({ order, lineItems }) => {
    const isWhole = rowIds.includes(getRowId(ORDER, order.id))
    const changed = isWhole
      ? lineItems
      : lineItems.filter(({ id }) => rowIds.includes(getRowId(LINE_ITEM, id)))
    return isWhole || changed.length > 0 ? [{ order, changed, isWhole }] : []
  })
}

type OrderOfItems = ReturnType<typeof getOrdersOfItems>[number]
interface NewTotals extends Pick<NewPrices, 'newOrderTotalPrice' | 'lineItems'> {
  readonly orderId: Id
}

const setTotals = ({ orderId, newOrderTotalPrice, lineItems }: NewTotals) =>
  setNewTotalPriceToOrderAndLineItems(orderId, newOrderTotalPrice, lineItems)
const forgetTotals = ({ order, changed }: OrderOfItems) =>
  removeNewTotalPriceToOrderAndLineItems(
    order.id,
    changed.map(({ id }) => ({ lineItemId: id })),
  )

/** What orders will cost with this said of their items: asked of a route in which the goods have changed hands so. */
function priceWith(state: RootState, validations: Table<ItemValidation>): readonly NewTotals[] {
  const orders = getOrdersOfItems(state, Object.keys(validations))
  if (orders.length === 0) return []
  const items = getSelectedStopItems(state).filter(({ rowId }) => rowId in validations)
  const counted = Object.fromEntries(
    items.map(({ entity, rowId }) => {
      const done = asSaid(entity, validations[rowId])
      return [entity.id, pickSizes(done, ['actualSize', 'actualPickupSize'])]
    }),
  )
  const count = updateEntities(items[0]?.type === ORDER ? { orders: counted } : { lineItems: counted })
  const entities = [...orders.map(forgetTotals), count].reduce(entitiesReducer, state.route.entities)
  const after = { ...state, route: { ...state.route, entities } }
  const pricedOrders = byId(getSelectedStopOrders(after))
  const pricedItems = byId(getSelectedStopLineItems(after))
  return orders.map(({ order, changed, isWhole }) => ({
    orderId: order.id,
    newOrderTotalPrice: pricedOrders[order.id]?.totalPrice ?? 0,
    lineItems: (isWhole ? [] : changed).map(({ id }) => ({
      lineItemId: id,
      newLineItemTotalPrice: pricedItems[id]?.totalPrice ?? 0,
    })),
  }))
}
const toValidations = (row: ItemCheckingRow, validation: ItemValidation) =>
  Object.fromEntries(getItemIds(row).map(rowId => [rowId, validation]))

/** The edits count from here on, with what the orders cost by them. */
const applyHeldEdits = ({ state }: Now): Sendable =>
  Object.entries(getNewPricesTemporaryState(state)).map(([id, { item, validation, ...totals }]) => [
    setTotals({ orderId: Number(id), ...totals }),
    deliveryDetailActions.editItem(item, validation),
    removeNewPricesFromOrder(Number(id)),
  ])
export const acceptHeldEdits = ({ state }: Now): Sendable =>
  changeOrders(Object.keys(getNewPricesTemporaryState(state)).map(Number), applyHeldEdits)

/** An edit is held until the driver agrees that the payments follow it. */
const checkEdit =
  (item: ItemCheckingRow, validation: ItemEdit) =>
  ({ state }: Now): Sendable => {
    const [totals] = priceWith(state, toValidations(item, validation))
    const goBack = goBackToNavigation('StopArrivalItemDetailsPage')
    if (!totals) return [deliveryDetailActions.editItem(item, validation), goBack]
    return [
      resetDataToChangePayments(),
      saveNewPricesData({ ...totals, item, validation }),
      now =>
        mustPaymentsFollow(now.state, totals.orderId)
          ? fixAmountsPopup.showPopUp()
          : [applyHeldEdits, goBack],
    ]
  }

/** It was edited or refused: then it has a price of its own, even by an edit to the plan. */
const hasNewPrice = (state: RootState, { type, entity }: ReturnType<typeof getSelectedStopItems>[number]) =>
  entity.id in (type === ORDER ? getOrderCalculatedPrices(state) : getLineItemCalculatedPrices(state))

/** The office may have changed the plan by which an edit was priced. Once it's told, the quantity says what that costs. */
const priceAnew = ({ state }: Now): Sendable => {
  const { deliveryDetail } = state.route.stop
  const edited = getSelectedStopItems(state).filter(
    item => isUntold(deliveryDetail, item.rowId) && hasNewPrice(state, item),
  )
  const validations = edited.map(({ rowId }) => [rowId, deliveryDetail.currentValidations[rowId]])
  return priceWith(state, Object.fromEntries(validations)).map(setTotals)
}

/** Some of it was counted otherwise than planned, or has a price of its own. */
function hasChanged(state: RootState, row: ItemCheckingRow): boolean {
  const rowIds = getItemIds(row)
  return getSelectedStopItems(state).some(
    item => rowIds.includes(item.rowId) && (isCountedOtherwise(item.entity) || hasNewPrice(state, item)),
  )
}

/**
 * The item is as before the driver said anything of it, with the stored total. Quantities are only worked out anew
 * when the driver delivers, and until then those of what was refused or counted would still be charged.
 */
const takeBack =
  (row: ItemCheckingRow) =>
  ({ state }: Now): Sendable => {
    if (!hasChanged(state, row)) return []
    const orders = getOrdersOfItems(state, getItemIds(row))
    const isOpenAgain = getConfirmDeliveriesBeforeDepart(state)
    const mark = isOpenAgain ? {} : { byPlan: true }
    const untouched = (item: Sizes & { readonly id: Id }) => [
      item.id,
      isUnplanned(item) ? {} : { ...FORGOTTEN_DONE, ...(isOpenAgain ? {} : asPlanned(item)), ...mark },
    ]
    return changeOrders(
      orders.map(({ order }) => order.id),
      [
        orders.map(forgetTotals),
        updateEntities({
          stops: Object.fromEntries(getSelectedStopsUnmerged(state).map(({ id }) => [id, mark])),
          orders: Object.fromEntries(
            orders.map(({ order, isWhole }) => (isWhole ? untouched(order) : [order.id, mark])),
          ),
          lineItems: Object.fromEntries(orders.flatMap(({ changed }) => changed.map(untouched))),
        }),
      ],
    )
  }

const refuse =
  (row: ItemCheckingRow) =>
  ({ state }: Now): Sendable => {
    const totals = priceWith(state, toValidations(row, false))
    return changeOrders(
      totals.map(({ orderId }) => orderId),
      totals.map(setTotals),
    )
  }

/** What the customer pays follows what the driver checks. */
export const priceRoutine = [
  every(CHECK_PRICES_AFTER_EDIT_ITEM, ({ payload: { item, validation } }) => checkEdit(item, validation)),
  every(CHECK_PRICES_AFTER_TOGGLE_ITEM, ({ payload: { item } }) => takeBack(item)),
  every(deliveryDetailActions.REMOVED_ITEM, ({ payload: { item } }) => [
    refuse(item),
    goBackToNavigation('StopArrivalItemDetailsPage'),
  ]),
  every(DELETE_ORDER.FAILED, () => notice('driver.new.order.notDeleted', NOTIFICATION_TYPE_ERROR)),
  every(DELETE_ORDER.SUCCEEDED, () => payWithoutGone),
  every([SELECT_STOP, FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED], () => [
    priceAnew,
    payWithoutGone,
  ]),
] satisfies Routine
