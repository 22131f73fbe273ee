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
  saveNewPricesData,
  setNewTotalPriceToOrderAndLineItems,
  updateEntities,
} from '../../route/actions'
import { FORGOTTEN_DONE } from '../../route/entities/nothingDone'
import { asPlanned } from '../../route/entities/quantitiesAtStops'
import { entitiesReducer } from '../../route/entities/reducer'
import { asSaid } from '../../route/itemChecking/actualQuantities'
import { getRowId } from '../../route/itemChecking/itemStatus'
import {
  getItemIds,
  type ItemCheckingRow,
  type ItemEdit,
  type ItemValidation,
} from '../../route/itemChecking/rows'
import { LINE_ITEM, ORDER } from '../../route/recordKinds'
import type { Id, Sizes } from '../../route/records'
import { isCountedOtherwise } from '../../route/rules/deliveryOutcome'
import { isUnplanned, mapSizes } from '../../route/rules/sizes'
import {
  getLineItemCalculatedPrices,
  getNewPricesTemporaryState,
  getOrderCalculatedPrices,
  getSelectedStopLineItems,
  getSelectedStopOrders,
} from '../../route/selectors'
import type { PricedLineItem, PricedOrder } from '../../route/selectors/orders/priceStop'
import { byId } from '../../server/answers'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { fixAmountsPopup, goBackToNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { getSelectedStopItems, getSelectedStopOrdersWithItems, getSelectedStopsUnmerged } from '../selectors'
import { changeOrders, mustPaymentsFollow, payWithoutGone } from './registeredPayments'

/** The orders that the row is about, with those of their line items that it stands for. */
function getOrdersOfRow(state: RootState, row: ItemCheckingRow) {
  const rowIds = getItemIds(row)
  return getSelectedStopOrdersWithItems(state).flatMap(({ order, lineItems }) => {
    const isWhole = rowIds.includes(getRowId(ORDER, order.id))
    const changed = isWhole
      ? lineItems
      : lineItems.filter(({ id }) => rowIds.includes(getRowId(LINE_ITEM, id)))
    return isWhole || changed.length > 0 ? [{ order, changed, isWhole }] : []
  })
}

type OfRow = ReturnType<typeof getOrdersOfRow>[number]
type NewTotals = Pick<NewPrices, 'newOrderTotalPrice' | 'lineItems'>

const setTotals = (orderId: Id, { newOrderTotalPrice, lineItems }: NewTotals) =>
  setNewTotalPriceToOrderAndLineItems(orderId, newOrderTotalPrice, lineItems)
const forgetTotals = ({ order, changed }: OfRow) =>
  removeNewTotalPriceToOrderAndLineItems(
    order.id,
    changed.map(({ id }) => ({ lineItemId: id })),
  )

/** Tells what the orders will cost with this said of their goods: asked of a route in which they have changed hands so. */
function priceWith(state: RootState, orders: readonly OfRow[], validation: ItemValidation) {
  const toCount = (entity: PricedOrder | PricedLineItem) => {
    const done = asSaid(entity, validation)
    return [entity.id, mapSizes(['actualSize', 'actualPickupSize'], (kind, slot) => done[`${kind}${slot}`])]
  }
  const counted = updateEntities({
    orders: Object.fromEntries(orders.flatMap(({ order, isWhole }) => (isWhole ? [toCount(order)] : []))),
    lineItems: Object.fromEntries(
      orders.flatMap(({ changed, isWhole }) => (isWhole ? [] : changed.map(toCount))),
    ),
  })
  const entities = [...orders.map(forgetTotals), counted].reduce(entitiesReducer, state.route.entities)
  const after = { ...state, route: { ...state.route, entities } }
  const pricedOrders = byId(getSelectedStopOrders(after))
  const pricedItems = byId(getSelectedStopLineItems(after))
  return ({ order, changed, isWhole }: OfRow): NewTotals => ({
    newOrderTotalPrice: pricedOrders[order.id]?.totalPrice ?? 0,
    lineItems: (isWhole ? [] : changed).map(({ id }) => ({
      lineItemId: id,
      newLineItemTotalPrice: pricedItems[id]?.totalPrice ?? 0,
    })),
  })
}

/** The edits count from here on, with what the orders cost by them. */
export const applyHeldEdits = ({ state }: Now): Sendable =>
  Object.entries(getNewPricesTemporaryState(state)).map(([id, { item, validation, ...totals }]) => [
    setTotals(Number(id), totals),
    deliveryDetailActions.editItem(item, validation),
    removeNewPricesFromOrder(Number(id)),
  ])

/** An edit is held until the payments fit it. */
const checkEdit =
  (item: ItemCheckingRow, validation: ItemEdit) =>
  ({ state }: Now): Sendable => {
    const [ofRow] = getOrdersOfRow(state, item)
    const goBack = goBackToNavigation('StopArrivalItemDetailsPage')
    if (!ofRow) return [deliveryDetailActions.editItem(item, validation), goBack]
    const orderId = ofRow.order.id
    return [
      resetDataToChangePayments(),
      saveNewPricesData({ orderId, ...priceWith(state, [ofRow], validation)(ofRow), item, validation }),
      now =>
        mustPaymentsFollow(now.state, orderId) ? fixAmountsPopup.showPopUp() : [applyHeldEdits, goBack],
    ]
  }

/** Not all of it is as planned, or it was edited: then it has a price of its own, even by an edit to the plan. */
function hasChanged(state: RootState, row: ItemCheckingRow): boolean {
  const rowIds = getItemIds(row)
  return getSelectedStopItems(state).some(({ rowId, type, entity }) => {
    const newPrices = type === ORDER ? getOrderCalculatedPrices(state) : getLineItemCalculatedPrices(state)
    return rowIds.includes(rowId) && (isCountedOtherwise(entity) || entity.id in newPrices)
  })
}

/**
 * The item is as before the driver said anything of it, with the stored total. Quantities are only worked out anew
 * when the driver delivers, and until then those of what was refused or counted would still be charged.
 */
const takeBack =
  (row: ItemCheckingRow) =>
  ({ state }: Now): Sendable => {
    if (!hasChanged(state, row)) return []
    const orders = getOrdersOfRow(state, row)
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
    const orders = getOrdersOfRow(state, row)
    const priceOf = priceWith(state, orders, false)
    return changeOrders(
      orders.map(({ order }) => order.id),
      orders.map(ofRow => setTotals(ofRow.order.id, priceOf(ofRow))),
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
  every([DELETE_ORDER.SUCCEEDED, FETCH_ROUTE_DETAILS.SUCCEEDED], () => payWithoutGone),
] satisfies Routine
