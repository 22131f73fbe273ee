import { createItemCheckingActions } from '../../route/itemChecking/itemChecking'

/** The driver checks what was loaded onto the truck. */
export const auditActions = createItemCheckingActions('audit')
