import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { AllowedSkuType } from '../../../server/configurationRecords'
import type { BillingAppliedRule } from '../../../server/operations/documents'
import type { Action } from '../../../store/action'
import {
  ADD_ORDER,
  addOrderItemsTabActions,
  changeOrderDetails,
  changeOrderDetailsWithMultipleUnits,
  deliveryDetailActions,
  getAllSkusWithPricesActions,
  selectStop,
  setCurrentOrderClassId,
  updateEntities,
} from '../../actions'
import type { RouteState } from '../../reducer'
import {
  addOrderItemsTabSelectors,
  getAllProductsWithPricesFilter,
  getCurrentOrderClass,
  getShoppingCartItems,
  getShortDeliveredLineItemsGroupedBySku,
  shouldEnableAddOrderButton,
} from '../../selectors'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'
import { getStockFromStopsDeliveredOrInProgress } from '../goods/stockOnTruck'

const units = { id: 1, key: 'UN', preferredSize: 1 } as const
const water = {
  id: 7,
  key: '7',
  alternativeKey: 'EAN 4711',
  description: 'Water',
  baseUnit: units,
  skuType: { id: 3 },
}
const juice = { id: 8, key: '8', description: 'Juice', baseUnit: units, skuType: { id: 4 } }

const SALE = { id: 1, key: 'SALE' }
const RETURN = { id: 2, key: 'RETURN', pickup: true }

interface Case {
  readonly driverDid?: readonly Action[]
  readonly orderClasses?: RouteState['entities']['orderClassList']
  readonly allowedSkuTypes?: readonly AllowedSkuType[]
  readonly allowRouteChildSku?: boolean
  readonly rule?: Partial<BillingAppliedRule>
}

/** The first customer took 6 of 10 waters and none of 5 juices; the driver is at the second. */
function at({ driverDid = [], orderClasses = { 1: SALE }, allowedSkuTypes = [], ...other }: Case) {
  const lineItems = [
    makeLineItem(100, { sku: water, plannedSize1: 10, actualSize1: 6 }),
    makeLineItem(101, { sku: juice, plannedSize1: 5 }),
  ]
  const served = makeStop(1, {
    actualDeparture: '2024-05-10T08:00:00.000Z',
    orders: [makeOrder(10, { lineItems })],
  })
  const route = reduceAll(
    undefined,
    load(makeRoute([served, makeStop(2, { orders: [] })])),
    selectStop({ id: 2, key: 'S2' }),
    ...driverDid,
  )
  const { configuration } = stateWith({})
  return stateWith({
    configuration: {
      ...configuration,
      deliverySkuAvailability: { allowRouteChildSku: other.allowRouteChildSku },
    },
    route: {
      ...route,
      entities: {
        ...route.entities,
        allowedSkuTypes,
        orderClassList: orderClasses,
        skuPrices: { 7: { price: 1.1, appliedTax: 0, tax: 0 } },
      },
      documents: {
        ...route.documents,
        billingAppliedRules: [
          {
            id: 1,
            billingAppliedRuleType: 'ORDER',
            filter: 'isNewOrder',
            lineItemTaxFormula: 'skusPrices[sku.key].price * unid * 2',
            ...other.rule,
          },
        ],
      },
    },
  })
}

describe('what can be sold from the truck', () => {
  const offerOf = (stop: Case) =>
    getShortDeliveredLineItemsGroupedBySku(at(stop)).map(({ id, stockSize1, price }) => [
      id,
      stockSize1,
      price,
    ])

  test('is what earlier customers left, with its prices', () => {
    expect(offerOf({})).toEqual([
      [7, 4, 1.1],
      [8, 5, 0],
    ])
  })
  test('is no longer what was sold to the next customer', () => {
    const order = {
      number: 'N',
      newOrder: true,
      lineItems: [{ sku: { id: 7 }, plannedSize1: 3, size1AliasConfig: units }],
      plannedSize1: 3,
    }
    const args = { routeId: 1, stopKey: 'S2', order, orderWithKeyEnabled: true }
    expect(offerOf({ driverDid: [act(ADD_ORDER.QUEUED, { args })] })).toEqual([
      [7, 1, 1.1],
      [8, 5, 0],
    ])
  })
  test('is of the types that the chosen class allows', () => {
    const allowedSkuTypes = [{ id: 1, skuType: { id: 4 }, orderClass: { id: 1 } }]
    expect(offerOf({ allowedSkuTypes, driverDid: [setCurrentOrderClassId(1)] })).toEqual([[8, 5, 0]])
    expect(offerOf({ allowedSkuTypes, driverDid: [setCurrentOrderClassId(2)] })).toHaveLength(2)
  })
})

