import IconBuildingWarehouse from '@tabler/icons-react/icons/IconBuildingWarehouse'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconFlag from '@tabler/icons-react/icons/IconFlag'
import IconMapPinPlus from '@tabler/icons-react/icons/IconMapPinPlus'
import IconMapPins from '@tabler/icons-react/icons/IconMapPins'
import IconRoute from '@tabler/icons-react/icons/IconRoute'
import IconTruckLoading from '@tabler/icons-react/icons/IconTruckLoading'
import { isProcessingQueue } from '../../../calls/queue/selectors'
import { getDriverCanAddNewStops } from '../../../configuration/selectors'
import { isOnDuty } from '../../../driver/selectors'
import { arriveDestinationIfPossible } from '../../../route/actions'
import {
  hasArrivedAtOrigin,
  hasMoreThanOneSelectedStop,
  hasPendingStops,
  hasPendingTransports,
  isShowingRouteViewStops,
} from '../../../route/selectors'
import { isBuiltOnTheGo } from '../../../routeView/selectors'
import { createMainButton } from '../../../stopService/pages/createMainButton'
import { goBackToNavigation, popNavigation, pushNavigation } from '../../../ui/actions'
import { isReorderingPendingStopsByList } from '../../../ui/selectors'
import { prepareGroup } from '../../bulkArrival'
import { openAddStopPage } from '../../newStop/addStop'
import { saveOrder } from './stopOrder'

/** While there are stops to visit, each has its own buttons. */
export const StopListActionButton = createMainButton('stopList', [
  {
    id: 'saveStopsReordered',
    isOffered: isReorderingPendingStopsByList,
    label: 'driver.button.save',
    icon: <IconCheck />,
    action: saveOrder,
  },
  {
    isOffered: isShowingRouteViewStops,
    label: 'loader.route.list',
    icon: <IconRoute />,
    action: popNavigation(),
  },
  {
    isOffered: hasMoreThanOneSelectedStop,
    label: 'stop.bulkArrive',
    icon: <IconMapPins />,
    isEnabled: isOnDuty,
    action: prepareGroup,
  },
  {
    isOffered: hasArrivedAtOrigin,
    label: 'status.complete',
    icon: <IconFlag />,
    isEnabled: isOnDuty,
    action: pushNavigation('FinancialSummaryPage'),
  },
  {
    isOffered: state => !hasPendingStops(state) && !isBuiltOnTheGo(state) && hasPendingTransports(state),
    label: 'driver.transport.selection',
    icon: <IconTruckLoading />,
    isEnabled: isOnDuty,
    action: goBackToNavigation('TransportSelectionPage'),
  },
  {
    // On a route that is built on the go there may be more stops to add: there it's in the menu.
    isOffered: state => !hasPendingStops(state) && !isBuiltOnTheGo(state),
    label: 'driver.arrivedc',
    icon: <IconBuildingWarehouse />,
    isEnabled: isOnDuty,
    isBusy: isProcessingQueue,
    action: arriveDestinationIfPossible(),
  },
  {
    isOffered: state => getDriverCanAddNewStops(state) && !isShowingRouteViewStops(state),
    isNext: state => !hasPendingStops(state),
    label: 'route.add.stop',
    icon: <IconMapPinPlus />,
    isEnabled: isOnDuty,
    action: openAddStopPage,
  },
])
