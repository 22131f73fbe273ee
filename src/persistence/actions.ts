import { type ActionType, action } from '../store/action'
import type { StoredRecord } from './record'

/** The stored state has been read; the reducers get it before any routine hears of it. */
export const LOAD = 'storage/LOAD' as ActionType<StoredRecord>
export const load = action(LOAD)

/** What had changed has been written. */
export const SAVE = 'storage/SAVE' as ActionType
export const save = action(SAVE)
