import { createSelector } from 'reselect'
import { createItemCheckingSelectors } from '../../route/itemChecking/itemCheckingSelectors'
import { BRAND, MANIFEST, ROUTE, SKU, TRANSPORT } from '../../route/recordKinds'
import { getActiveManifests, getActiveTransports, getAllBrands } from '../../route/selectors'
import { byId } from '../../server/answers'
import type { RootState } from '../../store/state'

export const auditSelectors = createItemCheckingSelectors(({ audit }: RootState) => audit, {
  /** Offers a way of grouping only when some of the goods have a value for it. */
  getICGroupOptions: createSelector([getActiveManifests], manifests => [
    ...(manifests.some(({ sku }) => sku?.brand) ? [BRAND] : []),
    ...(manifests.some(({ sku }) => sku) ? [SKU] : []),
    ...(manifests.some(({ transport }) => transport) ? [TRANSPORT] : []),
    ROUTE,
  ]),
  getICDetailLevel: () => MANIFEST,
  getICTables: createSelector(
    [getActiveManifests, getAllBrands, getActiveTransports],
    (manifests, brands, transports) => ({
      manifests: byId(manifests),
      brands,
      transports: byId(transports),
    }),
  ),
})
