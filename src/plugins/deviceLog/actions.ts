import { createRequestActionSet } from '../../store/requestActionSet'

const answers = <Args>(name: string) => createRequestActionSet<Args>('deviceLog', name)

export const REGISTER_NUMBER_VERSION_AND_APP_START = answers<string>('REGISTER_NUMBER_VERSION_AND_APP_START')
export const START_PERIODIC_LOG = answers<object>('START_PERIODIC_LOG')
export const START_QUEUE_LOG = answers<string>('START_QUEUE_LOG')
