import IconCheck from '@tabler/icons-react/icons/IconCheck'
import type { ComponentType } from 'react'
import { useIntl } from 'react-intl'
import type {
  createReasonSelectionActions,
  createReasonSelectionSelectors,
} from '../fragments/reasonSelection'
import { ActionButton } from '../frame/ActionButton'
import { PageWithToolbars } from '../frame/PageWithToolbars'
import type { TextKey } from '../i18n/messages'
import { ListRow } from '../kit/ListRow'
import { SearchList } from '../kit/SearchList'
import type { Ref } from '../server/records'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'
import type { PageName } from '../ui/pages'
import {
  canceledReasonsActions,
  deliveryReasonsActions,
  hosTypesSelectionActions,
  orderNotDeliveredReasonsActions,
  pickupReasonsActions,
  redeliveryReasonsActions,
  routeDelayReasonsActions,
  signatureReasonsActions,
  stopDelayReasonsActions,
  undeliverableReasonsActions,
} from './actions'
import {
  canceledReasonsSelectors,
  deliveryReasonsSelectors,
  hosTypesSelectionSelectors,
  orderNotDeliveredReasonsSelectors,
  pickupReasonsSelectors,
  redeliveryReasonsSelectors,
  routeDelayReasonsSelector,
  signatureReasonsSelectors,
  stopDelayReasonsSelector,
  undeliverableReasonsSelectors,
} from './selectors'

interface ReasonSelection {
  readonly itemSelectingActions: ReturnType<typeof createReasonSelectionActions>
  readonly itemSelectingSelectors: ReturnType<
    typeof createReasonSelectionSelectors<RootState, Ref & { readonly description?: string }>
  >
  readonly titleResource?: TextKey
  readonly emptyContentResource?: TextKey
}

/** A page with one list, on which the driver picks an entry and confirms it. Who opened the page goes on from there. */
const createReasonSelectionPage = ({
  itemSelectingActions: { toggleReasonSelection, finishItemSelecting },
  itemSelectingSelectors: { getSelectedItemId, getItemsWithSelection },
  titleResource = 'general.reasonCode',
  emptyContentResource = 'reasonCode.need.register',
}: ReasonSelection): ComponentType =>
  bind(
    { selectedItemId: getSelectedItemId, items: getItemsWithSelection },
    { toggleReasonSelection, finishItemSelecting },
  )(({ selectedItemId, items, toggleReasonSelection, finishItemSelecting }) => {
    const { formatMessage } = useIntl()
    return (
      <PageWithToolbars
        title={formatMessage({ id: titleResource })}
        bottomBarItemsRight={
          <ActionButton
            id="select"
            label={formatMessage({ id: 'loader.select' })}
            icon={<IconCheck />}
            isDisabled={selectedItemId === undefined}
            explain="survey.selectAnOption"
            action={finishItemSelecting}
          />
        }
      >
        <SearchList
          rows={items}
          getKey={({ id }) => id}
          rowHeight={57}
          emptyText={formatMessage({ id: emptyContentResource })}
          renderRow={({ id, description, isSelected }) => (
            <ListRow title={description} isSelected={isSelected} onTap={() => toggleReasonSelection(id)} />
          )}
        />
      </PageWithToolbars>
    )
  })

/** Why something went otherwise than planned, and by which rules the driver works today. */
export const reasonSelectionPages = {
  CanceledReasonSelectionPage: createReasonSelectionPage({
    itemSelectingActions: canceledReasonsActions,
    itemSelectingSelectors: canceledReasonsSelectors,
  }),
  DeliveryReasonsSelectionPage: createReasonSelectionPage({
    itemSelectingActions: deliveryReasonsActions,
    itemSelectingSelectors: deliveryReasonsSelectors,
  }),
  HosTypeSelectionPage: createReasonSelectionPage({
    itemSelectingActions: hosTypesSelectionActions,
    itemSelectingSelectors: hosTypesSelectionSelectors,
    titleResource: 'driver.hostype.select',
  }),
  OrderNotDeliveredReasonSelectionPage: createReasonSelectionPage({
    itemSelectingActions: orderNotDeliveredReasonsActions,
    itemSelectingSelectors: orderNotDeliveredReasonsSelectors,
  }),
  PickupReasonsSelectionPage: createReasonSelectionPage({
    itemSelectingActions: pickupReasonsActions,
    itemSelectingSelectors: pickupReasonsSelectors,
  }),
  RedeliveryReasonSelectionPage: createReasonSelectionPage({
    itemSelectingActions: redeliveryReasonsActions,
    itemSelectingSelectors: redeliveryReasonsSelectors,
  }),
  RouteDelayReasonSelectionPage: createReasonSelectionPage({
    itemSelectingActions: routeDelayReasonsActions,
    itemSelectingSelectors: routeDelayReasonsSelector,
  }),
  SignatureReasonsSelectionPage: createReasonSelectionPage({
    itemSelectingActions: signatureReasonsActions,
    itemSelectingSelectors: signatureReasonsSelectors,
  }),
  StopDelayReasonSelectionPage: createReasonSelectionPage({
    itemSelectingActions: stopDelayReasonsActions,
    itemSelectingSelectors: stopDelayReasonsSelector,
  }),
  UndeliverableReasonSelectionPage: createReasonSelectionPage({
    itemSelectingActions: undeliverableReasonsActions,
    itemSelectingSelectors: undeliverableReasonsSelectors,
  }),
} satisfies Partial<Record<PageName, ComponentType>>
