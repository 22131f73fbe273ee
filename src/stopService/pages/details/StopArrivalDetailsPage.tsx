import IconForklift from '@tabler/icons-react/icons/IconForklift'
import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import { useIntl } from 'react-intl'
import { checkDocumentsBeforeDepart } from '../../../documents/invoices/selectors'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { Button } from '../../../kit/Button'
import { isGivenUp } from '../../../route/rules/stopStatus'
import { getSelectedStop, isDetails, shouldShowProductUnloadButton } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { pushNavigation } from '../../../ui/actions'
import { StopDetailsCarousel, type StopView } from './StopDetailsCarousel'
import { StopHeader } from './StopHeader'
import { StopMainActionButton } from './StopMainActionButton'

/** After a delivery there are none: before that, nobody can leave. */
const hasPapersDue = (state: RootState) =>
  isGivenUp(getSelectedStop(state)) && !checkDocumentsBeforeDepart(state)

/** From here the driver works a stop. */
export const StopArrivalDetailsPage = bind(
  { isDetails, canUnload: shouldShowProductUnloadButton, canPrint: hasPapersDue },
  { unload: () => pushNavigation('ProductUnloadPage'), print: () => pushNavigation('PrintPreviewPage') },
)<{ readonly views: readonly StopView[] }>(({ isDetails, canUnload, canPrint, views, unload, print }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: isDetails ? 'driver.StopDetail.Time.Arrival' : 'details.label.departure' })}
      bottomBarItemsCenter={
        <>
          {canUnload && (
            <Button
              id="StopArrivalDetailsPage-unload"
              variant="flat"
              label={formatMessage({ id: 'driver.product.unload' })}
              icon={<IconForklift />}
              onTap={unload}
            />
          )}
          {canPrint && (
            <Button
              id="StopArrivalDetailsPage-print"
              variant="flat"
              isNext
              label={formatMessage({ id: 'driver.printer.viewDocuments' })}
              icon={<IconPrinter />}
              onTap={print}
            />
          )}
        </>
      }
      bottomBarItemsRight={<StopMainActionButton />}
    >
      <StopHeader />
      <StopDetailsCarousel views={views} />
    </PageWithToolbars>
  )
})
