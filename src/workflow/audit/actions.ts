import { createItemCheckingActions } from '../../fragments/itemChecking'

/** The driver checks what was loaded onto the truck. */
export const auditActions = createItemCheckingActions('audit')
