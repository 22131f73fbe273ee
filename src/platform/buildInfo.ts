declare const __GIT_BRANCH__: string
declare const __GIT_REVISION__: string

/** Fixed when the app is built; the background workers read the same record. */
export interface BuildInfo {
  readonly version: string
  readonly buildNumber: string
  readonly gitBranch: string
  readonly gitRevision: string
  /** Key of the edition: a header of the server calls, and the module under which the phone is registered. */
  readonly module: string
  /** Role of the edition's user, sent with every server call. */
  readonly consumer: string
  readonly appTheme: string
  /** A build for quality assurance reports nothing and accepts any server address. */
  readonly QA: boolean
  /** A build for the phone shell, which brings the phone's own services. */
  readonly isForShell: boolean
  readonly mode: 'development' | 'production' | 'test'
  /** Server addresses must lie under this domain, except in QA builds. */
  readonly makerDomain: string
  /** Where the maker tells the public about itself, and about privacy. */
  readonly publicWebAddress: string
  /** Who gets the mail that the driver sends from the side menu's logo. */
  readonly diagnosticRecipients: readonly string[]
  readonly errorReportUrl: string
  readonly dumpUrl: string
  readonly analyticsId: string
  readonly analyticsUrl: string
}

const makerDomain = import.meta.env.VITE_MAKER_DOMAIN ?? 'velmora.example'

export const buildInfo: BuildInfo = {
  version: '7.11.27',
  buildNumber: '12',
  gitBranch: typeof __GIT_BRANCH__ === 'undefined' ? '' : __GIT_BRANCH__,
  gitRevision: typeof __GIT_REVISION__ === 'undefined' ? '' : __GIT_REVISION__,
  module: 'VelmoraMerchandiser',
  consumer: 'merchandiser',
  appTheme: 'merch',
  QA: import.meta.env.VITE_QA !== 'false',
  isForShell: import.meta.env.VITE_SHELL === 'true',
  mode: import.meta.env.MODE === 'test' ? 'test' : import.meta.env.PROD ? 'production' : 'development',
  makerDomain,
  publicWebAddress: import.meta.env.VITE_PUBLIC_WEB_ADDRESS ?? `https://www.${makerDomain}`,
  diagnosticRecipients: (
    import.meta.env.VITE_DIAGNOSTIC_RECIPIENTS ?? 'support@velmora.example,mobile@velmora.example'
  ).split(','),
  errorReportUrl: import.meta.env.VITE_ERROR_REPORT_URL ?? '',
  dumpUrl: import.meta.env.VITE_DUMP_URL ?? '',
  analyticsId: import.meta.env.VITE_ANALYTICS_ID ?? '',
  analyticsUrl: import.meta.env.VITE_ANALYTICS_URL ?? '',
}
