import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconPackageImport from '@tabler/icons-react/icons/IconPackageImport'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { Button } from '../../kit/Button'
import { IconButton } from '../../kit/IconButton'
import { ListHeader } from '../../kit/ListHeader'
import { QuantityField } from '../../kit/QuantityField'
import { RowFields } from '../../kit/RowFields'
import { SearchField } from '../../kit/SearchField'
import { SearchList } from '../../kit/SearchList'
import {
  changePickupOrderDetailsWithMultipleUnits,
  changeSelectedAdditionalMaterial,
  confirmAdditionalMaterialList,
  pickupProductsPageActions,
} from '../../route/actions'
import { type PickupRow, pickupProductsPageSelectors } from '../../route/selectors'
import { StopLine } from '../../stopService/pages/items/StopLine'
import { bind } from '../../store/bind'
import { pushNavigation } from '../../ui/actions'
import { confirmPickups } from '../confirmPickups'
import { ProductRow } from './ProductRow'

const PickupProductRow = bind(
  {},
  {
    type: changePickupOrderDetailsWithMultipleUnits,
    remove: (row: PickupRow) => [
      changeSelectedAdditionalMaterial(row, false),
      confirmAdditionalMaterialList(),
    ],
  },
)<{ readonly row: PickupRow }>(({ row, type, remove }) => {
  const { formatMessage, formatNumber, locale } = useIntl()
  const { sku = {}, plannedSize1 = 0, plannedSize2 = 0, size1Alias, size2Alias } = row.currentItem
  const fields = [
    { key: 'firstQuantity', alias: size1Alias, planned: plannedSize1 },
    ...(size2Alias ? [{ key: 'secondQuantity', alias: size2Alias, planned: plannedSize2 } as const] : []),
  ] as const
  return (
    <ProductRow
      sku={sku}
      control={
        row.isAdditional && (
          <IconButton
            icon={<IconTrash />}
            label={formatMessage({ id: 'permission.order.remove' })}
            onTap={() => remove(row)}
          />
        )
      }
    >
      <RowFields>
        <QuantityField
          label={formatMessage({ id: 'driver.pickup.collected' })}
          locale={locale}
          quantities={fields.map(({ key, alias, planned }) => ({
            key,
            unit: alias?.description ?? alias?.key ?? '',
            aside: `${formatMessage({ id: 'driver.pickup.planned' })} ${formatNumber(planned)}`,
            value: row.shown[key],
            decimals: alias?.sizeDecimalPlaces,
          }))}
          onChange={(key, quantity) => type(row.id, key, quantity)}
        />
      </RowFields>
    </ProductRow>
  )
})
const renderRow = (row: PickupRow) => <PickupProductRow row={row} />

/** What comes back for the goods that were delivered, and what else the driver picks up. */
export const PickupProductsPage = bind(
  { rows: pickupProductsPageSelectors.getFilteredItems, search: pickupProductsPageSelectors.getFilter },
  {
    changeSearch: pickupProductsPageActions.filter,
    choose: () => pushNavigation('AddAdditionalMaterialPage'),
    confirm: () => confirmPickups,
  },
)(({ rows, search, changeSearch, choose, confirm }) => {
  const { formatMessage } = useIntl()
  const title = formatMessage({ id: 'driver.pickup.productPickups' })
  const emptyText = formatMessage({ id: 'loader.nothing.found' })
  return (
    <PageWithToolbars
      title={title}
      bottomBarItemsRight={
        <ActionButton
          id="pickupProducts"
          label={formatMessage({ id: 'general.button.confirm' })}
          icon={<IconCheck />}
          action={confirm}
        />
      }
    >
      <StopLine />
      <RowFields>
        <SearchField
          value={search}
          placeholder={formatMessage({ id: 'DetailListForm.Search' })}
          onChange={changeSearch}
        />
      </RowFields>
      {[
        { title, isAdditional: false },
        { title: formatMessage({ id: 'driver.pickup.otherMaterials' }), isAdditional: true },
      ].map(list => (
        <SearchList
          key={list.title}
          header={<ListHeader title={list.title} />}
          rows={rows.filter(({ isAdditional }) => isAdditional === list.isAdditional)}
          getKey={({ id }) => id}
          renderRow={renderRow}
          rowHeight={220}
          emptyText={emptyText}
        />
      ))}
      <RowFields>
        <Button
          isBlock
          icon={<IconPackageImport />}
          label={formatMessage({ id: 'driver.pickup.selectMaterials' })}
          onTap={choose}
        />
      </RowFields>
    </PageWithToolbars>
  )
})
