import type { IntlShape } from 'react-intl'
import type { ItemCheckingRow } from '../../../route/itemChecking/rows'
import { ORDER, SKU } from '../../../route/recordKinds'
import { getItemSubtitle, getOrderSubtitle } from '../../../route/selectors'
import { getRowEntity, type RowEntity } from './rowEntity'

/** What is known of the order, or how it's paid. Its amount, which stands beside the note, is told only where it's split. */
export function getOrderNote(order: RowEntity, currency: string, intl: IntlShape): string {
  const [payment, ...others] = order.paymentDescription ?? []
  const noted =
    others.length > 0
      ? order
      : { ...order, description: order.description || payment?.description, paymentDescription: [] }
  return getOrderSubtitle(noted, currency, intl)
}

/** A product has nothing to say that its title doesn't. */
export const getGroupNote = (group: ItemCheckingRow, currency: string, intl: IntlShape): string =>
  group.type === SKU ? '' : getOrderNote(getRowEntity(group), currency, intl)

/** Of a line item: under which promotion it's sold. */
export function getItemNote(item: ItemCheckingRow, currency: string, intl: IntlShape): string {
  if (item.type === ORDER) return getOrderNote(getRowEntity(item), currency, intl)
  const promotion = getItemSubtitle(item, currency, intl)
  return promotion && `${intl.formatMessage({ id: 'driver.sku.promotion' })} ${promotion}`
}
