import type { ArgsOf } from '../../server/callServer'
import type { AllowedLocationType, AllowedSkuType } from '../../server/configurationRecords'
import type { LocationNear } from '../../server/operations/locations'
import type { LocationRecord, Named, OrderClassRecord } from '../../server/records'
import { RELATIONS } from '../../server/schemas'
import type { Driver, Id, LentPackaging, RouteTables, Table, Time } from '../records'
import type { SkuPrice } from '../skuPrices'

/** Computed anew after quantities changed, and not sent yet. */
interface NewPrices {
  readonly orders: Table<number>
  readonly lineItems: Table<number>
}

/** What can be chosen for a new location. */
export interface LocationOptions {
  readonly organization?: readonly Named[]
  readonly locationType?: readonly Named[]
  readonly accountType?: readonly Named[]
  readonly windowType?: readonly Named[]
  readonly serviceTime?: readonly Named[]
}

/**
 * How new the answer to a load will be. `overtaken`: the driver has changed the route since, so the phone is newer.
 * `superseded`: nobody waits for it any more.
 */
export type LoadAge = 'newest' | 'overtaken' | 'superseded'

/** The loaded route in tables, and what belongs to it as a whole. */
export interface RouteEntitiesState {
  readonly entities: RouteTables

  readonly isFetchingRouteDetails: boolean
  /** When the server's route was last merged into the tables. */
  readonly lastSyncDate?: Time
  /** Loads that are asked for and not answered yet. */
  readonly pendingLoads: Table<LoadAge>
  /** The highest id of what was deleted: new records come after it. */
  readonly lastDeletedId?: Id
  /** How many changes of the stops' order wait for the server. */
  readonly unsentSequences: number

  /** How many stops have been numbered as done. */
  readonly doneStopsCount: number
  readonly nextPlannedStopKey?: string
  /** The office changed which stop comes next: the driver shall hear of it. */
  readonly shouldShowForroPopup: boolean
  readonly isAddingStop: boolean
  /** What the server was asked to add, until it says that it has: its answer may have been lost. */
  readonly unansweredStop?: ArgsOf<'addStop'>

  readonly skuPrices: Table<SkuPrice>
  /** The route that was asked for last: only its prices and its path count. */
  readonly requestedRouteId?: Id
  readonly newPrices: NewPrices
  /** Payments that the driver hands back, by the keys of their rows. */
  readonly selectedPaymentsToReturn: readonly string[]
  /** Packaging that is lent on this route, by stop, then by SKU. */
  readonly newConsignedSkus: Table<Table<LentPackaging>>

  readonly currentOrderClassId?: Id
  readonly currentPaymentMethodId?: Id
  readonly isQuantityProductsIsZero: boolean
  readonly orderClassList: Table<OrderClassRecord>
  readonly banks: Table<Named>
  readonly allowedSkuTypes: readonly AllowedSkuType[]
  readonly allowedLocationTypes: Table<AllowedLocationType>

  readonly locationsNear: Table<LocationNear>
  /** Where the driver can add stops without a network. */
  readonly locationsOffline: Table<LocationRecord>
  readonly newLocation: LocationOptions

  readonly helpersQuery: string
  readonly helpersFromSearch: Table<Driver>
}

const { paymentMethods: _, ...tables } = RELATIONS
const emptyTables = Object.fromEntries(Object.keys(tables).map(name => [name, {}])) as unknown as RouteTables

export const initialState: RouteEntitiesState = {
  entities: emptyTables,
  isFetchingRouteDetails: false,
  pendingLoads: {},
  unsentSequences: 0,
  doneStopsCount: 0,
  shouldShowForroPopup: false,
  isAddingStop: false,
  skuPrices: {},
  newPrices: { orders: {}, lineItems: {} },
  selectedPaymentsToReturn: [],
  newConsignedSkus: {},
  isQuantityProductsIsZero: false,
  orderClassList: {},
  banks: {},
  allowedSkuTypes: [],
  allowedLocationTypes: {},
  locationsNear: {},
  locationsOffline: {},
  newLocation: {},
  helpersQuery: '',
  helpersFromSearch: {},
}

export const withTables = (state: RouteEntitiesState, tables: Partial<RouteTables>): RouteEntitiesState =>
  Object.entries(tables).every(([name, table]) => state.entities[name as keyof RouteTables] === table)
    ? state
    : { ...state, entities: { ...state.entities, ...tables } }
