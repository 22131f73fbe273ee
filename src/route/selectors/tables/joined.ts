import type { SizeAliasConfigs, SizeAliases } from '../../../server/records'
import type {
  Id,
  LineItem,
  Location,
  Order,
  RecordOf,
  Route,
  SizeAlias,
  SizeSlot,
  Sku,
  Stop,
  StopType,
} from '../../records'
import type { SkuPrice } from '../../skuPrices'
import type { With } from './extend'

// Records of the tables with their relations in them, in place of the ids.

export type JoinedLocation = With<
  Location,
  { readonly locationType?: RecordOf<'locationTypes'>; readonly accountType?: RecordOf<'accountTypes'> }
>

export type JoinedRoute = With<
  Route,
  SizeAliasConfigs & {
    readonly origin?: Location
    readonly destination?: Location
    readonly organization?: RecordOf<'organizations'>
  }
>

/** Another driver's visit to the stop's location. */
export type JoinedVisit = RecordOf<'stopEtaListeners'> & {
  readonly driverUserName: string
  readonly driverOrganization: string
}

export type JoinedStop = With<
  Stop,
  SizeAliasConfigs & {
    readonly location?: JoinedLocation
    readonly stopType: Partial<StopType>
    readonly stopEtaListeners?: readonly JoinedVisit[]
  }
>

export type SkuWithPrice = Sku & { readonly price?: SkuPrice }

export type JoinedOrder = With<Order, SizeAliasConfigs>
export type JoinedLineItem = With<LineItem, SizeAliasConfigs & { readonly sku?: SkuWithPrice }>

interface OnTruck {
  readonly sku?: SkuWithPrice
  readonly transport?: RecordOf<'transports'>
}
export type JoinedManifest = With<RecordOf<'manifests'>, SizeAliases & OnTruck>
export type JoinedHolderMaterial = With<RecordOf<'holderMaterials'>, SizeAliases & OnTruck>
export type JoinedConsignedSku = With<
  RecordOf<'consignedSkus'>,
  SizeAliases & { readonly sku?: SkuWithPrice }
>

/** Its quantity lies in the slot of its unit, as that of a line item. */
export type JoinedAdditionalMaterial = SizeAliasConfigs & {
  readonly [Field in `plannedSize${SizeSlot}`]?: number
} & {
  readonly id: Id
  readonly sku?: SkuWithPrice
  readonly transport?: Id
  readonly preferredSize: SizeSlot
  readonly isAdditionalMaterial: true
}

export type JoinedConversion = With<
  RecordOf<'skuSizeConversions'>,
  {
    readonly sku?: SkuWithPrice
    readonly skuChild?: SkuWithPrice
    readonly sizeAlias?: SizeAlias
    readonly parentSkuSizeAlias?: SizeAlias
  }
>

export interface Brand {
  readonly id: string
  readonly skus: readonly Id[]
}
