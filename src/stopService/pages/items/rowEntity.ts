import type { CheckedEntity, ItemCheckingRow } from '../../../route/itemChecking/rows'
import type { SizeAlias } from '../../../route/records'
import type { SlotUnits } from '../../../route/rules/sizes'
import type { PricedLineItem, PricedOrder } from '../../../route/selectors'

type OfOrder = Pick<
  PricedOrder,
  | 'allowShort'
  | 'canChangePaymentMethod'
  | 'changedPaymentMethod'
  | 'consolidationType'
  | 'newOrder'
  | 'orderClass'
  | 'paymentDescription'
  | 'serverId'
  | 'showPriceZero'
  | 'stopId'
>
type OfLineItem = Pick<PricedLineItem, 'bonusKey' | 'sku' | 'udfs'>

/** What else the record of a row holds depends on its kind. */
export type RowEntity = CheckedEntity &
  SlotUnits<SizeAlias> &
  Partial<OfOrder & OfLineItem> & { readonly description?: string }

export const getRowEntity = ({ entity }: Pick<ItemCheckingRow, 'entity'>): RowEntity => entity

export const getOrderClassText = ({ orderClass }: Pick<RowEntity, 'orderClass'>): string | undefined =>
  orderClass?.key && orderClass.description ? `${orderClass.key} - ${orderClass.description}` : undefined
