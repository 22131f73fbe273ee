import IconBottle from '@tabler/icons-react/icons/IconBottle'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import { Fragment } from 'react'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { createSearchList } from '../../frame/createSearchList'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { NUMBER_CONFIG } from '../../i18n/formats'
import { Badge } from '../../kit/Badge'
import { ListRow } from '../../kit/ListRow'
import { loanPackagingPageActions, toggleIsNewSkuLoanConfirmed } from '../../route/actions'
import { SLOTS } from '../../route/rules/sizes'
import {
  getSkuKey,
  getSkuTitle,
  isNewSkuLoanConfirmed,
  type LendingRow,
  loanPackagingPageSelectors,
} from '../../route/selectors'
import { StopLine } from '../../stopService/pages/items/StopLine'
import { bind } from '../../store/bind'
import { confirmLoans, lend, takeOut } from './editLoan'

const PackagingRow = bind(
  { isConfirming: isNewSkuLoanConfirmed },
  { lend, takeOut },
)<{ readonly row: LendingRow }>(({ row, isConfirming, lend, takeOut }) => {
  const { formatMessage, formatNumber } = useIntl()
  const { sku, inCart } = row
  const lent = SLOTS.flatMap(slot => {
    const unit = inCart?.[`size${slot}Alias`]
    const quantity = formatNumber(inCart?.[`actualSize${slot}`] ?? 0, NUMBER_CONFIG)
    return unit ? { slot, text: `${quantity} ${unit.description ?? unit.key}` } : []
  })
  const remove = formatMessage({ id: 'permission.order.remove' })
  return (
    <ListRow
      title={getSkuKey(sku)}
      subtitle={getSkuTitle(sku)}
      details={lent.map(({ slot, text }) => (
        <Fragment key={slot}>
          <Badge tone="active">{text}</Badge>{' '}
        </Fragment>
      ))}
      actions={
        isConfirming
          ? []
          : [
              {
                key: 'lend',
                icon: <IconBottle />,
                label: formatMessage({ id: 'driver.loan' }),
                onTap: () => lend(row),
              },
              ...lent.map(({ slot, text }) => ({
                key: String(slot),
                icon: <IconTrash />,
                label: `${remove}: ${text}`,
                onTap: () => inCart && takeOut(inCart, slot),
              })),
            ]
      }
    />
  )
})

const PackagingList = createSearchList<LendingRow>({
  selectors: loanPackagingPageSelectors,
  actions: loanPackagingPageActions,
  getKey: ({ id }) => id,
  renderRow: row => <PackagingRow row={row} />,
  rowHeight: 130,
})

/** Lends packaging to the customer: first the quantities are entered, then all of them are confirmed. */
export const LoanPackagingPage = bind(
  { isConfirming: isNewSkuLoanConfirmed },
  {
    goOn: () => toggleIsNewSkuLoanConfirmed(),
    confirm: () => confirmLoans,
  },
)(({ isConfirming, goOn, confirm }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.packaging.loan' })}
      bottomBarItemsCenter={
        isConfirming && (
          <ActionButton
            id="edit"
            variant="flat"
            label={formatMessage({ id: 'driver.item.edit' })}
            icon={<IconPencil />}
            action={goOn}
          />
        )
      }
      bottomBarItemsRight={
        isConfirming ? (
          <ActionButton
            key="confirm"
            id="confirm"
            label={formatMessage({ id: 'general.button.confirm' })}
            icon={<IconCheck />}
            action={confirm}
          />
        ) : (
          <ActionButton
            key="select"
            id="confirm"
            label={formatMessage({ id: 'loader.select' })}
            icon={<IconBottle />}
            action={goOn}
          />
        )
      }
    >
      <StopLine />
      <PackagingList />
    </PageWithToolbars>
  )
})
