import IconPackageExport from '@tabler/icons-react/icons/IconPackageExport'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconPlayerPlay from '@tabler/icons-react/icons/IconPlayerPlay'
import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../../frame/ActionButton'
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
import { notice } from '../../../ui/notification/actions'
import { mustCheckGoods, shouldEnableDeliverButton } from '../../beforeLeaving/goods'
import { deliveryDetailSelectors } from '../../selectors'
import { startService } from '../arriveAndLeave'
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

interface DeliveryPageProps {
  /** Above the goods. */
  readonly header?: ReactNode
}

/** Where the goods are counted and handed over. */
export const StopArrivalItemDetailsPage = bind(
  {
    stopId: getSelectedStopId,
    isDone: isSelectedStopDone,
    isEditing: isInItemEditingMode,
    isDelivering: isLoadingDeliver,
    canDeliver: shouldEnableDeliverButton,
    mustCheck: mustCheckGoods,
    mustStartService: shouldShowStartServiceButton,
  },
  {
    deliverItems,
    explain: () => notice('driver.deliveryDetail.unchecked', 'error'),
    startService: () => startService,
    toggleEditMode,
  },
)<DeliveryPageProps>(({ stopId, isDone, isEditing, isDelivering, canDeliver, mustStartService, ...page }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.deliveryDetail.deliver' })}
      bottomBarItemsCenter={!isDone && <ScanButton />}
      bottomBarItemsRight={
        mustStartService ? (
          <ActionButton
            key="startService"
            id="startService"
            label={formatMessage({ id: 'stop.start.service' })}
            icon={<IconPlayerPlay />}
            action={page.startService}
          />
        ) : (
          <ActionButton
            key="deliver"
            id="deliver"
            label={formatMessage({ id: 'driver.deliveryDetail.deliver' })}
            icon={<IconPackageExport />}
            isDisabled={!canDeliver && !page.mustCheck}
            isUnready={!canDeliver}
            otherProcessing={isDelivering}
            action={() => (canDeliver ? page.deliverItems(stopId) : page.explain())}
          />
        )
      }
    >
      <StopLine />
      <DeliveryList
        header={page.header}
        tools={
          !isDone && (
            <IconButton
              icon={<IconPencil />}
              label={formatMessage({ id: 'driver.item.edit' })}
              isNamed
              isOn={isEditing}
              onTap={page.toggleEditMode}
            />
          )
        }
      />
    </PageWithToolbars>
  )
})
