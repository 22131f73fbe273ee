import { createItemsFilterReducer } from '../../fragments/itemsFilter'
import { createReducer, on, within } from '../../store/reducer'
import {
  ADD_SELF_BILLING_STOP,
  allBillingsActions,
  CLEAN_VALUES_CHANGED,
  DELETE_SELF_BILLING,
  FIRST_VALUE_CHANGED,
  PREPARE_SELF_BILLING_STOP,
  RESET_SELF_BILLING_REDUCER_STATE,
  SAVE_SELF_BILLING,
  SECOND_VALUE_CHANGED,
  SELECT_SELF_BILLING_REASON_CODE,
  SET_SELF_BILLING_ACTIVE,
  THIRD_VALUE_CHANGED,
  TYPE_SELF_BILLING_CHANGED,
} from '../actions'
import type { SelfBillingType } from '../actions/selfBilling'
import type { Id, SizeSlot, Table } from '../records'

interface TypedQuantity {
  readonly value: number
  /** The slot of the unit in which it was typed. */
  readonly preferredSize?: SizeSlot
}

/** What the driver says of a SKU: some is missing, or there's too much of it. */
export interface SelfBilling {
  readonly type?: SelfBillingType
  readonly reasonCodeId?: Id
  readonly sku: Id
  readonly firstValue?: TypedQuantity
  readonly secondValue?: TypedQuantity
  readonly thirdValue?: TypedQuantity
}

export interface SelfBillingState {
  /** By SKU. */
  readonly selfBillings: Table<SelfBilling>
  /** The SKU in work. */
  readonly selfBillingActive?: { readonly id: Id; readonly isPlanned: boolean }
  readonly typeSelfBillingChanged?: SelfBillingType
  readonly selfBillingReasonCodeSelected?: Id
  readonly firstValueChanged?: TypedQuantity
  readonly secondValueChanged?: TypedQuantity
  readonly thirdValueChanged?: TypedQuantity
  readonly allBillings: typeof allBillings.initialState
  /** Asked for, and perhaps made: until the answer is there it's never asked for under another key. */
  readonly unansweredStop?: { readonly routeId: Id; readonly stopKey: string }
}

const allBillings = createItemsFilterReducer(allBillingsActions)

const initialState: SelfBillingState = { selfBillings: {}, allBillings: allBillings.initialState }

export const selfBillingReducer = createReducer(
  initialState,
  within('allBillings', allBillings),
  on(SET_SELF_BILLING_ACTIVE, (state, active) => {
    state.selfBillingActive = active
  }),
  on(TYPE_SELF_BILLING_CHANGED, (state, type) => {
    state.typeSelfBillingChanged = type
  }),
  on(SELECT_SELF_BILLING_REASON_CODE, (state, reasonId) => {
    state.selfBillingReasonCodeSelected = reasonId || undefined
  }),
  on(FIRST_VALUE_CHANGED, (state, quantity) => {
    state.firstValueChanged = quantity
  }),
  on(SECOND_VALUE_CHANGED, (state, quantity) => {
    state.secondValueChanged = quantity
  }),
  on(THIRD_VALUE_CHANGED, (state, quantity) => {
    state.thirdValueChanged = quantity
  }),
  on(CLEAN_VALUES_CHANGED, state => {
    delete state.firstValueChanged
    delete state.secondValueChanged
    delete state.thirdValueChanged
  }),
  on(SAVE_SELF_BILLING, state => {
    const sku = state.selfBillingActive?.id
    if (sku === undefined) return
    state.selfBillings[sku] = {
      type: state.typeSelfBillingChanged,
      reasonCodeId: state.selfBillingReasonCodeSelected,
      sku,
      firstValue: state.firstValueChanged,
      secondValue: state.secondValueChanged,
      thirdValue: state.thirdValueChanged,
    }
  }),
  on(DELETE_SELF_BILLING, ({ selfBillings }, skuId) => {
    delete selfBillings[skuId]
  }),
  on(PREPARE_SELF_BILLING_STOP, (state, stop) => {
    state.unansweredStop = stop
  }),
  on(ADD_SELF_BILLING_STOP.SUCCEEDED, state => {
    delete state.unansweredStop
  }),
  on(RESET_SELF_BILLING_REDUCER_STATE, () => initialState),
)
