import type { ApiCallName } from '../callNames'
import type { Answer } from '../http'
import type { Server } from '../operation'
import { approvalOperations } from './approval'
import { assignmentOperations } from './assignments'
import { configurationOperations } from './configuration'
import { documentOperations } from './documents'
import { driverOperations } from './driver'
import { hoursOfServiceOperations } from './hoursOfService'
import { locationOperations } from './locations'
import { notificationOperations } from './notifications'
import { orderOperations } from './orders'
import { photoOperations } from './photos'
import { routeOperations } from './route'
import { routeLifeCycleOperations } from './routeLifeCycle'
import { routeViewOperations } from './routeViews'
import { sessionOperations } from './session'
import { stockOperations } from './stock'
import { stopOperations } from './stops'
import { surveyOperations } from './surveys'

/** Everything that the app asks of the server, by call name. */
export const operations = {
  ...approvalOperations,
  ...assignmentOperations,
  ...configurationOperations,
  ...documentOperations,
  ...driverOperations,
  ...hoursOfServiceOperations,
  ...locationOperations,
  ...notificationOperations,
  ...orderOperations,
  ...photoOperations,
  ...routeOperations,
  ...routeLifeCycleOperations,
  ...routeViewOperations,
  ...sessionOperations,
  ...stockOperations,
  ...stopOperations,
  ...surveyOperations,
} satisfies { readonly [Name in ApiCallName]: (server: Server, args: never) => Promise<Answer> }

export type Operations = typeof operations
