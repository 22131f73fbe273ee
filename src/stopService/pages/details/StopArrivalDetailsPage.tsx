import IconForklift from '@tabler/icons-react/icons/IconForklift'
import { useIntl } from 'react-intl'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { Button } from '../../../kit/Button'
import { isDetails, shouldShowProductUnloadButton } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { pushNavigation } from '../../../ui/actions'
import { StopDetailsCarousel, type StopView } from './StopDetailsCarousel'
import { StopHeader } from './StopHeader'
import { StopMainActionButton } from './StopMainActionButton'

/** From here the driver works a stop. */
export const StopArrivalDetailsPage = bind(
  { isDetails, canUnload: shouldShowProductUnloadButton },
  { unload: () => pushNavigation('ProductUnloadPage') },
)<{ readonly views: readonly StopView[] }>(({ isDetails, canUnload, views, unload }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: isDetails ? 'driver.StopDetail.Time.Arrival' : 'details.label.departure' })}
      bottomBarItemsCenter={
        canUnload && (
          <Button
            id="StopArrivalDetailsPage-unload"
            variant="flat"
            label={formatMessage({ id: 'driver.product.unload' })}
            icon={<IconForklift />}
            onTap={unload}
          />
        )
      }
      bottomBarItemsRight={<StopMainActionButton />}
    >
      <StopHeader />
      <StopDetailsCarousel views={views} />
    </PageWithToolbars>
  )
})
