import { until } from '../store/effects'
import type { RootState } from '../store/state'
import { hasOpenSurvey } from './selectors'

/** An event opens its survey at once. Waits until the driver is done with it. */
export const waitForSurvey = () => until((state: RootState) => !hasOpenSurvey(state))
