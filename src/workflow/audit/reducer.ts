import { createItemCheckingReducer, withoutRows } from '../../fragments/itemChecking'
import { auditActions } from './actions'

export const reducer = createItemCheckingReducer(auditActions)

export const toStored = withoutRows
