import IconMapPinCheck from '@tabler/icons-react/icons/IconMapPinCheck'
import IconTruckDelivery from '@tabler/icons-react/icons/IconTruckDelivery'
import IconX from '@tabler/icons-react/icons/IconX'
import { useIntl } from 'react-intl'
import { isOnDuty } from '../../../driver/selectors'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { ActionBar } from '../../../kit/ActionBar'
import { ListHeader } from '../../../kit/ListHeader'
import { SearchList } from '../../../kit/SearchList'
import { prepareFinishBulkArrive } from '../../../route/actions'
import { isStopPending } from '../../../route/rules/stopStatus'
import {
  type GroupedStop,
  getArriveAllDate,
  getBulkArriveVisits,
  isAnyBulkStopArrived,
} from '../../../route/selectors'
import {
  findUnfinishedStop,
  shouldDisableDepartAllStopsButton,
} from '../../../stopService/beforeLeaving/bulkDeparture'
import { always, createMainButton } from '../../../stopService/pages/createMainButton'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { arriveWithGroup, cancelGroup } from '../../bulkArrival'
import { openStop } from './arriveAtStop'
import { DoneStopRow } from './DoneStopRow'
import { PendingStopRow } from './PendingStopRow'
import { UnloadButton } from './UnloadButton'

const hasArrived = (state: RootState) => getArriveAllDate(state) !== undefined

const MainButton = createMainButton('arriveAll', [
  {
    isOffered: hasArrived,
    label: 'menu.bulkarrive.departAll',
    icon: <IconTruckDelivery />,
    isEnabled: state => isOnDuty(state) && !shouldDisableDepartAllStopsButton(state),
    action: prepareFinishBulkArrive(),
    explain: ({ state }) => {
      const stop = findUnfinishedStop(state)
      return stop && openStop(stop)
    },
  },
  {
    isOffered: always,
    label: 'menu.bulkarrive.all',
    icon: <IconMapPinCheck />,
    isEnabled: isOnDuty,
    action: arriveWithGroup,
  },
])

const renderStop = (stop: GroupedStop, index: number) =>
  isStopPending(stop) ? <PendingStopRow stop={stop} index={index} /> : <DoneStopRow stop={stop} />

/** The stops that are served together: all at once, or one by one. */
export const BulkArrivalPage = bind(
  { stops: getBulkArriveVisits, hasArrived, isAnyArrived: isAnyBulkStopArrived, isOnDuty },
  { cancelGroup: () => cancelGroup },
)(({ stops, hasArrived, isAnyArrived, isOnDuty, cancelGroup }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'stop.list' })}
      bottomBarItemsCenter={!isAnyArrived && <UnloadButton />}
      bottomBarItemsRight={<MainButton />}
    >
      <SearchList
        header={
          <>
            <ListHeader title={formatMessage({ id: 'stop.bulkArrive' })} />
            {!hasArrived && (
              <ActionBar
                actions={[
                  {
                    key: 'cancel',
                    icon: <IconX />,
                    label: formatMessage({ id: 'menu.bulkarrive.cancel' }),
                    isDisabled: !isOnDuty,
                    onTap: cancelGroup,
                  },
                ]}
              />
            )}
          </>
        }
        rows={stops}
        getKey={({ id }) => id}
        renderRow={renderStop}
        rowHeight={176}
        gap={8}
        emptyText={formatMessage({ id: 'loader.nothing.found' })}
      />
    </PageWithToolbars>
  )
})