describe('the cart', () => {
  const typed = changeOrderDetailsWithMultipleUnits(7, 'firstQuantity', 3, units)
  const collect = (state: ReturnType<typeof at>, ...ids: readonly number[]) => {
    const { entities } = state.route.entities
    const selected = ids.map(id => [id, { id, ...entities.skus[id], selected: true }])
    const skus = { ...entities.skus, ...Object.fromEntries(selected) }
    return stateWith({
      ...state,
      route: {
        ...state.route,
        entities: { ...state.route.entities, entities: { ...entities, skus } },
      },
    })
  }

  it.each<[string, ReturnType<typeof at>, object]>([
    ['at the price of the product', at({ driverDid: [changeOrderDetails(7, 3)] }), { totalSalePrice: 3.3 }],
    [
      'in its units, by the rule for new orders',
      at({ allowRouteChildSku: true, driverDid: [typed] }),
      { totalSalePrice: 6.6, unitPrice: 1.1 },
    ],
    [
      'of what is collected',
      collect(at({ orderClasses: { 2: RETURN }, driverDid: [typed] }), 7),
      { totalSalePrice: 6.6, quantities: [{ slot: 1, quantity: 3, unit: units }] },
    ],
    [
      'with the tax that comes on top',
      at({
        allowRouteChildSku: true,
        driverDid: [typed],
        rule: { orderTaxFormula: 'result.subTotalOrder * 0.5' },
      }),
      { totalSalePrice: 6.6, tax: 3.3 },
    ],
  ])('%s', (_, state, item) => {
    expect(getShoppingCartItems(state)).toMatchObject([{ id: 7, ...item }])
    expect(shouldEnableAddOrderButton(state)).toBe(true)
  })

  it.each<[string, Case, object]>([
    [
      'its price is unknown',
      { allowRouteChildSku: true, driverDid: [typed], rule: { lineItemTaxFormula: 'sku.nothing.at.all' } },
      { totalSalePrice: 0, fault: 'hasNoPrice' },
    ],
    [
      'the customer before took more after all',
      {
        allowRouteChildSku: true,
        driverDid: [typed, updateEntities({ lineItems: { 100: { actualSize1: 8 } } })],
      },
      { totalSalePrice: 6.6, fault: 'isTooMuch' },
    ],
    [
      'nothing is left of it',
      { driverDid: [changeOrderDetails(7, 3), updateEntities({ lineItems: { 100: { actualSize1: 10 } } })] },
      { totalSalePrice: 3.3, fault: 'isTooMuch' },
    ],
  ])('keeps an item that can no longer be sold, and no order is made of it: %s', (_, stop, item) => {
    const state = at(stop)
    expect(getShoppingCartItems(state)).toMatchObject([item])
    expect(shouldEnableAddOrderButton(state)).toBe(false)
  })

  test('leaves out nothing that is to be collected: no order is made until all is counted', () => {
    const state = collect(at({ orderClasses: { 2: RETURN }, driverDid: [typed] }), 7, 8)
    expect(shouldEnableAddOrderButton(state)).toBe(false)
  })
})

test('of several classes one has to be chosen, a single one is taken', () => {
  const driverDid = [changeOrderDetails(7, 3)]
  const orderClasses = { 1: SALE, 2: RETURN, 3: { id: 3, allowNewOrder: false } }
  const undecided = at({ driverDid, orderClasses })
  expect([getCurrentOrderClass(undecided), shouldEnableAddOrderButton(undecided)]).toEqual([{}, false])
  expect(getCurrentOrderClass(at({ driverDid }))).toEqual(SALE)
})

test('products are found by what the SKU is called, also by the customer', () => {
  const state = at({
    driverDid: [getAllSkusWithPricesActions.filter('jui'), addOrderItemsTabActions.filter('4711')],
  })
  expect(getAllProductsWithPricesFilter.getFilteredItems(state)).toMatchObject([{ id: 8, price: 0 }])
  expect(addOrderItemsTabSelectors.getFilteredItems(state)).toMatchObject([{ id: 7 }])
})

describe('at stops that are still open', () => {
  const actualArrival = '2024-05-10T08:00:00.000Z'
  const open = (id: number) => makeStop(id, { actualArrival })
  const row = (type: string, id: number) => ({
    entity: { id, plannedSize1: 10 },
    type,
    rowId: `${type}_${id}`,
    groupRowId: '',
  })
  const edit = { quantity1: 0, reason1: 8 }

  it.each<[string, readonly Action[], number | undefined]>([
    ['nothing that the customer is still to get', [], undefined],
    [
      'nothing that is confirmed and still to be delivered',
      [deliveryDetailActions.validateItem(row('LINE_ITEM', 100))],
      undefined,
    ],
    ['what was counted less', [updateEntities({ lineItems: { 100: { actualSize1: 6 } } })], 4],
    ['what was refused', [deliveryDetailActions.removeItem(row('LINE_ITEM', 100), 8)], 10],
    ['what was counted as none', [deliveryDetailActions.editItem(row('LINE_ITEM', 100), edit)], 10],
    ['what was refused with its order', [deliveryDetailActions.removeItem(row('ORDER', 10))], 10],
    [
      'what was refused before this login',
      [updateEntities({ lineItems: { 100: { actualSize1: 0, shortReasonCode: { id: 8 } } } })],
      10,
    ],
  ])('%s can be sold', (_, driverDid, left) => {
    const route = reduceAll(undefined, load(makeRoute([open(1), open(2), makeStop(3)])), ...driverDid)
    const [water] = getStockFromStopsDeliveredOrInProgress(stateWith({ route }))
    expect(water?.stockSize1).toBe(left)
  })
})
