import { createDatabaseStorage } from '../storage'
import type { Phone } from './phone'
import { isInShell } from './shell'
import type { SimulatedPhone } from './simulated/simulatedPhone'

/** The phone that the app runs on; in a browser a simulated one, which has `controls`. */
export async function choosePhone(version: string): Promise<Phone | SimulatedPhone> {
  const page: object = globalThis
  if (isInShell(page)) return (await import('./shellPhone')).createShellPhone(page)
  const { createSimulatedPhone } = await import('./simulated/simulatedPhone')
  const phone = createSimulatedPhone({ storage: createDatabaseStorage('simulated-phone', 'files'), version })
  // For browser tests, and for whoever has the console open.
  return Object.assign(page, { simulatedPhone: phone }).simulatedPhone
}
