import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconMailForward from '@tabler/icons-react/icons/IconMailForward'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { bind } from '../../store/bind'
import { popNavigation } from '../../ui/actions'
import styles from './ForgotPasswordPage.module.css'

/** The way to a new password is in the driver's mail. */
export const ForgotPasswordPage = bind(
  {},
  { goBackToLogin: popNavigation },
)(({ goBackToLogin }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'login.forgotpassword.header' })}
      isPasswordPage
      bottomBarItemsRight={
        <ActionButton
          id="login"
          label={formatMessage({ id: 'driver.hint.login' })}
          icon={<IconCheck />}
          action={goBackToLogin}
        />
      }
    >
      <div className={styles.content}>
        <p className={styles.news}>{formatMessage({ id: 'Driver.password.recovery.part1' })}</p>
        <IconMailForward aria-hidden />
        <p>{formatMessage({ id: 'Driver.password.recovery.part2' })}</p>
      </div>
    </PageWithToolbars>
  )
})
