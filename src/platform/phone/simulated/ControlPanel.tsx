import { type FormEvent, type ReactNode, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { LAUNCHER_FAILURE_CODE, VL_PRINTER_NOT_INSTALLED_ERROR_CODE } from '../calls'
import styles from './ControlPanel.module.css'
import type { PhoneControls } from './controls'

/** Ends of the next call that are hard to bring about by hand. */
const mishaps: Readonly<Record<string, (controls: PhoneControls) => void>> = {
  'Printing fails': ({ answerNext }) =>
    answerNext('plugins.launcher', 'launch', {
      status: 'succeeded',
      data: { isActivityDone: true, extras: { code: LAUNCHER_FAILURE_CODE, message: 'error' } },
    }),
  'No printer app': ({ answerNext }) =>
    answerNext('plugins.launcher', 'launch', {
      status: 'succeeded',
      data: VL_PRINTER_NOT_INSTALLED_ERROR_CODE,
    }),
  'Camera fails': ({ failNext }) => failNext('camera', 'getPicture'),
  'Picture unreadable': ({ failNext }) => failNext('filesystem.read', 'resolveLocalFileSystemURL'),
  'Scanner fails': ({ failNext }) => failNext('barcodeScanner', 'scan'),
  'No position (last known)': ({ failNext }) => failNext('GPSManager', 'getLastKnownPosition'),
  'No position (accurate)': ({ failNext }) => failNext('GPSManager', 'getAccuratePosition'),
  'No device facts': ({ failNext }) => failNext('device', 'getInfo'),
  'No push key': ({ failNext }) => failNext('PushNotificationManager', 'register'),
  'No chat': ({ failNext }) => failNext('VlIntegration', 'postChatConfig'),
}

const PUSH = '{"id": 1, "sequence": 1, "type": "STOP", "action": "ADD_STOP"}'
const MESSAGE = '{"action": "vl.driver.login", "user": "", "password": ""}'

/** Plays the simulated phone by hand. Closed, it's a narrow tab at the edge of the screen. */
export function ControlPanel({ controls }: { controls: PhoneControls }) {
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
        <Row action="Other app" onSubmit={text => controls.leaveMessage(JSON.parse(text))}>
          <textarea name="value" defaultValue={MESSAGE} />
        </Row>
        <Row action="Take next" onSubmit={() => controls.setNextPicture(drawPicture())}>
          <span>A picture without the camera</span>
        </Row>
      </section>
    </>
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

/** A picture that differs from the one before. */
function drawPicture(): string {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width: 640, height: 480 })
  const context = canvas.getContext('2d')
  if (context) {
    context.fillStyle = `hsl(${Date.now() % 360} 60% 40%)`
    context.fillRect(0, 0, 640, 480)
    context.fillStyle = 'white'
    context.font = '48px sans-serif'
    context.fillText(new Date().toLocaleTimeString(), 40, 240)
  }
  return canvas.toDataURL('image/jpeg')
}

/** Puts the panel beside the app, so that it works whatever the app does. */
export function showControlPanel(controls: PhoneControls): void {
  const place = document.body.appendChild(document.createElement('div'))
  createRoot(place).render(<ControlPanel controls={controls} />)
}
