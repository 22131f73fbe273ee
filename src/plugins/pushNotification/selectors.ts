import type { RootState } from '../../app/modules'

export const getLastSequence = ({ pushNotification }: RootState) => pushNotification.lastSequence
export const getPushKey = ({ pushNotification }: RootState) => pushNotification.pushKey
