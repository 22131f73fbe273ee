/** All that the app knows. Each module adds its branch beside its reducer. */
// biome-ignore lint/suspicious/noEmptyInterface: the modules fill it.
export interface RootState {}

/** What is known at the moment in which something is sent. */
export interface Moment<State> {
  readonly state: State
  /** The time as it's sent to the server and kept in records: ISO 8601 in UTC with milliseconds. */
  readonly now: string
}

/** What a function knows that makes actions: the state, and the time of the tap. */
export type Now = Moment<RootState>
