import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { SearchList } from '../../kit/SearchList'
import {
  addAdditionalMaterialsPageActions,
  changeSelectedAdditionalMaterial,
  confirmAdditionalMaterialList,
} from '../../route/actions'
import { type AdditionalMaterial, addAdditionalMaterialsPageSelectors } from '../../route/selectors'
import { bind } from '../../store/bind'
import { popNavigation } from '../../ui/actions'
import { ProductRow } from './ProductRow'

const MaterialRow = bind(
  {},
  { changeSelectedAdditionalMaterial },
)<{ readonly material: AdditionalMaterial }>(({ material, changeSelectedAdditionalMaterial }) => (
  <ProductRow
    sku={material.sku ?? {}}
    isSelected={material.isTicked}
    onTap={() => changeSelectedAdditionalMaterial(material, !material.isTicked)}
  />
))
const renderMaterial = (material: AdditionalMaterial) => <MaterialRow material={material} />

/** Chooses what else is picked up, beside what was expected. */
export const AddAdditionalMaterialPage = bind(
  {
    materials: addAdditionalMaterialsPageSelectors.getFilteredItems,
    search: addAdditionalMaterialsPageSelectors.getFilter,
  },
  {
    changeSearch: addAdditionalMaterialsPageActions.filter,
    confirm: () => [confirmAdditionalMaterialList(), popNavigation()],
  },
)(({ materials, search, changeSearch, confirm }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.pickup.selectItem' })}
      bottomBarItemsRight={
        <ActionButton
          id="confirm"
          label={formatMessage({ id: 'general.button.confirm' })}
          icon={<IconCheck />}
          action={confirm}
        />
      }
    >
      <SearchList
        search={{
          value: search,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: changeSearch,
        }}
        rows={materials}
        getKey={({ id }) => id}
        renderRow={renderMaterial}
        rowHeight={66}
        emptyText={formatMessage({ id: 'loader.nothing.found' })}
      />
    </PageWithToolbars>
  )
})
