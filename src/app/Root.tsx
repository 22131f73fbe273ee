import { createSelector } from 'reselect'
import { bind } from '../store/bind'
import { dialogs } from './dialogs'
import { Failure } from './frame/BrokenPage'
import { ErrorBoundary } from './frame/ErrorBoundary'
import { Navigator } from './frame/Navigator'
import { Notices } from './frame/Notices'
import { SideMenu } from './frame/SideMenu'
import type { RootState } from './modules'
import { NOTIFICATION_TYPE_ERROR, notice } from './notification/actions'
import { pageRegistry } from './pageRegistry'
import { canShowDialogs } from './ui/frameSelectors'
import { isOnPage } from './ui/selectors'

/** The whole screen. */
export const Root = () => (
  <>
    <ErrorBoundary renderFallback={retry => <Failure onRetry={retry} />}>
      <Navigator pages={pageRegistry} />
    </ErrorBoundary>
    <SideMenu />
    <ErrorBoundary>
      <Dialogs />
    </ErrorBoundary>
    <ErrorBoundary>
      <Notices />
    </ErrorBoundary>
  </>
)

const NONE: readonly boolean[] = []
const getOpenDialogs = createSelector(
  dialogs.map(([isOpen]) => isOpen),
  (...isOpen): readonly boolean[] => isOpen,
)
/** They wait while the driver logs in or answers a survey. */
const getShownDialogs = (state: RootState) =>
  canShowDialogs(state) && !isOnPage(state, 'SurveyPage') ? getOpenDialogs(state) : NONE

const Dialogs = bind(
  { isShown: getShownDialogs },
  { tellOfFailure: () => notice('error.id.unknown', NOTIFICATION_TYPE_ERROR) },
)(({ isShown, tellOfFailure }) =>
  dialogs.map(
    ([, Dialog], place) =>
      isShown[place] && (
        // biome-ignore lint/suspicious/noArrayIndexKey: a dialog never changes its place
        <ErrorBoundary key={place} onFailed={tellOfFailure}>
          <Dialog />
        </ErrorBoundary>
      ),
  ),
)
