import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { getCurrency } from '../../i18n/selectors'
import { Cards } from '../../kit/Card'
import { Tabs } from '../../kit/Tabs'
import { getNewOrderPrice, isPickupOrder, shouldEnableAddOrderButton } from '../../route/selectors'
import { StopLine } from '../../stopService/pages/items/StopLine'
import { bind } from '../../store/bind'
import { setAddOrderTab } from '../../ui/actions'
import { getAddOrderTab } from '../../ui/selectors'
import { confirmOrder } from '../confirmOrder'
import styles from './AddOrderPage.module.css'
import { AvailableProducts } from './AvailableProducts'
import { OrderInformationCard } from './OrderInformationCard'
import { ProductsToCollect } from './ProductsToCollect'
import { ShoppingCart } from './ShoppingCart'

/** The driver sells from the truck, or takes goods back, beside what was planned. */
export const AddOrderPage = bind(
  {
    isPickup: isPickupOrder,
    tab: getAddOrderTab,
    total: getNewOrderPrice,
    currency: getCurrency,
    isReady: shouldEnableAddOrderButton,
  },
  { setAddOrderTab, confirm: () => confirmOrder },
)(({ isPickup, tab, total, currency, isReady, setAddOrderTab, confirm }) => {
  const { formatMessage, formatNumber } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.new.order' })}
      bottomBarItemsCenter={
        <p className={styles.total}>
          <span>{formatMessage({ id: 'general.total' })}</span>
          <strong>{formatNumber(total, { style: 'currency', currency })}</strong>
        </p>
      }
      bottomBarItemsRight={
        <ActionButton
          id="confirm"
          label={formatMessage({ id: 'general.button.confirm' })}
          icon={<IconCheck />}
          isDisabled={!isReady}
          action={confirm}
          explain={confirm}
        />
      }
    >
      <StopLine />
      <Tabs
        active={tab}
        onChange={setAddOrderTab}
        tabs={[
          {
            key: 'items',
            label: formatMessage({ id: 'order.lineItem' }),
            content: (
              <>
                <Cards>
                  <OrderInformationCard />
                </Cards>
                {isPickup ? <ProductsToCollect /> : <AvailableProducts />}
              </>
            ),
          },
          { key: 'cart', label: formatMessage({ id: 'driver.shopping.cart' }), content: <ShoppingCart /> },
        ]}
      />
    </PageWithToolbars>
  )
})
