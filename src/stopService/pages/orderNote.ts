import type { IntlShape } from 'react-intl'
import { getOrderSubtitle } from '../../route/selectors'
import type { RowEntity } from './rowEntity'

/** What is known of the order, or how it's paid. Its amount, which stands beside the note, is told only where it's split. */
export function getOrderNote(order: RowEntity, currency: string, intl: IntlShape): string {
  const [payment, ...others] = order.paymentDescription ?? []
  const noted =
    others.length > 0
      ? order
      : { ...order, description: order.description || payment?.description, paymentDescription: [] }
  return getOrderSubtitle(noted, currency, intl)
}
