import type { Events } from '../events'

/** The apps that the phone opens over this one, with the ways in which the driver may come back. */
interface WaysBack {
  readonly printer: 'Printed' | 'Failed' | 'Not installed' | 'No answer'
  readonly mail: 'Sent' | 'No mail here'
  readonly camera: 'Take a picture' | 'Choose a file' | 'Go back' | 'Broken' | 'App ended'
}
export type AppName = keyof WaysBack
export type WayBack<Name extends AppName = AppName> = WaysBack[Name]

/** How the driver comes back where nobody plays the phone; otherwise in the first way that there is. */
export type UsualWaysBack = { readonly [Name in AppName]?: WayBack<Name> }

/** One that waits for the driver. */
export interface OpenedApp {
  readonly name: AppName
  /** What it was opened with. */
  readonly args: unknown
  readonly waysBack: readonly string[]
  comeBack(way: string): void
}

type Ends<Name extends AppName, Data> = Readonly<Record<WayBack<Name>, () => Data | Promise<Data>>>

export function createOpenedApps(events: Events, onChange: () => void, usual: UsualWaysBack) {
  const waiting: OpenedApp[] = []
  const planned = new Map<AppName, string[]>()
  let isPlayed = false
  return {
    waiting,
    play() {
      isPlayed = true
    },
    plan(name: AppName, way: string) {
      planned.set(name, [...(planned.get(name) ?? []), way])
    },
    async open<Name extends AppName, Data>(name: Name, args: unknown, ends: Ends<Name, Data>): Promise<Data> {
      const waysBack = Object.keys(ends)
      const way =
        planned.get(name)?.shift() ??
        (isPlayed
          ? await new Promise<string>(resolve => {
              const comeBack = (way: string) => {
                waiting.splice(waiting.indexOf(app), 1)
                onChange()
                events.emit('resume')
                resolve(way)
              }
              const app = { name, args, waysBack, comeBack }
              waiting.push(app)
              onChange()
              events.emit('pause')
            })
          : (usual[name] ?? waysBack[0]))
      return ends[way as WayBack<Name>]()
    },
  }
}
