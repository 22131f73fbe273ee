import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconCurrentLocation from '@tabler/icons-react/icons/IconCurrentLocation'
import IconTruck from '@tabler/icons-react/icons/IconTruck'
import { useEffect } from 'react'
import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import { changeEquipmentSelection } from '../../../equipment/actions'
import {
  getAllEquipment,
  getSelectedEquipment,
  isEquipmentSelected,
  isFetching,
} from '../../../equipment/selectors'
import { ActionButton } from '../../../frame/ActionButton'
import { BarButton } from '../../../frame/BarButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { ListHeader } from '../../../kit/ListHeader'
import { ListRow } from '../../../kit/ListRow'
import { SearchList } from '../../../kit/SearchList'
import {
  announceTrailview,
  clearRouteViewsNotFound,
  fetchRouteViewsByCriteria,
} from '../../../routeView/actions'
import type { EquipmentRecord } from '../../../server/operations/driver'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { sortByKey } from '../../../util/collections'
import { canBuildRoute } from '../../load/trailview'

const getSortedEquipment = createSelector([getAllEquipment], equipment =>
  sortByKey(Object.values(equipment), ({ key = '' }) => key),
)

const EquipmentRow = bind(
  { isSelected: isEquipmentSelected },
  { changeEquipmentSelection },
)<{ equipmentRow: EquipmentRecord }>(({ equipmentRow, isSelected, changeEquipmentSelection }) => (
  <ListRow
    icon={<IconTruck />}
    title={equipmentRow.key}
    subtitle={equipmentRow.description}
    details={equipmentRow.organization?.key}
    isSelected={isSelected}
    onTap={() => changeEquipmentSelection(equipmentRow, !isSelected)}
  />
))
const renderEquipment = (equipment: EquipmentRecord) => <EquipmentRow equipmentRow={equipment} />

/** Several trucks share the key that the driver typed. */
export const EquipmentSelectionPage = bind(
  {
    equipment: getSortedEquipment,
    isFetching,
    canBuildRoute,
    isSelected: (state: RootState) => getSelectedEquipment(state).id !== undefined,
  },
  { fetchRouteViewsByCriteria, announceTrailview, clearRouteViewsNotFound },
)(({ equipment, isFetching, canBuildRoute, isSelected, ...props }) => {
  const { formatMessage } = useIntl()
  const { clearRouteViewsNotFound } = props
  useEffect(() => () => clearRouteViewsNotFound(), [clearRouteViewsNotFound])
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.equipment.selection' })}
      bottomBarItemsCenter={
        canBuildRoute && (
          <BarButton
            id="EquipmentSelectionPage-trailview"
            label={formatMessage({ id: 'trailview.trailview.title' })}
            icon={<IconCurrentLocation />}
            onTap={props.announceTrailview}
          />
        )
      }
      bottomBarItemsRight={
        <ActionButton
          id="selectEquipment"
          label={formatMessage({ id: 'loader.select' })}
          icon={<IconCheck />}
          isDisabled={!isSelected}
          explain="survey.selectAnOption"
          action={props.fetchRouteViewsByCriteria}
        />
      }
    >
      <SearchList
        header={<ListHeader title={formatMessage({ id: 'driver.equipment.list' })} />}
        rows={equipment}
        getKey={({ id }) => id}
        renderRow={renderEquipment}
        rowHeight={90}
        loadingText={isFetching ? formatMessage({ id: 'driver.loading.data' }) : undefined}
        emptyText={formatMessage({ id: 'equipment.not.found' })}
      />
    </PageWithToolbars>
  )
})
