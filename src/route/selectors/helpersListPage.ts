import { createItemsFilterSelectors } from '../../fragments/itemsFilter'
import { getAllHelpers } from './helpers'
import { routeField } from './read'

export const helpersListPageSelectors = createItemsFilterSelectors(routeField('helpersListPage'), {
  getAllItems: getAllHelpers,
  fields: ['name'],
})
