/*
 * Picks the notice out of the notification branch of the state.
 */
import type { RootState } from '../modules'

export const getNotification = ({ notification }: RootState) => notification.notice
