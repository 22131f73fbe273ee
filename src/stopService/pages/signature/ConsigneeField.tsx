import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import { SelectField } from '../../../kit/SelectField'
import { setSelectedConsignee } from '../../../route/actions'
import { getConsigneeLabel, truncateLabel } from '../../../route/rules/consignee'
import {
  getConsigneesFromSelectedStop,
  getSelectedStopConsigneeById,
  getSelectedStopId,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import {
  addConsigneePopupActions,
  changeConsigneeJobTitlePopup,
  changeConsigneePopupName,
} from '../../../ui/actions'
import { addConsigneePopupSelector } from '../../../ui/selectors'
import { AddConsigneeDialog } from './AddConsigneeDialog'

const NOBODY = { name: '', jobTitle: '' }

/** Those whom the customer is known to have, by name, and who was chosen: each once, by their whole labels. */
const getOfferedConsignees = createSelector(
  [getConsigneesFromSelectedStop, getSelectedStopConsigneeById],
  (known, chosen) => {
    const byName = known.toSorted((one, other) => (one.name ?? '').localeCompare(other.name ?? ''))
    return new Map([NOBODY, ...byName, chosen].map(consignee => [getConsigneeLabel(consignee), consignee]))
  },
)

/** No label is empty. */
const SOMEBODY_NEW = ''

const choose =
  (label: string) =>
  ({ state }: { readonly state: RootState }) => {
    if (label === SOMEBODY_NEW) {
      return [
        changeConsigneePopupName(''),
        changeConsigneeJobTitlePopup(''),
        addConsigneePopupActions.showPopUp(),
      ]
    }
    const { name, jobTitle } = getOfferedConsignees(state).get(label) ?? NOBODY
    return setSelectedConsignee(getSelectedStopId(state), name, jobTitle)
  }

/** Who signs at the customer's. */
export const ConsigneeField = bind(
  {
    offered: getOfferedConsignees,
    chosen: getSelectedStopConsigneeById,
    isAdding: addConsigneePopupSelector.isVisible,
  },
  { choose },
)(({ offered, chosen, isAdding, choose }) => {
  const { formatMessage } = useIntl()
  return (
    <>
      <SelectField
        label={formatMessage({ id: 'consignee.consigneeName' })}
        options={[
          ...Array.from(offered.keys(), label => ({ value: label, label: truncateLabel(label) })),
          { value: SOMEBODY_NEW, label: formatMessage({ id: 'consignee.addNew' }) },
        ]}
        value={getConsigneeLabel(chosen)}
        onChange={choose}
      />
      {isAdding && <AddConsigneeDialog />}
    </>
  )
})
