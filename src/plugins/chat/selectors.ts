import type { RootState } from '../../app/modules'

export const isAvailable = ({ chat }: RootState) => chat.isAvailable
export const getNotificationCount = ({ chat }: RootState) => chat.notificationCount
