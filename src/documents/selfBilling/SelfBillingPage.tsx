import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconRestore from '@tabler/icons-react/icons/IconRestore'
import { useIntl } from 'react-intl'
import { getReasonCodeReasons } from '../../configuration/selectors'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { NUMBER_CONFIG } from '../../i18n/formats'
import { Badge } from '../../kit/Badge'
import { ListHeader } from '../../kit/ListHeader'
import { ListRow } from '../../kit/ListRow'
import { SearchList } from '../../kit/SearchList'
import { allBillingsActions, deleteSelfBilling, setSelfBillingActive } from '../../route/actions'
import { TYPE_SELF_BILLING_MISSING } from '../../route/actions/selfBilling'
import { getOfferedUnits } from '../../route/rules/saleUnits'
import { getSkuTitleWithKey } from '../../route/selectors'
import type { Id } from '../../server/records'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { pushNavigation, selfBillingPopupActions } from '../../ui/actions'
import {
  type BillingRow,
  getAllBillingsNotPlannedForRoute,
  getAllBillingsPlannedForRoute,
  getAllBillingsSelectors,
  getQuantities,
  getSelfBillings,
} from './entries'

const BillingRowView = bind(
  { reasons: getReasonCodeReasons },
  {
    reset: (skuId: Id) => deleteSelfBilling(skuId),
    edit: ({ skuId, isPlannedForRoute }: BillingRow) => [
      setSelfBillingActive(skuId, isPlannedForRoute),
      selfBillingPopupActions.showPopUp(),
    ],
  },
)<{ readonly row: BillingRow }>(({ row, reasons, reset, edit }) => {
  const { formatMessage, formatNumber } = useIntl()
  const { sku, stock, billing, isPlannedForRoute } = row
  const units = getOfferedUnits(sku, true)
  const toText = (sizeOf: (slot: 1 | 2 | 3) => number | undefined) =>
    units
      .flatMap(({ slot, unit }) => {
        const size = sizeOf(slot)
        return size ? `${formatNumber(size, NUMBER_CONFIG)} ${unit.key ?? unit.description ?? ''}`.trim() : []
      })
      .join(' · ')
  const adjusted = billing && toText(slot => getQuantities(billing)[slot - 1])
  const reason = reasons.find(({ id }) => id === billing?.reasonCodeId)
  return (
    <ListRow
      title={getSkuTitleWithKey(sku)}
      subtitle={
        isPlannedForRoute &&
        `${formatMessage({ id: 'route.tab.available' })} ${toText(slot => stock?.[`stockSize${slot}`]) || 0}`
      }
      details={adjusted && `${formatMessage({ id: 'selfBilling.adjusted' })} ${adjusted}`}
      right={
        reason && (
          <Badge tone={billing?.type === TYPE_SELF_BILLING_MISSING ? 'warning' : 'positive'}>
            {reason.description}
          </Badge>
        )
      }
      actions={[
        ...(billing
          ? [
              {
                key: 'reset',
                icon: <IconRestore />,
                label: formatMessage({ id: 'selfBilling.edit.reset' }),
                onTap: () => reset(row.skuId),
              },
            ]
          : []),
        {
          key: 'edit',
          icon: <IconPencil />,
          label: formatMessage({ id: 'selfBilling.edit.article' }),
          onTap: () => edit(row),
        },
      ]}
    />
  )
})

const list = {
  getKey: ({ skuId }: BillingRow) => skuId,
  renderRow: (row: BillingRow) => <BillingRowView row={row} />,
  rowHeight: 115,
}

/** Where the driver says what is missing from the load, or left over. */
export const SelfBillingPage = bind(
  {
    search: getAllBillingsSelectors.getFilter,
    planned: getAllBillingsPlannedForRoute,
    others: getAllBillingsNotPlannedForRoute,
    isEmpty: (state: RootState) => Object.keys(getSelfBillings(state)).length === 0,
  },
  { changeSearch: allBillingsActions.filter, confirm: () => pushNavigation('SelfBillingSummaryPage') },
)(({ search, planned, others, isEmpty, changeSearch, confirm }) => {
  const { formatMessage } = useIntl()
  const emptyText = formatMessage({ id: search ? 'loader.nothing.found' : 'list.noResults' })
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'selfBilling.title' })}
      bottomBarItemsRight={
        <ActionButton
          id="confirm"
          label={formatMessage({ id: 'general.button.confirm' })}
          icon={<IconCheck />}
          isDisabled={isEmpty}
          explain="selfBilling.error.quantity"
          action={confirm}
        />
      }
    >
      <SearchList
        {...list}
        search={{
          value: search,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: changeSearch,
        }}
        header={<ListHeader title={formatMessage({ id: 'selfBilling.itemsPlanned' })} />}
        rows={planned}
        emptyText={emptyText}
      />
      <SearchList
        {...list}
        header={<ListHeader title={formatMessage({ id: 'selfBilling.itemsNotPlanned' })} />}
        rows={others}
        emptyText={emptyText}
      />
    </PageWithToolbars>
  )
})
