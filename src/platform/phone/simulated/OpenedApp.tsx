import { isRecord } from '../../../util/record'
import styles from './ControlPanel.module.css'
import type { PhoneControls } from './controls'
import { useControls } from './useControls'

/** What stands on the screen of the app that lies over this one. */
const screens = {
  printer: { title: 'Printer', read: (args: unknown) => readPrinted(args) },
  mail: { title: 'E-mail', read: (args: unknown) => args },
  camera: { title: 'Camera', read: () => undefined },
}

/** The printer app gets its document as JSON text. */
function readPrinted(args: unknown): unknown {
  const [extra] = isRecord(args) && Array.isArray(args.extras) ? args.extras : []
  return isRecord(extra) ? { ...extra, value: JSON.parse(String(extra.value)) } : extra
}

export function OpenedApp({ controls }: { controls: PhoneControls }) {
  const app = useControls(controls, ({ openedApps }) => openedApps[0])
  if (!app) return null
  const { title, read } = screens[app.name]
  return (
    <section className={styles.app} aria-label={title}>
      <strong>{title}</strong>
      <div className={styles.sheet}>
        <Value value={read(app.args)} />
      </div>
      <div className={styles.row}>
        {app.waysBack.map(way => (
          <button type="button" key={way} onClick={() => app.comeBack(way)}>
            {way}
          </button>
        ))}
      </div>
    </section>
  )
}

/** Any data, as a person reads it. */
function Value({ value }: { value: unknown }) {
  if (typeof value !== 'object' || value === null) return String(value ?? '')
  return (
    <dl>
      {Object.entries(value).map(([name, inner]) => (
        <div key={name}>
          <dt>{name}</dt>
          <dd>
            <Value value={inner} />
          </dd>
        </div>
      ))}
    </dl>
  )
}
