import { createSelector } from 'reselect'
import { BottomMenuPlace } from '../frame/BottomMenuPlace'
import { Failure } from '../frame/BrokenPage'
import { ErrorBoundary } from '../frame/ErrorBoundary'
import { Navigator } from '../frame/Navigator'
import { Notices } from '../frame/Notices'
import { canShowDialogs } from '../frame/selectors'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'
import { dialogs } from './dialogs'
import { BottomMenu } from './menus/BottomMenu'
import { SideMenu } from './menus/SideMenu'
import { pageRegistry } from './pageRegistry'

const bottomMenu = <BottomMenu />

/** The whole screen. */
export const Root = () => (
  <>
    <ErrorBoundary renderFallback={retry => <Failure onRetry={retry} />}>
      <BottomMenuPlace value={bottomMenu}>
        <Navigator pages={pageRegistry} />
      </BottomMenuPlace>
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
const getShownDialogs = (state: RootState) => (canShowDialogs(state) ? getOpenDialogs(state) : NONE)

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
