/*
 * Gives the notice on screen, or undefined when there is none.
 */
import type { RootState } from '../../store/state'

export const getNotification = ({ notification }: RootState) => notification.notice
