import type { Now } from '../app/modules'
import { setStopArrivalDetailsView } from '../app/ui/actions'
import { SELECT_STOP } from '../route/actions'
import { getSelectedStopSignatureById } from '../route/selectors'
import { every, type Routine } from '../store/watch'

/** Another stop shows its first view; one that is signed for, that with the signature. */
export const firstViewRoutine = [
  every(
    SELECT_STOP,
    () =>
      ({ state }: Now) =>
        getSelectedStopSignatureById(state) ? undefined : setStopArrivalDetailsView(0),
  ),
] satisfies Routine
