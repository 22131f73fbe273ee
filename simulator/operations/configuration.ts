import { get, type Operations } from '../operation'

export const configurationOperations = {
  fetchUserConfiguration: get('/Configuration/loggedUser', ({ data }) => data.userConfiguration),
  fetchMapConfiguration: get('/MapConfiguration/TMS', ({ origin }) => ({
    tmsUrl: `${origin}/simulator/tiles`,
    tilesets: ['streets'],
  })),
  fetchNodeConfiguration: get('/NodeConfiguration/host', ({ data }) => data.nodeConfiguration),
} satisfies Operations
