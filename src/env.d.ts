/// <reference types="vite/client" />

interface ImportMetaEnv {
  /** "false" for builds that report errors and hold drivers to the maker's servers. */
  readonly VITE_QA?: string
  /** "true" for the phone shell. */
  readonly VITE_SHELL?: string
  readonly VITE_MAKER_DOMAIN?: string
  readonly VITE_PUBLIC_WEB_ADDRESS?: string
  readonly VITE_DIAGNOSTIC_RECIPIENTS?: string
  readonly VITE_ERROR_REPORT_URL?: string
  readonly VITE_DUMP_URL?: string
  readonly VITE_ANALYTICS_ID?: string
  readonly VITE_ANALYTICS_URL?: string
}
