import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { getCurrency } from '../../i18n/selectors'
import { ListRow, type ListRowProps } from '../../kit/ListRow'
import { getSkuKey } from '../../route/selectors'
import { bind } from '../../store/bind'

interface ProductRowProps extends Pick<ListRowProps, 'control' | 'isSelected' | 'onTap'> {
  readonly sku: { readonly key?: string; readonly description?: string }
  readonly price?: number
  readonly children?: ReactNode
}

/** A product with what it's called and costs. */
export const ProductRow = bind({ currency: getCurrency })<ProductRowProps>(
  ({ sku, price, currency, children, ...row }) => {
    const { formatNumber } = useIntl()
    return (
      <ListRow
        {...row}
        title={sku.description ?? getSkuKey(sku)}
        subtitle={[
          getSkuKey(sku),
          price !== undefined && formatNumber(price, { style: 'currency', currency }),
        ]
          .filter(Boolean)
          .join(' · ')}
      >
        {children}
      </ListRow>
    )
  },
)
