import IconBarcode from '@tabler/icons-react/icons/IconBarcode'
import IconCamera from '@tabler/icons-react/icons/IconCamera'
import IconCoffee from '@tabler/icons-react/icons/IconCoffee'
import IconMapPinPlus from '@tabler/icons-react/icons/IconMapPinPlus'
import IconPackage from '@tabler/icons-react/icons/IconPackage'
import IconSteeringWheel from '@tabler/icons-react/icons/IconSteeringWheel'
import IconToolsKitchen2 from '@tabler/icons-react/icons/IconToolsKitchen2'
import IconTruck from '@tabler/icons-react/icons/IconTruck'
import IconTruckReturn from '@tabler/icons-react/icons/IconTruckReturn'
import IconUser from '@tabler/icons-react/icons/IconUser'
import IconUsers from '@tabler/icons-react/icons/IconUsers'
import IconX from '@tabler/icons-react/icons/IconX'
import { useState } from 'react'
import { Button } from '../Button'
import { ExpandingMenu } from '../ExpandingMenu'
import { Form } from '../Form'
import { ListRow } from '../ListRow'
import { Notice } from '../Notice'
import { Page } from '../Page'
import { PasswordField } from '../PasswordField'
import { Placeholder } from '../Placeholder'
import { SidePanel } from '../SidePanel'
import { StatusRow } from '../StatusRow'
import { TextField } from '../TextField'
import { Demo, doNothing, Phone } from './Demo'
import styles from './Gallery.module.css'
import { StopListDemo } from './StopListDemo'

const MENU_BUTTONS = [
  { key: 'driving', icon: <IconSteeringWheel />, label: 'Lenkzeit', onTap: doNothing },
  { key: 'lunch', icon: <IconToolsKitchen2 />, label: 'Mittagspause', onTap: doNothing },
  { key: 'break', icon: <IconCoffee />, label: 'Pause', onTap: doNothing },
  { key: 'helpers', icon: <IconUsers />, label: 'Beifahrer', onTap: doNothing },
  { key: 'cancel', icon: <IconX />, label: 'Ausgewählte Stopps stornieren', onTap: doNothing },
  { key: 'photo', icon: <IconCamera />, label: 'Foto', onTap: doNothing },
  { key: 'location', icon: <IconMapPinPlus />, label: 'Neuer Standort', onTap: doNothing },
  { key: 'stock', icon: <IconPackage />, label: 'Warenbestand', isDisabled: true, onTap: doNothing },
]

function MenuDemo() {
  const [isOpen, setIsOpen] = useState(true)
  return (
    <ExpandingMenu
      moreLabel="Mehr"
      lessLabel="Weniger"
      isOpen={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={() => setIsOpen(false)}
      buttons={MENU_BUTTONS}
    />
  )
}

function SidePanelDemo() {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <div className={styles.row}>
      <Button label="Open the side panel" onTap={() => setIsOpen(true)} />
      <SidePanel label="Menü" isOpen={isOpen} onClose={() => setIsOpen(false)}>
        <ListRow icon={<IconTruck />} title="Kilometerbericht" onTap={doNothing} />
        <ListRow icon={<IconUsers />} count={3} title="Chat" onTap={doNothing} />
        <ListRow icon={<IconX />} title="Abmelden" onTap={doNothing} />
        <div className={styles.stack}>
          <StatusRow label="Netzwerk" status="ok" />
          <StatusRow label="Server" status="not_ok" />
        </div>
      </SidePanel>
    </div>
  )
}

function LoginDemo() {
  const [user, setUser] = useState('')
  const [password, setPassword] = useState('')
  return (
    <Page
      title="Velmora"
      isConnected
      isLoading
      loadingText="Anmeldung läuft …"
      bottomBarItemsRight={
        <Button variant="main" icon={<IconUser />} label="Anmelden" isBusy onTap={doNothing} />
      }
    >
      <Form onSubmit={doNothing}>
        <TextField label="Benutzername" icon={<IconUser />} value={user} onChange={setUser} />
        <PasswordField
          label="Passwort"
          value={password}
          onChange={setPassword}
          error="Benutzername oder Passwort ist falsch"
        />
      </Form>
    </Page>
  )
}

export const PageDemos = () => (
  <>
    <Demo name="Page with stops">
      <Phone>
        <StopListDemo />
      </Phone>
    </Demo>
    <Demo name="Page with a form">
      <Phone>
        <LoginDemo />
      </Phone>
    </Demo>
    <Demo name="Page without a connection">
      <Phone>
        <Page
          title="Willkommen Maximiliane, dies ist ein sehr langer Seitentitel"
          isConnected={false}
          menuButton={{ label: 'Menu', onTap: doNothing }}
          lock={{ label: 'Login', count: 12, onTap: doNothing }}
          bottomBarItemsLeft={<MenuDemo />}
        >
          <Placeholder
            icon={<IconTruckReturn />}
            title="Keine Stopps"
            text="Auf dieser Route gibt es keinen Stopp. Möchten Sie einen neuen hinzufügen?"
            action={<Button icon={<IconBarcode />} label="Artikel scannen" onTap={doNothing} />}
          />
        </Page>
      </Phone>
    </Demo>
    <Demo name="Notice">
      <div className={styles.stack}>
        <Notice type="error" lines={['Fehler auf dem Server', 'Bitte versuchen Sie es erneut.']} />
        <Notice type="alert" lines={['Bitte Mittagspause machen']} />
        <Notice type="warning" lines={['Die Anfrage wird bearbeitet']} />
        <Notice type="positive" lines={['Verbindung wiederhergestellt']} />
        <Notice lines={['Protokolle gesendet']} />
      </div>
    </Demo>
    <Demo name="SidePanel">
      <SidePanelDemo />
    </Demo>
  </>
)
