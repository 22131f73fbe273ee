export type Callback = (value: unknown) => void
type PluginFunction = (...args: readonly unknown[]) => unknown

interface FileWriter {
  onwriteend: () => void
  onerror: Callback
  write(content: Blob): void
}

/** A file, or a folder. */
export interface FileEntry {
  readonly name: string
  readonly nativeURL: string
  getFile(name: string, options: { create: true }, onFile: (file: FileEntry) => void, onError: Callback): void
  createWriter(onWriter: (writer: FileWriter) => void, onError: Callback): void
  file(onFile: (file: Blob) => void, onError: Callback): void
  remove(onRemoved: () => void, onError: Callback): void
  moveTo(folder: FileEntry, name: string, onMoved: (entry: FileEntry) => void, onError: Callback): void
}

/** The phone's key store, where everything lies under a name. */
export interface SecureStorage {
  get(ok: Callback, fail: Callback, key: string): void
  set(ok: Callback, fail: Callback, key: string, value: string): void
  remove(ok: Callback, fail: Callback, key: string): void
}

/** With it comes what a plugin has to say to an app that was ended meanwhile. */
export interface ResumeEvent extends Event {
  readonly pendingResult?: {
    readonly pluginServiceName: string
    readonly pluginStatus: string
    readonly result?: unknown
  }
}

/** What the phone shell puts into the page. Any plugin may be missing. */
export interface Shell {
  readonly document: Pick<Document, 'addEventListener'>
  readonly navigator: {
    readonly connection?: { readonly type?: string }
    readonly geolocation?: Geolocation
    readonly splashscreen?: { hide(): void }
    vibrate?(pattern: readonly number[]): boolean
  }
  readonly FileReader: typeof FileReader
  readonly cordova: {
    readonly platformId?: string
    /** Calls the native side of a plugin. */
    exec(
      onSuccess: Callback,
      onError: Callback,
      service: string,
      action: string,
      args: readonly unknown[],
    ): void
    readonly file?: { readonly externalRootDirectory?: string | null; readonly dataDirectory?: string | null }
    readonly InAppBrowser?: { open(address: string, target: '_system'): unknown }
    readonly plugins?: {
      readonly SecureStorage?: new (
        onReady: () => void,
        onError: Callback,
        name: string,
        options: object,
      ) => SecureStorage
      readonly diagnostic?: {
        readonly locationMode?: { readonly LOCATION_OFF: string }
        readonly permissionStatus?: { readonly GRANTED: string; readonly GRANTED_WHEN_IN_USE: string }
        isLocationAvailable(onAnswer: (isAvailable: boolean) => void, onError: Callback): void
        registerLocationStateChangeHandler(onChange: (state: string) => void): void
      }
    }
  }
  readonly Keyboard?: { hide?(): void }
  readonly StatusBar?: { overlaysWebView(isOver: boolean): void }
  readonly MobileAccessibility?: { usePreferredTextZoom(isUsed: boolean): void }
  resolveLocalFileSystemURL?(address: string, onEntry: (entry: FileEntry) => void, onError: Callback): void
}

export const isIOS = ({ cordova }: Shell) => cordova.platformId === 'ios'

/** iOS says nothing at all when a service is missing: by then one that is there has answered something. */
const LONGEST_SILENCE_MS = 5000

/** The ways in which the shell's services are reached. What fails, or is missing, rejects. */
export function createBridge(shell: Shell) {
  const heard = new Set<string>()

  /** Plugins publish their objects in different places, and some beside a web object of the same name. */
  function find(path: string, functionName: string): PluginFunction {
    for (const place of [shell, shell.navigator, shell.cordova, shell.cordova.plugins]) {
      const owner = path.split('.').reduce<unknown>(member, place)
      const found = member(owner, functionName)
      if (typeof found === 'function') return found.bind(owner)
    }
    throw new Error(`This phone has no ${path}.${functionName}`)
  }

  return {
    find,
    /** Calls a plugin's function, whose arguments and callbacks stand in an order of its own. */
    ask: (path: string, functionName: string, order: (ok: Callback, fail: Callback) => readonly unknown[]) =>
      new Promise<unknown>((ok, fail) => {
        find(path, functionName)(...order(ok, fail))
      }),
    /** Calls the native side of one of the maker's plugins. */
    native: (
      service: string,
      action: string,
      args: readonly unknown[] = [],
      longestSilence = LONGEST_SILENCE_MS,
    ) =>
      new Promise<unknown>((ok, fail) => {
        const hear = (tell: Callback) => (answer: unknown) => {
          heard.add(service)
          tell(answer)
        }
        shell.cordova.exec(hear(ok), hear(fail), service, action, args)
        if (!isIOS(shell)) return
        setTimeout(() => heard.has(service) || fail('No answer'), longestSilence)
      }),
  }
}

const member = (object: unknown, name: string): unknown =>
  (object as Readonly<Record<string, unknown>> | null | undefined)?.[name]

export const isInShell = (page: object): page is Shell => 'cordova' in page
