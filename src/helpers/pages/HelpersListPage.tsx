import IconQrcode from '@tabler/icons-react/icons/IconQrcode'
import IconUser from '@tabler/icons-react/icons/IconUser'
import IconUserMinus from '@tabler/icons-react/icons/IconUserMinus'
import IconUserPlus from '@tabler/icons-react/icons/IconUserPlus'
import { useIntl } from 'react-intl'
import { requestPluginCall } from '../../calls/phone/actions'
import { getStartHosOnStartRoute } from '../../configuration/selectors'
import { ON_DUTY } from '../../driver/constants'
import { isOnDuty } from '../../driver/selectors'
import { ActionButton } from '../../frame/ActionButton'
import { BarButton } from '../../frame/BarButton'
import { createSearchList } from '../../frame/createSearchList'
import { icons } from '../../frame/icons'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { ListRow } from '../../kit/ListRow'
import { READ_HELPER_QR_CODE } from '../../login/qrcode/actions'
import { QRCODE, QRCODE_SCAN_FUNCTION } from '../../platform/phone/calls'
import { helpersListPageActions } from '../../route/actions'
import { helpersListPageSelectors } from '../../route/selectors'
import { bind } from '../../store/bind'
import { changeDuty, getNextDuty, removeHelper } from '../assignment'
import { openSearch } from '../search'

type Helper = ReturnType<typeof helpersListPageSelectors.getFilteredItems>[number]

const OnDutyIcon = icons['vl-on-duty']
const OffDutyIcon = icons['vl-off-duty']

const HelperRow = bind(
  { canRemove: isOnDuty, hasDutyOfDriver: getStartHosOnStartRoute },
  { removeHelper, changeDuty },
)<{ helper: Helper }>(({ helper, canRemove, hasDutyOfDriver, removeHelper, changeDuty }) => {
  const { formatMessage } = useIntl()
  const isStarting = getNextDuty(helper) === ON_DUTY
  return (
    <ListRow
      icon={<IconUser />}
      title={helper.name}
      subtitle={helper.login}
      actions={[
        ...(canRemove
          ? [
              {
                key: 'remove',
                icon: <IconUserMinus />,
                label: formatMessage({ id: 'driver.helpers.remove' }),
                onTap: () => removeHelper(helper),
              },
            ]
          : []),
        ...(hasDutyOfDriver
          ? []
          : [
              {
                key: 'duty',
                icon: isStarting ? <OnDutyIcon /> : <OffDutyIcon />,
                label: formatMessage({ id: isStarting ? 'hos.startWorkTime' : 'hos.endWorkTime' }),
                onTap: () => changeDuty(helper),
              },
            ]),
      ]}
    />
  )
})

const HelpersList = createSearchList<Helper>({
  selectors: helpersListPageSelectors,
  actions: helpersListPageActions,
  emptyText: 'helper.search.empty',
  getKey: ({ id }) => id,
  renderRow: helper => <HelperRow helper={helper} />,
  rowHeight: 130,
  gap: 8,
})

/** Who rides with the driver. */
export const HelpersListPage = bind(
  { isOnDuty },
  {
    scan: (prompt: string) =>
      requestPluginCall(QRCODE, QRCODE_SCAN_FUNCTION, { prompt }, READ_HELPER_QR_CODE),
    openSearch: () => openSearch,
  },
)(({ isOnDuty, scan, openSearch }) => {
  const { formatMessage } = useIntl()
  const scanLabel = formatMessage({ id: 'QrCode.read' })
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'helper.in.route' })}
      bottomBarItemsCenter={
        <BarButton
          id="HelpersListPage-scan"
          label={scanLabel}
          icon={<IconQrcode />}
          isDisabled={!isOnDuty}
          onTap={() => scan(scanLabel)}
        />
      }
      bottomBarItemsRight={
        <ActionButton
          id="addHelper"
          label={formatMessage({ id: 'driver.helpers.add' })}
          icon={<IconUserPlus />}
          action={openSearch}
        />
      }
    >
      <HelpersList />
    </PageWithToolbars>
  )
})
