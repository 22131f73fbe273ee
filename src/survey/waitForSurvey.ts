import { QUEUE_DELAY_TO_WAIT_FOR_SURVEY_INTERVAL_MS } from '../calls/queue/constants'
import { read, until, wait } from '../store/effects'
import type { RootState } from '../store/state'
import { getNavigationStackComponents } from '../ui/selectors'
import type { ALL_SURVEY_TYPES } from './constants'
import { getSurveyTriggers } from './selectors'

/** The questions that belong to an event come up by themselves. Waits until the driver is done with them. */
export function* waitForSurvey(trigger: (typeof ALL_SURVEY_TYPES)[number]) {
  if (!(yield* read(getSurveyTriggers)).includes(trigger)) return
  yield* wait(QUEUE_DELAY_TO_WAIT_FOR_SURVEY_INTERVAL_MS)
  yield* until((state: RootState) => !getNavigationStackComponents(state).includes('SurveyPage'))
}
