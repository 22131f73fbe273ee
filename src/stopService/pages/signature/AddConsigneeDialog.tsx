import IconBriefcase from '@tabler/icons-react/icons/IconBriefcase'
import IconUser from '@tabler/icons-react/icons/IconUser'
import { useIntl } from 'react-intl'
import { Dialog } from '../../../kit/Dialog'
import { TextField } from '../../../kit/TextField'
import { setSelectedConsignee } from '../../../route/actions'
import { CONSIGNEE_MAX_LENGTH } from '../../../route/rules/consignee'
import { getSelectedStopId } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { Sendable } from '../../../store/sendable'
import {
  addConsigneePopupActions,
  changeConsigneeJobTitlePopup,
  changeConsigneePopupName,
} from '../../../ui/actions'
import { getConsigneePopupJobtitle, getConsigneePopupName } from '../../../ui/selectors'

/** Without a name and a job there is nobody to remember. */
const confirm: Sendable = ({ state }) => {
  const name = getConsigneePopupName(state).trim()
  const jobTitle = getConsigneePopupJobtitle(state).trim()
  return [
    setSelectedConsignee(getSelectedStopId(state), name, jobTitle, Boolean(name || jobTitle)),
    addConsigneePopupActions.closePopUp(),
  ]
}

/** Somebody whom the customer isn't known to have. */
export const AddConsigneeDialog = bind(
  { name: getConsigneePopupName, jobTitle: getConsigneePopupJobtitle },
  {
    changeName: changeConsigneePopupName,
    changeJobTitle: changeConsigneeJobTitlePopup,
    confirm: () => confirm,
    close: addConsigneePopupActions.closePopUp,
  },
)(({ name, jobTitle, changeName, changeJobTitle, confirm, close }) => {
  const { formatMessage } = useIntl()
  return (
    <Dialog
      title={formatMessage({ id: 'consignee.form' })}
      positive={{ label: formatMessage({ id: 'general.button.ok' }), onTap: confirm }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: close }}
      onCancel={close}
    >
      <TextField
        label={formatMessage({ id: 'consignee.jobTitle' })}
        icon={<IconBriefcase />}
        maxLength={CONSIGNEE_MAX_LENGTH}
        autoComplete="off"
        withAsterisk
        value={jobTitle}
        onChange={changeJobTitle}
      />
      <TextField
        label={formatMessage({ id: 'consignee.consigneeName' })}
        icon={<IconUser />}
        maxLength={CONSIGNEE_MAX_LENGTH}
        autoComplete="off"
        withAsterisk
        value={name}
        onChange={changeName}
      />
    </Dialog>
  )
})
