import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconMap2 from '@tabler/icons-react/icons/IconMap2'
import IconPhone from '@tabler/icons-react/icons/IconPhone'
import IconServer from '@tabler/icons-react/icons/IconServer'
import IconWorld from '@tabler/icons-react/icons/IconWorld'
import { useForm } from 'react-hook-form'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { BarButton } from '../../frame/BarButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { changeLanguage } from '../../i18n/actions'
import { getAvailableLanguages, getLanguage, isFetching } from '../../i18n/selectors'
import { Form } from '../../kit/Form'
import { SelectField } from '../../kit/SelectField'
import { TextField } from '../../kit/TextField'
import type { FormHandle } from '../../kit/useFormHandle'
import { useFormHandle } from '../../kit/useFormHandle'
import { getPhone, getServer } from '../../session/settings/selectors'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { restoreFirstTime } from '../../ui/actions'
import { validateServer } from '../form/fieldChecks'
import { saveSettings } from '../saveSettings'
import { Banner } from './Banner'
import { ScanField } from './ScanField'
import { useField } from './useField'

/** Whether it's being found out if a server answers at the address. */
const isCheckingServer = ({ connectivity }: RootState) =>
  Object.values(connectivity.pendingRequests).includes('fetchI18nLocaleList')

/** Which server the app works with, and in which language. */
export const SettingsPage = bind(
  {
    server: getServer,
    phone: getPhone,
    selectedLanguage: getLanguage,
    availableLanguages: getAvailableLanguages,
    isCheckingServer,
    isFetchingTexts: isFetching,
  },
  { saveSettings, changeLanguageAction: changeLanguage, restoreFirstTimeAction: restoreFirstTime },
)(props => {
  const { formatMessage } = useIntl()
  const { isCheckingServer } = props
  const form = useForm({
    values: { server: props.server, phone: props.phone ?? '' },
    mode: 'onBlur',
    reValidateMode: 'onBlur',
  })
  const handle: FormHandle = useFormHandle(form, typed => props.saveSettings(handle, typed))
  const takeTour = () => {
    props.restoreFirstTimeAction()
    handle.submit()
  }

  return (
    <PageWithToolbars
      title={formatMessage({ id: 'loader.settings' })}
      bottomBarItemsLeft={
        <BarButton label={formatMessage({ id: 'driver.button.tour' })} icon={<IconMap2 />} onTap={takeTour} />
      }
      bottomBarItemsRight={
        <ActionButton
          id="saveSettings"
          label={formatMessage({ id: 'driver.button.save' })}
          icon={<IconCheck />}
          otherProcessing={props.isFetchingTexts}
          action={handle.submit}
        />
      }
    >
      <Banner />
      <Form onSubmit={handle.submit}>
        <ScanField
          {...useField(form, 'server', validateServer)}
          form={handle}
          scannedAs="server"
          label={formatMessage({ id: 'general.server' })}
          icon={<IconServer />}
          type="url"
          autoComplete="url"
          autoCapitalize="off"
          enterKeyHint="done"
          readOnly={isCheckingServer}
        />
        <SelectField
          label={formatMessage({ id: 'locale.label' })}
          icon={<IconWorld />}
          options={props.availableLanguages.map(language => ({ value: language, label: language }))}
          value={props.selectedLanguage}
          onChange={props.changeLanguageAction}
        />
        <TextField
          {...useField(form, 'phone')}
          label={formatMessage({ id: 'loader.phone' })}
          icon={<IconPhone />}
          type="tel"
          autoComplete="tel"
          enterKeyHint="done"
          readOnly={isCheckingServer}
        />
      </Form>
    </PageWithToolbars>
  )
})
