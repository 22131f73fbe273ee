import type { Moment } from './sendable'

/** All that the app knows. Each module adds its branch beside its reducer. */
// biome-ignore lint/suspicious/noEmptyInterface: the modules fill it.
export interface RootState {}

/** What a function knows that makes actions: the state, and the time of the tap. */
export type Now = Moment<RootState>
