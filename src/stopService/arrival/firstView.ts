import { SELECT_STOP } from '../../route/actions'
import { getSelectedStopSignatureById } from '../../route/selectors'
import type { Now } from '../../store/state'
import { every, type Routine } from '../../store/watch'
import { setStopArrivalDetailsView } from '../../ui/actions'

/** Another stop shows its first view; one that is signed for, that with the signature. */
export const firstViewRoutine = [
  every(
    SELECT_STOP,
    () =>
      ({ state }: Now) =>
        getSelectedStopSignatureById(state) ? undefined : setStopArrivalDetailsView(0),
  ),
] satisfies Routine
