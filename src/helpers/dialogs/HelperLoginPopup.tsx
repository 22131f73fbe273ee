import { useIntl } from 'react-intl'
import { requestApiCall } from '../../calls/connectivity/actions'
import { isPending } from '../../calls/connectivity/selectors'
import { Dialog } from '../../kit/Dialog'
import { PasswordField } from '../../kit/PasswordField'
import { TextField } from '../../kit/TextField'
import { HELPER_LOGIN } from '../../session/security/actions'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { helperLoginPopupActions } from '../../ui/actions'
import { hint } from '../../ui/notification/actions'
import { helperLoginPopUpSelectors } from '../../ui/selectors'
import { cancelHelperLogin } from '../login'

/** Other calls don't keep the helper waiting. */
const isLoggingIn = (state: RootState) => isPending(state, 'helperLogin')

const logIn: Sendable = ({ state }) => {
  const { helperId, helperUsername = '', password } = helperLoginPopUpSelectors.getData(state)
  return helperId === undefined || !password || isLoggingIn(state)
    ? []
    : requestApiCall('helperLogin', { username: helperUsername, password, helperId }, HELPER_LOGIN)
}

/** The helper takes the phone for a moment. */
export const HelperLoginPopup = bind(
  { popup: helperLoginPopUpSelectors.getData, isBusy: isLoggingIn },
  {
    type: (password: string) => helperLoginPopupActions.savePopUpData({ password }),
    logIn: () => logIn,
    explain: () => hint('loader.validation.required'),
    cancel: () => cancelHelperLogin,
  },
)(({ popup, isBusy, type, logIn, explain, cancel }) => {
  const { helperId, helperUsername = '', password = '', loginError, isUnreachable } = popup
  const { formatMessage } = useIntl()
  return (
    <Dialog
      isForTyping
      title={formatMessage({ id: 'authenticate.helper.to.change.hos.status' })}
      positive={{
        label: formatMessage({ id: 'general.button.ok' }),
        isBusy,
        isDisabled: !password,
        explain,
        onTap: logIn,
      }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: cancel }}
    >
      <TextField
        label={formatMessage({ id: 'loader.username' })}
        value={helperUsername}
        readOnly
        onChange={() => {}}
      />
      {/* Each helper begins with an empty, hidden field. */}
      <PasswordField
        key={helperId}
        autoFocus
        data-autofocus
        autoComplete="off"
        label={formatMessage({ id: 'driver.hint.password' })}
        value={password}
        readOnly={isBusy}
        error={
          loginError &&
          formatMessage({ id: isUnreachable ? 'loader.server.unreachable' : 'authenticate.failure' })
        }
        onChange={type}
        onKeyDown={({ key }) => key === 'Enter' && logIn()}
      />
    </Dialog>
  )
})
