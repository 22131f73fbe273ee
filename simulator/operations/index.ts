import type { Operation } from '../operation'
import { approvalOperations } from './approvals'
import { configurationOperations } from './configuration'
import { driverOperations } from './driver'
import { locationOperations } from './locations'
import { messageOperations } from './messages'
import { orderOperations } from './orders'
import { queryOperations } from './queries'
import { routeOperations } from './route'
import { sessionOperations } from './session'
import { stopOperations } from './stops'
import { truckOperations } from './truck'

const OPERATIONS = {
  ...sessionOperations,
  ...configurationOperations,
  ...driverOperations,
  ...approvalOperations,
  ...routeOperations,
  ...stopOperations,
  ...orderOperations,
  ...truckOperations,
  ...locationOperations,
  ...messageOperations,
  ...queryOperations,
}

export type CallName = keyof typeof OPERATIONS

export const CALL_NAMES = Object.keys(OPERATIONS) as readonly CallName[]

/** Every request that the server understands, with the name of its call, in the order in which they are tried. */
export const requests: readonly { readonly call: CallName; readonly operation: Operation }[] =
  CALL_NAMES.flatMap(call => [OPERATIONS[call]].flat().map(operation => ({ call, operation })))
