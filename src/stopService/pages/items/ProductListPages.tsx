import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconListNumbers from '@tabler/icons-react/icons/IconListNumbers'
import type { ComponentType, ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../../frame/ActionButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import type { TextKey } from '../../../i18n/messages'
import {
  canceledProductsActions,
  deliveredProductsActions,
  productUnloadActions,
} from '../../../route/actions'
import {
  canceledProductsSelectors,
  deliveredProductsSelectors,
  productUnloadSelectors,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { popNavigation } from '../../../ui/actions'
import { createProductList, type ProductListConfig } from './ProductList'
import { ScanButton } from './ScanButton'

interface ProductListPage extends ProductListConfig {
  readonly title: TextKey
  /** The button that leads back. */
  readonly back: { readonly label: TextKey; readonly icon: ReactNode }
}

function createProductListPage({ title, back, ...list }: ProductListPage): ComponentType {
  const List = createProductList(list)
  return bind(
    {},
    { leave: () => [popNavigation(), list.itemCheckingActions.resetReducerState()] },
  )(({ leave }) => {
    const { formatMessage } = useIntl()
    return (
      <PageWithToolbars
        title={formatMessage({ id: title })}
        bottomBarItemsCenter={list.isChecked && <ScanButton />}
        bottomBarItemsRight={
          <ActionButton id="ok" label={formatMessage({ id: back.label })} icon={back.icon} action={leave} />
        }
      >
        <List />
      </PageWithToolbars>
    )
  })
}

const ok = { label: 'general.button.ok', icon: <IconCheck /> } as const

/** What came back of today's load … */
export const CanceledProductsPage = createProductListPage({
  title: 'driver.canceledproducts',
  back: ok,
  itemCheckingActions: canceledProductsActions,
  itemCheckingSelectors: canceledProductsSelectors,
})
/** … and what didn't. */
export const DeliveredProductsPage = createProductListPage({
  title: 'driver.deliveredproducts',
  back: ok,
  itemCheckingActions: deliveredProductsActions,
  itemCheckingSelectors: deliveredProductsSelectors,
})
/** Goods are taken off the truck for all stops that are served together. */
export const ProductUnloadPage = createProductListPage({
  title: 'driver.product.unload',
  back: { label: 'stopList.title', icon: <IconListNumbers /> },
  itemCheckingActions: productUnloadActions,
  itemCheckingSelectors: productUnloadSelectors,
  isChecked: true,
})
