import IconCopyPlus from '@tabler/icons-react/icons/IconCopyPlus'
import IconDoorExit from '@tabler/icons-react/icons/IconDoorExit'
import IconMapPinCheck from '@tabler/icons-react/icons/IconMapPinCheck'
import IconPlayerPlay from '@tabler/icons-react/icons/IconPlayerPlay'
import { isOnDuty } from '../../../driver/selectors'
import {
  getSelectedStop,
  isSelectedStopDone,
  isSelfBillingForwarded,
  shouldEnableArriveStopButton,
  shouldShowDepartStopButton,
  shouldShowStartServiceButton,
} from '../../../route/selectors'
import type { RootState } from '../../../store/state'
import { openNextPendingAction, shouldEnableDepartStopButton } from '../../beforeLeaving/pendingActions'
import { arrive, askToClone, leave, startService } from '../arriveAndLeave'
import { createMainButton } from '../createMainButton'

// The office may add a customer after the truck was billed.
const isUnderWay = (state: RootState) => !isSelectedStopDone(state)
const isOver = (state: RootState) => !isSelfBillingForwarded(state) && isSelectedStopDone(state)

/** The one thing to do next at the stop. */
export const StopMainActionButton = createMainButton('stopArriveDepart', [
  {
    isOffered: state => isUnderWay(state) && shouldShowDepartStopButton(state),
    isEnabled: shouldEnableDepartStopButton,
    label: 'driver.leave',
    icon: <IconDoorExit />,
    action: leave,
    explain: openNextPendingAction,
  },
  {
    isOffered: state => isUnderWay(state) && shouldShowStartServiceButton(state),
    label: 'stop.start.service',
    icon: <IconPlayerPlay />,
    action: startService,
  },
  {
    isOffered: isUnderWay,
    isEnabled: shouldEnableArriveStopButton,
    label: 'stop.detail.arrive',
    icon: <IconMapPinCheck />,
    action: arrive,
  },
  {
    // A redelivered stop has its second visit.
    isOffered: state => isOver(state) && !getSelectedStop(state).redeliveryStop,
    // Few customers are visited twice.
    isNext: () => false,
    isEnabled: isOnDuty,
    label: 'stop.clone',
    icon: <IconCopyPlus />,
    action: askToClone,
  },
])
