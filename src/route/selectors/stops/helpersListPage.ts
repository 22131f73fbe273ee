import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import { routeField } from '../tables/read'
import { getAllHelpers } from './helpers'

export const helpersListPageSelectors = createItemsFilterSelectors(routeField('helpersListPage'), {
  getAllItems: getAllHelpers,
  fields: ['name'],
})
