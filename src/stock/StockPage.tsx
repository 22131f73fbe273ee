import { useIntl } from 'react-intl'
import { PrintStockButton } from '../documents/stock/PrintStockButton'
import { PageWithToolbars } from '../frame/PageWithToolbars'
import { Tabs } from '../kit/Tabs'
import { bind } from '../store/bind'
import { setStockPageTab } from '../ui/actions'
import { getStockPageTab } from '../ui/selectors'
import { DamagedItems, IntactItems, MissingItems } from './StockLists'

/** What the truck should hold now. */
export const StockPage = bind(
  { tab: getStockPageTab },
  { setStockPageTab },
)(({ tab, setStockPageTab }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.stock.title' })}
      bottomBarItemsRight={<PrintStockButton />}
    >
      <Tabs
        active={tab}
        onChange={setStockPageTab}
        tabs={[
          { key: 'intact', label: formatMessage({ id: 'driver.stock.intact' }), content: <IntactItems /> },
          { key: 'damaged', label: formatMessage({ id: 'driver.stock.damaged' }), content: <DamagedItems /> },
          { key: 'missing', label: formatMessage({ id: 'driver.stock.missing' }), content: <MissingItems /> },
        ]}
      />
    </PageWithToolbars>
  )
})
