import IconFlag from '@tabler/icons-react/icons/IconFlag'
import IconListDetails from '@tabler/icons-react/icons/IconListDetails'
import IconSteeringWheel from '@tabler/icons-react/icons/IconSteeringWheel'
import { useIntl } from 'react-intl'
import { isPending } from '../../calls/connectivity/selectors'
import { isOnDuty } from '../../driver/selectors'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { Carousel } from '../../kit/Carousel'
import { ListHeader } from '../../kit/ListHeader'
import { getActiveTransports, hasArrivedAtOrigin, hasDepartedOrigin } from '../../route/selectors'
import { always, createMainButton } from '../../stopService/pages/createMainButton'
import { bind } from '../../store/bind'
import {
  countdownPopupActions,
  replaceNavigation,
  resetTransportBarcodeSwipeIndex,
  setTransportBarcodeSwipeIndex,
} from '../../ui/actions'
import { getCurrentTransportBarcodeSwipeIndex } from '../../ui/selectors'
import { Barcode } from './Barcode'

const LeavingButton = createMainButton('leaveDC', [
  {
    isOffered: hasDepartedOrigin,
    label: 'stop.list',
    icon: <IconListDetails />,
    action: [replaceNavigation('StopListPage'), resetTransportBarcodeSwipeIndex()],
  },
  {
    isOffered: hasArrivedAtOrigin,
    label: 'status.complete',
    icon: <IconFlag />,
    action: [replaceNavigation('FinancialSummaryPage'), resetTransportBarcodeSwipeIndex()],
  },
  {
    isOffered: always,
    label: 'driver.leavedc',
    icon: <IconSteeringWheel />,
    // Else a second tap would leave once more.
    isEnabled: state => isOnDuty(state) && !isPending(state, 'departOrigin'),
    action: [countdownPopupActions.showPopUp(), resetTransportBarcodeSwipeIndex()],
  },
])

/** What the gate scans when the truck leaves, and when it comes back: a code for each load. */
export const LeavingDCPage = bind(
  {
    transports: getActiveTransports,
    index: getCurrentTransportBarcodeSwipeIndex,
    hasArrivedAtOrigin,
  },
  { setTransportBarcodeSwipeIndex },
)(({ transports, index, hasArrivedAtOrigin, setTransportBarcodeSwipeIndex }) => {
  const { formatMessage } = useIntl()
  // The office may have taken a load away.
  const place = Math.min(index, Math.max(0, transports.length - 1))
  const renderBarcode = (slide: number) => <Barcode value={transports[slide]?.key ?? ''} />
  return (
    <PageWithToolbars
      title={formatMessage({ id: hasArrivedAtOrigin ? 'driver.arriving.dc' : 'driver.leavingdc' })}
      bottomBarItemsRight={<LeavingButton />}
    >
      <ListHeader
        title={`${formatMessage({ id: 'driver.transport' })} ${place + 1} / ${Math.max(1, transports.length)}`}
      />
      <Carousel
        count={transports.length}
        index={place}
        onSwiped={setTransportBarcodeSwipeIndex}
        renderSlide={renderBarcode}
      />
    </PageWithToolbars>
  )
})
