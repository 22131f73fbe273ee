import type { RootState } from '../../store/state'

export const isAvailable = ({ chat }: RootState) => chat.isAvailable
export const getNotificationCount = ({ chat }: RootState) => chat.notificationCount
