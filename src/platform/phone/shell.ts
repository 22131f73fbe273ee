type Callback = (value: unknown) => void
type PluginFunction = (...args: readonly unknown[]) => unknown

export interface FileEntry {
  readonly name: string
  readonly nativeURL: string
  file(onFile: (file: Blob) => void, onError: Callback): void
  remove(onRemoved: () => void, onError: Callback): void
  moveTo(folder: FileEntry, name: string, onMoved: (entry: FileEntry) => void, onError: Callback): void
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
      readonly diagnostic?: {
        readonly locationMode?: { readonly LOCATION_OFF: string }
        readonly permissionStatus?: { readonly GRANTED: string; readonly GRANTED_WHEN_IN_USE: string }
        isLocationAvailable(onAnswer: (isAvailable: boolean) => void, onError: Callback): void
        registerLocationStateChangeHandler(onChange: (state: string) => void): void
      }
    }
  }
  readonly device?: { readonly platform?: string }
  readonly Keyboard?: { hide?(): void }
  readonly StatusBar?: { overlaysWebView(isOver: boolean): void }
  readonly MobileAccessibility?: { usePreferredTextZoom(isUsed: boolean): void }
  resolveLocalFileSystemURL?(address: string, onEntry: (entry: FileEntry) => void, onError: Callback): void
}

/** The ways in which the shell's services are reached. What fails, or is missing, rejects. */
export function createBridge(shell: Shell) {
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
    native: (service: string, action: string, args: readonly unknown[] = []) =>
      new Promise<unknown>((ok, fail) => {
        shell.cordova.exec(ok, fail, service, action, args)
      }),
  }
}

const member = (object: unknown, name: string): unknown =>
  (object as Readonly<Record<string, unknown>> | null | undefined)?.[name]

export const isInShell = (page: object): page is Shell => 'cordova' in page
