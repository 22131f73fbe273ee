import { LOAD } from '../../persistence/actions'
import { LOGIN } from '../../session/security/actions'
import { hasValidSession } from '../../session/security/selectors'
import type { Now } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { createId } from '../../util/id'
import { API_CALL_REQUESTED, NETWORK_ON, SERVER_ON } from '../connectivity/actions'
import { isConnected } from '../connectivity/selectors'
import { RESUME_APP } from '../phone/actions'
import { PROCESS_QUEUE } from '../queue/actions'

/** Asks again for all that is needed and hasn't come. */
export const askForNeeded = ({ state }: Now) =>
  hasValidSession(state) && isConnected(state)
    ? Object.values(state.neededCalls)
        .filter(({ isUnderWay }) => !isUnderWay)
        .map(({ isUnderWay: _, ...call }) => ({
          type: API_CALL_REQUESTED,
          payload: {
            ...call,
            id: createId(),
            args: { ...call.args, isRepeated: true, ignoreLoadingFeedback: true },
          },
        }))
    : []

export const neededCallsRoutine = [
  // A server that has just taken what the driver did may have been ill before.
  latest(
    [LOAD, NETWORK_ON, SERVER_ON, LOGIN.SUCCEEDED, RESUME_APP, PROCESS_QUEUE.SUCCEEDED],
    () => askForNeeded,
  ),
] satisfies Routine
