import { asSent, byKey, recordsIn } from '../answers'
import { get, path, post, query } from '../operation'
import { type Condition, createFilters, generateSkuFilters, where, whereAny } from '../query'
import type { Id, Named, Ref, SizeSlot, SkuRecord } from '../records'
import { normalizeSkuSizeConversions } from '../schemas'

interface SkuQuery {
  /** Leaves out the SKUs whose prices are known. */
  readonly skuBlackList: readonly Condition[]
}

interface DocumentOptions {
  readonly billingRulesEnabled?: boolean
  readonly mobileDocumentsEnabled?: boolean
}

export interface SkuPriceRecord {
  readonly sku?: Partial<Named>
  readonly price?: number
  readonly appliedTax?: number
  readonly tax?: number
}

type ActualSizes = { readonly [Field in `actualSize${SizeSlot}`]?: number }

/** Packaging that a customer borrows. */
interface NewConsignedSku extends ActualSizes {
  readonly dateConsigned: string
  readonly location: Ref
  readonly sku: Ref
  readonly size1Alias?: Ref
  readonly size2Alias?: Ref
  readonly size3Alias?: Ref
}

/** Borrowed packaging that came back. */
interface ResolvedConsignedSku extends ActualSizes, Ref {
  readonly amountReceived?: number
}

interface OnRoute {
  readonly routeId: Id
}

export const stockOperations = {
  fetchSkuList: query(
    'Sku',
    ({ mobileDocumentsEnabled }: SkuQuery & Pick<DocumentOptions, 'mobileDocumentsEnabled'>) =>
      createFilters(generateSkuFilters('', { withUnits: true, withSkuGroup: mobileDocumentsEnabled })),
    ({ skuBlackList }) => where(...skuBlackList),
    asSent<readonly SkuRecord[] | undefined>,
  ),
  /** The ids by their keys. */
  fetchSkuId: query(
    'Sku',
    createFilters(['key', 'skuType.id', 'id']),
    ({ skuKeyArray }: { readonly skuKeyArray: readonly string[] }) => where({ attr: 'key', in: skuKeyArray }),
    (skus: readonly (Ref & { readonly key: string })[]) =>
      byKey(
        skus,
        ({ key }) => key,
        ({ id }) => id,
      ),
  ),
  fetchSkuPricesList: get(
    ({ routeId }: OnRoute) => path`/SkuOrganizationPriceList/Route/${routeId}`,
    recordsIn<SkuPriceRecord>,
  ),
  fetchOrganizationSkuPricesList: query(
    'SkuOrganizationPriceList',
    createFilters(['*', 'organization.key', 'sku.key']),
    ({ skuBlackList }: SkuQuery) => where(...skuBlackList),
    asSent<readonly SkuPriceRecord[] | undefined>,
  ),
  fetchSkuSizeConversions: query(
    'SkuSizeConversion',
    ({
      billingRulesEnabled,
      mobileDocumentsEnabled,
    }: DocumentOptions & {
      readonly skuIds: readonly Id[]
      /** Of planned loans and of what is carried for customers. */
      readonly skuChildIds?: readonly Id[]
    }) => {
      const parts = { withUnits: billingRulesEnabled, withSkuGroup: mobileDocumentsEnabled }
      return createFilters([
        'id',
        ...generateSkuFilters('sku.', parts),
        ...generateSkuFilters('skuChild.', parts),
        'qty',
        'sizeAlias.*',
        ...(mobileDocumentsEnabled ? ['parentSkuSizeAlias.*'] : []),
      ])
    },
    ({ skuIds, skuChildIds = [] }) =>
      whereAny(
        { attr: 'sku.id', in: skuIds },
        { attr: 'skuChild.id', in: skuIds },
        ...(skuChildIds.length > 0 ? [{ attr: 'skuChild.id', in: skuChildIds }] : []),
      ),
    normalizeSkuSizeConversions,
  ),

  addConsignedSku: post(
    '/RouteConsignedSku/AddConsignedSku',
    ({ routeId, consignedSku }: OnRoute & { readonly consignedSku: NewConsignedSku }) => ({
      ...consignedSku,
      route: { id: routeId },
    }),
  ),
  resolveConsignedSku: post(
    '/RouteConsignedSku/ResolveConsignedSku',
    ({ consignedSku }: { readonly consignedSku: ResolvedConsignedSku }) => consignedSku,
  ),
  /** Both come from other apps and are passed on as they are. */
  addHolderMaterial: post(
    '/RouteHolderMaterial',
    ({ routeId, holderMaterial }: OnRoute & { readonly holderMaterial: object }) => ({
      route: { id: routeId },
      ...holderMaterial,
    }),
  ),
  addExtraLineItem: post(
    '/RouteExtraLineItem',
    ({ routeId, extraLineItem }: OnRoute & { readonly extraLineItem: object }) => ({
      route: { id: routeId },
      ...extraLineItem,
    }),
  ),
}
