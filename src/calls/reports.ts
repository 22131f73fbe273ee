export interface ErrorReport {
  readonly error: unknown
  /** Anything else that helps to understand it. */
  readonly [extra: string]: unknown
}

export interface Reports {
  /** Sends an error with a dump of the state and the last actions. Resolves when it's out; never fails. */
  reportError(report: ErrorReport): Promise<void>
  /** The same for a fault of the app itself. It may come with every tap: each is sent once for a route. */
  reportFault(error: unknown): Promise<void>
  /** What the app holds and did last, as text. It never holds a password. */
  getReadableExtraInfo(extras?: Readonly<Record<string, unknown>>): string
  /** Keeps a trace of a message of another app that made no sense. */
  dumpMessage(): Promise<void>
  uploadDump(name: string, body: string): Promise<void>
}
