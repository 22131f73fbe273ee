import IconPackageExport from '@tabler/icons-react/icons/IconPackageExport'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconPlayerPlay from '@tabler/icons-react/icons/IconPlayerPlay'
import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { IconButton } from '../../../kit/IconButton'
import { deliverItems, deliveryDetailActions, toggleEditMode } from '../../../route/actions'
import {
  getSelectedStopId,
  isInItemEditingMode,
  isLoadingDeliver,
  isSelectedStopDone,
  shouldShowStartServiceButton,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { explainDelivery, shouldEnableDeliverButton } from '../../beforeLeaving/goods'
import { deliveryDetailSelectors } from '../../selectors'
import { startService } from '../arriveAndLeave'
import { always, createMainButton } from '../createMainButton'
import { DeliveryGroupRow } from './DeliveryGroupRow'
import { DeliveryItemRow } from './DeliveryItemRow'
import { createItemCheckingList } from './ItemCheckingList'
import { ScanButton } from './ScanButton'
import { StopLine } from './StopLine'

const DeliveryList = createItemCheckingList({
  itemCheckingActions: deliveryDetailActions,
  itemCheckingSelectors: deliveryDetailSelectors,
  GroupComponent: DeliveryGroupRow,
  ItemComponent: DeliveryItemRow,
  keepDataOnUnmount: true,
})

const MainButton = createMainButton('deliver', [
  {
    id: 'startService',
    isOffered: shouldShowStartServiceButton,
    label: 'stop.start.service',
    icon: <IconPlayerPlay />,
    action: startService,
  },
  {
    isOffered: always,
    isEnabled: shouldEnableDeliverButton,
    isBusy: isLoadingDeliver,
    label: 'driver.deliveryDetail.deliver',
    icon: <IconPackageExport />,
    action: ({ state }) => deliverItems(getSelectedStopId(state)),
    explain: explainDelivery,
  },
])

interface DeliveryPageProps {
  /** Above the goods. */
  readonly header?: ReactNode
}

/** Where the goods are counted and handed over. */
export const StopArrivalItemDetailsPage = bind(
  { isDone: isSelectedStopDone, isEditing: isInItemEditingMode },
  { toggleEditMode },
)<DeliveryPageProps>(({ isDone, isEditing, header, toggleEditMode }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.deliveryDetail.deliver' })}
      bottomBarItemsCenter={!isDone && <ScanButton />}
      bottomBarItemsRight={<MainButton />}
    >
      <StopLine />
      <DeliveryList
        header={header}
        tools={
          !isDone && (
            <IconButton
              icon={<IconPencil />}
              label={formatMessage({ id: 'driver.item.edit' })}
              isNamed
              isOn={isEditing}
              onTap={toggleEditMode}
            />
          )
        }
      />
    </PageWithToolbars>
  )
})
