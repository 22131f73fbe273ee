import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconCircleCheckFilled from '@tabler/icons-react/icons/IconCircleCheckFilled'
import IconCircleDashed from '@tabler/icons-react/icons/IconCircleDashed'
import IconCircleXFilled from '@tabler/icons-react/icons/IconCircleXFilled'
import IconKey from '@tabler/icons-react/icons/IconKey'
import { useForm } from 'react-hook-form'
import { useIntl } from 'react-intl'
import { requestApiCall } from '../../calls/connectivity/actions'
import * as driver from '../../driver/selectors'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import type { TextKey } from '../../i18n/messages'
import { Form } from '../../kit/Form'
import { PasswordField } from '../../kit/PasswordField'
import { StatusRow } from '../../kit/StatusRow'
import { useFormHandle } from '../../kit/useFormHandle'
import { CHANGE_PASSWORD } from '../../session/security/actions'
import { getPasswordHints, getUsername } from '../../session/security/selectors'
import { bind } from '../../store/bind'
import type { Now, RootState } from '../../store/state'
import { isLoginBelow } from '../../ui/selectors'
import { getPasswordErrorText } from '../errorTexts'
import { requiredField } from '../form/fieldChecks'
import { checkPassword, mayChangePassword, numberIn } from '../passwordRules'
import { CompanyBanner } from './Banner'
import { FormError } from './FormError'
import { submitWhenFilled } from './submitWhenFilled'
import { useField } from './useField'

const noPasswords = { currentPassword: '', newPassword: '', confirmNewPassword: '' }

const changePassword =
  (passwords: typeof noPasswords) =>
  ({ state }: Now) => {
    const username = (isLoginBelow(state) ? getUsername(state) : driver.getDriverUsername(state)) ?? ''
    return requestApiCall('changePassword', { username, ...passwords }, CHANGE_PASSWORD)
  }

const marks = {
  empty: <IconCircleDashed />,
  allowed: <IconCircleCheckFilled color="var(--positive)" />,
  refused: <IconCircleXFilled color="var(--error)" />,
}

export const ChangePasswordPage = bind(
  {
    hints: getPasswordHints,
    errorKey: getPasswordErrorText,
    isChanging: ({ security }: RootState) => security.isChangingPassword || security.isAuthenticating,
  },
  { changePassword },
)(({ hints, errorKey, isChanging, changePassword }) => {
  const { formatMessage } = useIntl()
  const form = useForm({ defaultValues: noPasswords, mode: 'all' })
  const handle = useFormHandle(form, changePassword)

  const [newPassword, confirmation] = form.watch(['newPassword', 'confirmNewPassword'])
  const isAllowed = mayChangePassword(hints, newPassword, confirmation)
  const isEmpty = !newPassword && !confirmation
  const title = formatMessage({ id: 'permission.user.changepassword' })
  const keyField = { icon: <IconKey />, readOnly: isChanging }
  return (
    <PageWithToolbars
      title={title}
      isPasswordPage
      bottomBarItemsRight={
        <ActionButton
          id="changePassword"
          label={title}
          icon={<IconCheck />}
          isDisabled={!isAllowed}
          explain={() => void form.trigger(undefined, { shouldFocus: true })}
          action={handle.submit}
        />
      }
    >
      <CompanyBanner />
      <Form onSubmit={submitWhenFilled(form, () => isAllowed && handle.submit())}>
        {/* Above the fields, because it also says why the page has opened by itself. */}
        <FormError textKey={errorKey} />
        <PasswordField
          {...useField(form, 'currentPassword', requiredField)}
          {...keyField}
          label={formatMessage({ id: 'user.changePassword.oldPassword' })}
          enterKeyHint="next"
        />
        <PasswordField
          {...useField(form, 'newPassword', requiredField)}
          {...keyField}
          label={formatMessage({ id: 'user.changePassword.newPassword' })}
          autoComplete="new-password"
          enterKeyHint="next"
        />
        <div>
          {checkPassword(hints, newPassword).map(hint => (
            <StatusRow
              key={hint.rule}
              // The server's rules bring the keys of their texts.
              label={formatMessage({ id: hint.resource as TextKey }, { 0: numberIn(hint) })}
              status={hint.status === 'OK' ? 'ok' : 'not_ok'}
            />
          ))}
        </div>
        <PasswordField
          {...useField(form, 'confirmNewPassword', requiredField)}
          {...keyField}
          label={formatMessage({ id: 'user.changePassword.confirmNewPassword' })}
          autoComplete="new-password"
          enterKeyHint="go"
          icon={marks[isEmpty ? 'empty' : isAllowed ? 'allowed' : 'refused']}
        />
      </Form>
    </PageWithToolbars>
  )
})
