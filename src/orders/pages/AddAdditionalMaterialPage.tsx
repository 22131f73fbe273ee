import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { createSearchList } from '../../frame/createSearchList'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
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

const MaterialList = createSearchList<AdditionalMaterial>({
  selectors: addAdditionalMaterialsPageSelectors,
  actions: addAdditionalMaterialsPageActions,
  getKey: ({ id }) => id,
  renderRow: material => <MaterialRow material={material} />,
  rowHeight: 66,
  emptyText: 'loader.nothing.found',
})

/** Chooses what else is picked up, beside what was expected. */
export const AddAdditionalMaterialPage = bind(
  {},
  { confirm: () => [confirmAdditionalMaterialList(), popNavigation()] },
)(({ confirm }) => {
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
      <MaterialList />
    </PageWithToolbars>
  )
})
