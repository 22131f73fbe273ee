import { createItemCheckingReducer, withoutRows } from '../../route/itemChecking/itemChecking'
import { auditActions } from './actions'

export const reducer = createItemCheckingReducer(auditActions)

export const toStored = withoutRows

declare module '../../store/state' {
  interface RootState {
    readonly audit: ReturnType<typeof reducer>
  }
}
