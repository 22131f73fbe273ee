import type { BuildInfo } from '../buildInfo'
import { createDatabaseStorage } from '../storage'
import type { Phone } from './phone'
import { isInShell } from './shell'
import type { SimulatedPhone } from './simulated/simulatedPhone'

/** The phone that the app runs on; in a browser a simulated one, which has `controls`. */
export async function choosePhone(
  { version, QA, isForShell }: Pick<BuildInfo, 'version' | 'QA' | 'isForShell'>,
  storage = createDatabaseStorage('simulated-phone', 'files'),
): Promise<Phone | SimulatedPhone> {
  const page: object = globalThis
  if (isInShell(page)) return (await import('./shellPhone')).createShellPhone(page)
  // As a browser it would look right, and know neither pushes nor printers.
  if (isForShell)
    throw new Error('cordova.js is missing beside index.html: this build is for the phone shell')
  const { createSimulatedPhone } = await import('./simulated/simulatedPhone')
  // For browser tests, and for whoever has the console open.
  if (QA) {
    const phone = createSimulatedPhone({ storage, version })
    return Object.assign(page, { simulatedPhone: phone }).simulatedPhone
  }

  // A driver's browser has no other apps, and nobody who plays them.
  const phone = createSimulatedPhone({
    storage,
    version,
    waysBack: { printer: 'Not installed', mail: 'No mail here', camera: 'Choose a file' },
  })
  phone.controls.setPosition(undefined)
  return phone
}
