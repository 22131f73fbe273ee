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
import { getRowId } from '../../route/itemChecking/itemStatus'
import type { ItemCheckingRow, ItemEdit } from '../../route/itemChecking/rows'
import { getAllPaymentMethods } from '../../route/paymentMethod/selectors'
import { LINE_ITEM, ORDER } from '../../route/recordKinds'
import type { Id, Sizes } from '../../route/records'
import { calculateLineItemTotalPrice } from '../../route/rules/billingRules'
import { asOrdered, getProportionalPrice, type PricedItem } from '../../route/rules/prices'
import { getCountedKinds, isUnplanned, mapSizes } from '../../route/rules/sizes'
import {
  getAllSkusPrices,
  getNewPricesTemporaryState,
  getOrderBillingAppliedRules,
  getRawLineItems,
  getSelectedStop,
  getSelectedStopOrders,
} from '../../route/selectors'
import type { PricedLineItem, PricedOrder } from '../../route/selectors/orders/priceStop'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { fixAmountsPopup, goBackToNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { roundAmount, sum } from '../../util/decimal'
import { getSelectedStopOrdersWithItems, getSelectedStopsUnmerged } from '../selectors'
import { changeOrders, mustPaymentsFollow, payWithoutGone } from './registeredPayments'

/** The orders that the row is about, with those of their line items that it stands for. */
function getOrdersOfRow(state: RootState, row: ItemCheckingRow) {
  const rowIds = 'items' in row ? Object.keys(row.items) : [row.rowId]
  return getSelectedStopOrdersWithItems(state).flatMap(({ order, lineItems }) => {
    const isWhole = rowIds.includes(getRowId(ORDER, order.id))
    const changed = isWhole
      ? lineItems
      : lineItems.filter(({ id }) => rowIds.includes(getRowId(LINE_ITEM, id)))
    return isWhole || changed.length > 0 ? [{ order, lineItems, changed, isWhole }] : []
  })
}

type NewTotals = Pick<NewPrices, 'newOrderTotalPrice' | 'lineItems'>

/** New totals of line items, and with them of their order. */
function getNewTotals(
  { lineItems, changed }: ReturnType<typeof getOrdersOfRow>[number],
  priceOf: (lineItem: PricedLineItem) => number,
): NewTotals {
  const prices = new Map(changed.map(lineItem => [lineItem.id, priceOf(lineItem)]))
  return {
    newOrderTotalPrice: sum(
      lineItems.map(
        lineItem => prices.get(lineItem.id) ?? getProportionalPrice(lineItem, { isFinal: false }),
      ),
    ),
    lineItems: [...prices].map(([lineItemId, newLineItemTotalPrice]) => ({
      lineItemId,
      newLineItemTotalPrice,
    })),
  }
}
const setTotals = (orderId: Id, { newOrderTotalPrice, lineItems }: NewTotals) =>
  setNewTotalPriceToOrderAndLineItems(orderId, newOrderTotalPrice, lineItems)

/** The record as if the typed quantities had been handed over. Without one, all that's planned is. */
function quantitiesOrPlanned<Item extends PricedItem>(item: Item, edit: ItemEdit): Item {
  const planned = asPlanned(item)
  const { actual } = getCountedKinds(item)
  const counted = mapSizes([actual], (_, slot) => edit[`quantity${slot}`] ?? planned[`${actual}${slot}`])
  return { ...item, ...planned, ...counted, byPlan: false }
}

/** What a line item costs with the typed quantities. */
const createPricing = (state: RootState, order: PricedOrder, edit: ItemEdit) => (item: PricedItem) =>
  calculateLineItemTotalPrice({
    lineItem: quantitiesOrPlanned(item, edit),
    order,
    allOrdersOfStop: getSelectedStopOrders(state),
    billingAppliedRules: getOrderBillingAppliedRules(state),
    skusPrices: getAllSkusPrices(state),
    stop: getSelectedStop(state),
    paymentMethod: getAllPaymentMethods(state)[order.paymentMethod ?? ''],
  })

function priceEdit(
  state: RootState,
  ofRow: ReturnType<typeof getOrdersOfRow>[number],
  edit: ItemEdit,
): NewTotals {
  const { order, lineItems, isWhole } = ofRow
  const stored = getRawLineItems(state)
  if (isWhole) {
    // The office's rules price products: of an order without them its share is charged.
    const parts = lineItems.map(lineItem => asOrdered(lineItem, stored))
    const planned = { ...order, parts, priceCalculated: false }
    return {
      newOrderTotalPrice: roundAmount(getProportionalPrice(quantitiesOrPlanned(planned, edit))),
      lineItems: [],
    }
  }
  const priceOf = createPricing(state, order, edit)
  return getNewTotals(ofRow, lineItem => priceOf(asOrdered(lineItem, stored)))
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
      saveNewPricesData({ orderId, ...priceEdit(state, ofRow, validation), item, validation }),
      now =>
        mustPaymentsFollow(now.state, orderId)
          ? fixAmountsPopup.savePopUpData({ isVisible: true, orderId })
          : [applyHeldEdits, goBack],
    ]
  }

/**
 * The item is as before the driver said anything of it, with the stored total. Quantities are only worked out anew
 * when the driver delivers, and until then those of what was refused or counted would still be charged.
 */
const takeBack =
  (row: ItemCheckingRow) =>
  ({ state }: Now): Sendable => {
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
        orders.map(({ order, changed }) =>
          removeNewTotalPriceToOrderAndLineItems(
            order.id,
            changed.map(({ id }) => ({ lineItemId: id })),
          ),
        ),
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
    return changeOrders(
      orders.map(({ order }) => order.id),
      orders.map(ofRow =>
        setTotals(
          ofRow.order.id,
          getNewTotals(ofRow, () => 0),
        ),
      ),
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
