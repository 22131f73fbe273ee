import { get, type Operations } from '../operation'

export const configurationOperations = {
  fetchUserConfiguration: get('/Configuration/loggedUser', ({ data }) => data.userConfiguration),
  fetchMapConfiguration: get('/MapConfiguration/TMS', ({ origin }) => ({
    tmsUrl: `${origin}/simulator/tiles`,
    tilesets: ['streets'],
  })),
  /** Where the chat runs: nowhere. */
  fetchNodeConfiguration: get('/NodeConfiguration/host', () => ({})),
} satisfies Operations
