import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { getSelectedProductsList } from '../../../ui/selectors'
import { groupBy } from '../../../util/collections'
import { readOwn } from '../../../util/record'
import { mapTable } from '../../entities/merge'
import type { Id, Table } from '../../records'
import { getUnitSlot } from '../../rules/units'
import { extend } from './extend'
import type {
  Brand,
  JoinedAdditionalMaterial,
  JoinedConsignedSku,
  JoinedConversion,
  JoinedHolderMaterial,
  JoinedManifest,
  SkuWithPrice,
} from './joined'
import { getResolveUnits } from './resolveUnits'
import {
  getAllSizeAliases,
  getAllSkusPrices,
  getRawAdditionalMaterials,
  getRawHolderMaterials,
  getRawLineItems,
  getRawManifests,
  getRawNewConsignedSkus,
  getRawPlannedConsignedSkus,
  getRawSkuSizeConversions,
  getRawSkus,
  getRawTransports,
} from './tables'

export const getSkusWithPrice = createSelector(
  [getRawSkus, getAllSkusPrices],
  (skus, prices): Table<SkuWithPrice> =>
    mapTable(skus, sku => extend(sku, { price: readOwn(prices, sku.key) })),
)
export const getAllSkus = createSelector([getSkusWithPrice, getRawLineItems], (skus, lineItems) => {
  const linesOf = groupBy(Object.values(lineItems), ({ sku }) => sku)
  return mapTable(skus, sku => extend(sku, { lineItems: (linesOf.get(sku.id) ?? []).map(({ id }) => id) }))
})
/** By their names, which are all that's known of them. */
export const getAllBrands = createSelector(
  [getRawSkus],
  (skus): Table<Brand> =>
    Object.fromEntries(
      [...groupBy(Object.values(skus), ({ brand }) => brand)].flatMap(([id, items]) =>
        id ? [[id, { id, skus: items.map(sku => sku.id) }]] : [],
      ),
    ),
)
/** Conditions under which the server leaves out the SKUs whose prices are known. */
export const getSkuBlackList = (prefix = '') =>
  createSelector([getAllSkusPrices], prices =>
    Object.keys(prices).map(key => ({ attr: `${prefix}key`, neq: key })),
  )
export const getQuantitySkusSelected = (state: RootState): number =>
  Object.keys(getSelectedProductsList(state)).length

/** What lies on the truck beside the orders. */
export const getAllManifests = createSelector(
  [getRawManifests, getSkusWithPrice, getRawTransports, getResolveUnits],
  (manifests, skus, transports, resolveUnits): Table<JoinedManifest> =>
    mapTable(manifests, item =>
      extend(item, resolveUnits(item), {
        sku: skus[item.sku ?? ''],
        transport: transports[item.transport ?? ''],
      }),
    ),
)
export const getAllHolderMaterials = createSelector(
  [getRawHolderMaterials, getSkusWithPrice, getRawTransports, getResolveUnits],
  (materials, skus, transports, resolveUnits): Table<JoinedHolderMaterial> =>
    mapTable(materials, item =>
      extend(item, resolveUnits(item), {
        sku: skus[item.sku ?? ''],
        transport: transports[item.transport ?? ''],
      }),
    ),
)
export const getAllAdditionalMaterials = createSelector(
  [getRawAdditionalMaterials, getSkusWithPrice, getAllSizeAliases],
  (materials, skus, sizeAliases): Table<JoinedAdditionalMaterial> =>
    mapTable(materials, ({ id, sku, transport, sizeAlias, quantity = 0 }) => {
      const unit = sizeAliases[sizeAlias ?? '']
      const slot = getUnitSlot(unit) ?? 1
      return {
        id,
        sku: skus[sku ?? ''],
        transport,
        preferredSize: slot,
        isAdditionalMaterial: true,
        [`size${slot}AliasConfig`]: unit,
        [`plannedSize${slot}`]: quantity,
      }
    }),
)

/** Packaging on loan, as the office planned it … */
export const getAllPlannedConsignedSkus = createSelector(
  [getRawPlannedConsignedSkus, getSkusWithPrice, getResolveUnits],
  (loans, skus, resolveUnits): Table<JoinedConsignedSku> =>
    mapTable(loans, loan => extend(loan, resolveUnits(loan), { sku: skus[loan.sku ?? ''] })),
)
/** … and as the driver lent it. Two stops may have the same. */
export const getAllNewConsignedSkus = createSelector(
  [getRawNewConsignedSkus, getSkusWithPrice, getResolveUnits],
  (loansOfStops, skus, resolveUnits): readonly JoinedConsignedSku[] =>
    Object.values(loansOfStops)
      .flatMap(loans => Object.values(loans))
      .map(loan => extend(loan, resolveUnits(loan), { sku: skus[loan.sku ?? ''] })),
)

/** What a unit of one SKU holds of another. */
const getAllSkuSizeConversions = createSelector(
  [getRawSkuSizeConversions, getSkusWithPrice, getAllSizeAliases],
  (conversions, skus, sizeAliases): Table<JoinedConversion> =>
    mapTable(conversions, conversion =>
      extend(conversion, {
        sku: skus[conversion.sku ?? ''],
        skuChild: skus[conversion.skuChild ?? ''],
        sizeAlias: sizeAliases[conversion.sizeAlias ?? ''],
        parentSkuSizeAlias: sizeAliases[conversion.parentSkuSizeAlias ?? ''],
      }),
    ),
)
export const getConversionsByParentSkuId = createSelector(
  [getAllSkuSizeConversions],
  (conversions): ReadonlyMap<Id | undefined, readonly JoinedConversion[]> =>
    groupBy(Object.values(conversions), ({ sku }) => sku?.id),
)
/** SKUs that come only with others: an id for each id. */
export const getAllImplicitSkus = createSelector(
  [getRawSkuSizeConversions],
  (conversions): Table<Id> =>
    Object.fromEntries(
      Object.values(conversions).flatMap(({ skuChild }) => (skuChild ? [[skuChild, skuChild]] : [])),
    ),
)

export const hasManifests = (state: RootState): boolean => Object.keys(getRawManifests(state)).length > 0
