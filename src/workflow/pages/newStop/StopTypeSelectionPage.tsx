import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../../frame/ActionButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { ListRow } from '../../../kit/ListRow'
import { SearchList } from '../../../kit/SearchList'
import { announceAddStop, toggleStopTypeSelection } from '../../../route/actions'
import { getSelectedStopTypeId, getStopTypesWithSelection } from '../../../route/selectors'
import { bind } from '../../../store/bind'

/** What the driver will do at the new stop. */
export const StopTypeSelectionPage = bind(
  { stopTypes: getStopTypesWithSelection, selectedId: getSelectedStopTypeId },
  { toggleStopTypeSelection, announceAddStop },
)(({ stopTypes, selectedId, toggleStopTypeSelection, announceAddStop }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'stop.stopType.title' })}
      bottomBarItemsRight={
        <ActionButton
          id="select"
          label={formatMessage({ id: 'loader.select' })}
          icon={<IconCheck />}
          isDisabled={selectedId === undefined}
          explain="survey.selectAnOption"
          action={announceAddStop}
        />
      }
    >
      <SearchList
        rows={stopTypes}
        getKey={({ id }) => id}
        renderRow={({ id, key, description, isSelected }) => (
          <ListRow
            title={key}
            subtitle={description}
            isSelected={isSelected}
            onTap={() => toggleStopTypeSelection(id)}
          />
        )}
        rowHeight={72}
        gap={8}
        emptyText={formatMessage({ id: 'loader.nothing.found' })}
      />
    </PageWithToolbars>
  )
})
