import type { RootState } from '../modules'
import type { DumpOrigin } from './dump'

/** By what error reports can be found again. */
export const getReportTags = (_state: RootState): DumpOrigin & Readonly<Record<string, unknown>> => ({})
