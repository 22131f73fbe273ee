import { type FormEvent, type ReactNode, useEffect, useState } from 'react'
import { createRoot } from 'react-dom/client'
import styles from './ControlPanel.module.css'
import type { PhoneControls, RecordedCall } from './controls'
import { OpenedApp } from './OpenedApp'
import { useControls } from './useControls'

/** Ends of the next call that are hard to bring about by hand. */
const mishaps: Readonly<Record<string, (controls: PhoneControls) => void>> = {
  'Picture unreadable': ({ failNext }) => failNext('filesystem.read', 'resolveLocalFileSystemURL'),
  'Scanner fails': ({ failNext }) => failNext('barcodeScanner', 'scan'),
  'No position (last known)': ({ failNext }) => failNext('GPSManager', 'getLastKnownPosition'),
  'No position (accurate)': ({ failNext }) => failNext('GPSManager', 'getAccuratePosition'),
  'No device facts': ({ failNext }) => failNext('device', 'getInfo'),
  'No push key': ({ failNext }) => failNext('PushNotificationManager', 'register'),
  'No chat': ({ failNext }) => failNext('VlIntegration', 'postChatConfig'),
}

const PUSH = '{"id": 1, "sequence": 1, "type": "STOP", "action": "ADD_STOP"}'

/** Services by which other apps hear of something. */
const OTHER_APPS: ReadonlySet<string> = new Set(['VlIntegration', 'WazeNavigator', 'UpdaterManager'])
const isTold = ({ service, functionName }: RecordedCall) =>
  OTHER_APPS.has(service) && functionName !== 'fetchCallsFromThirdParty'

/** Plays the simulated phone by hand. Closed, it's a narrow tab at the edge of the screen. */
function ControlPanel({ controls }: { controls: PhoneControls }) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <button type="button" className={styles.tab} aria-label="Phone" onClick={() => setOpen(true)} />
      <section className={styles.panel} aria-label="Phone" hidden={!isOpen}>
        <header className={styles.row}>
          <strong>Phone</strong>
          <button type="button" onClick={controls.pressBack}>
            Back
          </button>
          <button type="button" onClick={() => setOpen(false)}>
            Close
          </button>
        </header>
        <div className={styles.row}>
          <Switch label="Network" onChange={controls.setOnline} />
          <Switch label="GPS" onChange={controls.setGps} />
          <Switch
            label="In front"
            onChange={isInFront => (isInFront ? controls.resume() : controls.pause())}
          />
        </div>
        <Row
          action="Be there"
          onSubmit={text => {
            const [latitude = Number.NaN, longitude = Number.NaN] = text.split(',').map(Number)
            controls.setPosition({ latitude, longitude })
          }}
        >
          <input
            name="value"
            placeholder="Latitude, longitude"
            pattern="\s*-?[\d.]+\s*,\s*-?[\d.]+\s*"
            required
          />
        </Row>
        <Row action="Scan next" onSubmit={controls.setNextScan}>
          <input name="value" placeholder="Text of a code" required />
        </Row>
        <Row action="Next time" onSubmit={name => mishaps[name]?.(controls)}>
          <select name="value">
            {Object.keys(mishaps).map(name => (
              <option key={name}>{name}</option>
            ))}
          </select>
        </Row>
        <Row action="Push" onSubmit={text => controls.push(JSON.parse(text))}>
          <textarea name="value" defaultValue={PUSH} />
        </Row>
        <Switch label="Pushes arrive" onChange={arrive => controls.losePushes(!arrive)} />
        {isOpen && <OtherApps controls={controls} />}
      </section>
      <LastNotice controls={controls} />
      <OpenedApp controls={controls} />
    </>
  )
}

/** Comes down over the app for a while, as on a phone. */
function LastNotice({ controls }: { controls: PhoneControls }) {
  const { notices } = useControls(controls, () => controls)
  return (
    notices.length > 0 && (
      <output key={notices.length} className={styles.notice}>
        {notices.at(-1)}
      </output>
    )
  )
}

/** What they were told, and what they can say: the driver comes back from one, and this app asks what it left. */
function OtherApps({ controls }: { controls: PhoneControls }) {
  const told = useControls(controls, ({ calls }) => calls.filter(isTold).slice(-20))
  const { notices, scheduledNotices } = useControls(controls, () => controls)
  const [messages, setMessages] = useState<Readonly<Record<string, object>>>({})
  const [message, setMessage] = useState('')
  useEffect(() => {
    controls.fetchMessages().then(setMessages, () => {})
  }, [controls])
  const leave = (text: string) => {
    controls.leaveMessage(JSON.parse(text))
    controls.pause()
    controls.resume()
  }
  return (
    <>
      <div className={styles.row}>
        <select
          aria-label="Message of another app"
          onChange={({ target }) => setMessage(JSON.stringify(messages[target.value], null, 1))}
        >
          <option>Message of another app…</option>
          {Object.keys(messages).map(kind => (
            <option key={kind}>{kind}</option>
          ))}
        </select>
      </div>
      <Row action="Send" onSubmit={leave}>
        <textarea name="value" value={message} onChange={({ target }) => setMessage(target.value)} />
      </Row>
      <Listing
        title="Other apps were told"
        lines={told.map(({ functionName, args }) => `${functionName} ${JSON.stringify(args)}`)}
      />
      <Listing title="Notices" lines={notices} />
      <Listing
        title="Notices to come"
        lines={scheduledNotices.map(({ text, at }) => `${new Date(at).toLocaleTimeString()} ${text}`)}
      />
    </>
  )
}

function Listing({ title, lines }: { title: string; lines: readonly string[] }) {
  return (
    <details>
      <summary>
        {title} ({lines.length})
      </summary>
      <pre>{lines.join('\n')}</pre>
    </details>
  )
}

/** A field and the button that plays its value. What can't be played is shown beside it. */
function Row(props: { action: string; onSubmit: (value: string) => unknown; children: ReactNode }) {
  const [result, setResult] = useState('')
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    try {
      props.onSubmit(String(new FormData(event.currentTarget).get('value')))
      setResult('✓')
    } catch (error) {
      setResult(String(error))
    }
  }
  return (
    <form className={styles.row} onSubmit={submit}>
      {props.children}
      <button type="submit">{props.action}</button>
      <output>{result}</output>
    </form>
  )
}

function Switch({ label, onChange }: { label: string; onChange: (isOn: boolean) => void }) {
  return (
    <label>
      <input type="checkbox" defaultChecked onChange={event => onChange(event.target.checked)} /> {label}
    </label>
  )
}

/** Puts the panel beside the app, so that it works whatever the app does. */
export function showControlPanel(controls: PhoneControls): void {
  controls.play()
  const place = document.body.appendChild(document.createElement('div'))
  createRoot(place).render(<ControlPanel controls={controls} />)
}
