import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconUserPlus from '@tabler/icons-react/icons/IconUserPlus'
import { useIntl } from 'react-intl'
import { isOnDuty } from '../../driver/selectors'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { ListRow } from '../../kit/ListRow'
import { SearchList } from '../../kit/SearchList'
import { updateHelperSearch } from '../../route/actions'
import type { Driver } from '../../route/records'
import { getHelpersQuery } from '../../route/selectors'
import { bind } from '../../store/bind'
import { popNavigation } from '../../ui/actions'
import { addHelper } from '../assignment'
import { getFoundHelpers } from '../search'

const FoundHelperRow = bind(
  { isOnDuty },
  { addHelper },
)<{ helper: Driver }>(({ helper, isOnDuty, addHelper }) => (
  <ListRow
    icon={<IconUserPlus />}
    title={helper.name}
    subtitle={helper.login}
    isDimmed={!isOnDuty}
    onTap={isOnDuty ? () => addHelper(helper) : undefined}
  />
))

/** Helpers who aren't on the route yet. */
export const AddHelperPage = bind(
  { query: getHelpersQuery, helpers: getFoundHelpers },
  { updateHelperSearch, goBack: popNavigation },
)(({ query, helpers, updateHelperSearch, goBack }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.helpers.add.title' })}
      bottomBarItemsRight={
        <ActionButton
          id="ok"
          label={formatMessage({ id: 'general.button.ok' })}
          icon={<IconCheck />}
          action={goBack}
        />
      }
    >
      <SearchList
        search={{
          value: query,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: updateHelperSearch,
        }}
        rows={helpers}
        getKey={({ id }) => id}
        renderRow={helper => <FoundHelperRow helper={helper} />}
        rowHeight={80}
        gap={8}
        emptyText={formatMessage({ id: 'helper.search.empty' })}
      />
    </PageWithToolbars>
  )
})
