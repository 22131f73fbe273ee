import type { RootState } from '../../store/state'

export const getLastSequence = ({ pushNotification }: RootState) => pushNotification.lastSequence
export const getPushKey = ({ pushNotification }: RootState) => pushNotification.pushKey
