import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconKey from '@tabler/icons-react/icons/IconKey'
import IconMailForward from '@tabler/icons-react/icons/IconMailForward'
import IconUser from '@tabler/icons-react/icons/IconUser'
import { useEffect } from 'react'
import { useForm } from 'react-hook-form'
import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import { useApp } from '../../calls/AppContext'
import { requestApiCall } from '../../calls/connectivity/actions'
import { checkIntegrationData } from '../../calls/phone/actions'
import * as driver from '../../driver/selectors'
import { ActionButton } from '../../frame/ActionButton'
import { BarButton } from '../../frame/BarButton'
import { usePageEntry } from '../../frame/PageEntry'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { Form } from '../../kit/Form'
import { PasswordField } from '../../kit/PasswordField'
import { type FormHandle, useFormHandle } from '../../kit/useFormHandle'
import { isFetchingRouteDetails } from '../../route/selectors'
import { clearSecurityErrors, FORGOT_PASSWORD, LOGIN } from '../../session/security/actions'
import {
  getUsername,
  isAuthenticating,
  isLoggedIn,
  isSessionStarting,
} from '../../session/security/selectors'
import { bind } from '../../store/bind'
import type { Now, RootState } from '../../store/state'
import { getNavigationStack } from '../../ui/selectors'
import { getLoginErrorText } from '../errorTexts'
import { requiredField } from '../form/fieldChecks'
import { tryToContinueLoading } from '../qrcode/actions'
import { getLogin, getPassword } from '../qrcode/selectors'
import { CompanyBanner } from './Banner'
import { FormError } from './FormError'
import styles from './LoginPage.module.css'
import { ScanField } from './ScanField'
import { submitWhenFilled } from './submitWhenFilled'
import { useField } from './useField'
import { useHandOver } from './useHandOver'
import { useKnownValue } from './useKnownValue'

/** What the login form begins with. */
const loginInitialValues = createSelector(
  [driver.getDriverUsername, getLogin, getUsername, getPassword],
  (driver, scanned, last, password) => ({
    username: driver || scanned || last || '',
    password: password ?? '',
  }),
)

const login =
  (username: string, password: string) =>
  ({ state }: Now) =>
    requestApiCall(
      'login',
      { username: username.trim(), password, usesProxy: true, ignoreCallsAfterLogin: isLoggedIn(state) },
      LOGIN,
    )

/** The route is the last to come after a login: the page stays until it's there. */
const isBusy = (state: RootState) =>
  isAuthenticating(state) || isSessionStarting(state) || (isLoggedIn(state) && isFetchingRouteDetails(state))

/** A page that another one covers isn't left yet: the errors also tell why the password must be changed. */
const clearErrorsWhenClosed =
  (key?: string) =>
  ({ state }: Now) =>
    getNavigationStack(state).some(entry => entry.key === key) ? [] : clearSecurityErrors()

export const LoginPage = bind(
  {
    initialValues: loginInitialValues,
    errorKey: getLoginErrorText,
    isBusy,
  },
  {
    login,
    askForNewPassword: (username: string) => requestApiCall('forgotPassword', { username }, FORGOT_PASSWORD),
    receiveForm: (form: FormHandle) => [tryToContinueLoading(form), checkIntegrationData(form)],
    clearErrorsWhenClosed,
  },
)(({ initialValues, errorKey, isBusy, login, askForNewPassword, receiveForm, clearErrorsWhenClosed }) => {
  const { formatMessage } = useIntl()
  const { build } = useApp()
  const form = useForm({ defaultValues: initialValues, mode: 'onBlur', reValidateMode: 'onBlur' })
  const handle = useFormHandle(form, ({ username, password }) => login(username, password))
  useKnownValue(form, 'username', initialValues.username)
  useKnownValue(form, 'password', initialValues.password)
  useHandOver(handle, receiveForm)

  const key = usePageEntry()?.key
  useEffect(() => () => clearErrorsWhenClosed(key), [key, clearErrorsWhenClosed])

  const username = form.watch('username')
  const isNameless = !username.trim()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.hint.login' })}
      bottomBarItemsLeft={
        <BarButton
          id="LoginPage-forgotPassword"
          label={formatMessage({ id: 'login.forgotpassword' })}
          icon={<IconMailForward />}
          isDisabled={isNameless}
          explain={handle.submit}
          onTap={() => askForNewPassword(username)}
        />
      }
      bottomBarItemsRight={
        <ActionButton
          id="login"
          label={formatMessage({ id: 'driver.hint.login' })}
          icon={<IconCheck />}
          isDisabled={isNameless}
          otherProcessing={isBusy}
          action={handle.submit}
          explain={handle.submit}
        />
      }
    >
      <div className={styles.page}>
        <CompanyBanner />
        <p className={styles.version}>v.{build.version}</p>
        <Form onSubmit={submitWhenFilled(form, handle.submit)}>
          <ScanField
            {...useField(form, 'username', requiredField)}
            form={handle}
            scannedAs="login"
            label={formatMessage({ id: 'loader.username' })}
            icon={<IconUser />}
            autoComplete="username"
            autoCapitalize="off"
            enterKeyHint="next"
            readOnly={isBusy}
          />
          <PasswordField
            {...useField(form, 'password')}
            label={formatMessage({ id: 'driver.hint.password' })}
            icon={<IconKey />}
            enterKeyHint="go"
            readOnly={isBusy}
          />
          <FormError textKey={errorKey} />
        </Form>
      </div>
    </PageWithToolbars>
  )
})
