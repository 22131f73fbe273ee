import IconMessage from '@tabler/icons-react/icons/IconMessage'
import IconPhone from '@tabler/icons-react/icons/IconPhone'
import { useEffect, useState } from 'react'
import { useIntl } from 'react-intl'
import { useApp } from '../../calls/AppContext'
import { isConnected } from '../../calls/connectivity/selectors'
import { Button } from '../../kit/Button'
import { CountdownDialog } from '../../kit/CountdownDialog'
import { TextField } from '../../kit/TextField'
import { submitToken, updateTokenValidation } from '../../route/actions'
import { getTimeLeft } from '../../route/endings'
import {
  getEndingsToApprove,
  getSelectedStop,
  getStopTitle,
  getTokenInputValue,
  isApprovalRequestPaused,
  shouldEnableValidateTokenButton,
} from '../../route/selectors'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { confirmApprovalPopupActions } from '../../ui/actions'
import { hint } from '../../ui/notification/actions'
import { getPreviousNavigation } from '../../ui/selectors'
import { withdraw } from '../endings/approval'
import styles from './RequestApprovalPopup.module.css'

/** The phone's time, new every second. */
function useNow(): number {
  const { clock } = useApp()
  const [now, setNow] = useState(clock.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(clock.now()), 1000)
    return () => clearInterval(timer)
  }, [clock])
  return now
}

/** None for stops that are canceled from the list. */
const getCustomer = (state: RootState) => {
  const stop = getSelectedStop(state)
  const from = getPreviousNavigation(state)?.component ?? 'StopListPage'
  return stop.id === undefined || from === 'StopListPage' ? undefined : getStopTitle(stop)
}

const SupervisorButtons = () => {
  const { formatMessage } = useIntl()
  const { phone } = useApp()
  return (
    <div className={styles.supervisor}>
      <Button
        icon={<IconMessage />}
        label={formatMessage({ id: 'requestApproval.messageSupervisor' })}
        variant="flat"
        onTap={() => phone.open('sms:')}
      />
      <Button
        icon={<IconPhone />}
        label={formatMessage({ id: 'requestApproval.callSupervisor' })}
        variant="flat"
        onTap={() => phone.open('tel:')}
      />
    </div>
  )
}

const CodeField = bind(
  { code: getTokenInputValue },
  { setCode: updateTokenValidation },
)(({ code, setCode }) => (
  <TextField
    name="approvalToken"
    label={useIntl().formatMessage({ id: 'driver.token.approval' })}
    placeholder="000000"
    inputMode="numeric"
    autoComplete="off"
    maxLength={6}
    value={code}
    onChange={setCode}
  />
))

/** The driver waits for a manager, and without a network for a code that a supervisor reads out. */
export const RequestApprovalPopup = bind(
  {
    endings: getEndingsToApprove,
    isConnected,
    isPaused: isApprovalRequestPaused,
    customer: getCustomer,
    hasCode: shouldEnableValidateTokenButton,
  },
  {
    withdraw: () => withdraw,
    enterCode: submitToken,
    explain: () => hint('requestApproval.invalidToken'),
    tellOfEnd: confirmApprovalPopupActions.showPopUp,
  },
)(({ endings, isConnected, isPaused, customer, hasCode, withdraw, enterCode, explain, tellOfEnd }) => {
  const { formatMessage } = useIntl()
  const now = useNow()
  const seconds = Math.max(0, ...endings.map(ending => getTimeLeft(ending, now, isConnected)))
  const isOver = seconds === 0
  useEffect(() => {
    if (isOver) tellOfEnd()
  }, [isOver, tellOfEnd])
  const checkCode = {
    label: formatMessage({ id: 'requestApproval.processToken' }),
    isDisabled: !hasCode,
    explain,
    onTap: enterCode,
  }
  const askAgain = { label: formatMessage({ id: 'general.button.confirm' }), onTap: tellOfEnd }
  const canCheck = !isConnected && hasCode
  const positive = isOver && !canCheck ? askAgain : isConnected ? undefined : checkCode
  return (
    <CountdownDialog
      title={formatMessage({
        id: isConnected ? 'requestApproval.popupTitleOnline' : 'requestApproval.popupTitleOffline',
      })}
      text={customer && `${formatMessage({ id: 'requestApproval.clientLabel' })} ${customer}`}
      seconds={seconds}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: withdraw }}
      positive={positive}
    >
      <p>
        {formatMessage({
          id: !isConnected
            ? 'requestApproval.textOfflineToken'
            : isPaused
              ? 'requestApproval.textPaused'
              : 'requestApproval.textOnline',
        })}
      </p>
      <SupervisorButtons />
      {!isConnected && <CodeField />}
    </CountdownDialog>
  )
})
