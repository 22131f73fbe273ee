import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { icons } from '../../frame/icons'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { bind } from '../../store/bind'
import { finishOnBoardPage, onBoardPopupActions } from '../../ui/actions'
import { getCurrentOnBoardSwipeIndex } from '../../ui/selectors'
import { cards } from './cards'
import { OnBoardingCards } from './OnBoardingCards'

const SubmitIcon = icons['vl-onboarding-submit']

/** The tour: a few cards about the app's screens. */
export const OnBoardingPage = bind(
  { currentIndex: getCurrentOnBoardSwipeIndex },
  { showLeavePopupAction: onBoardPopupActions.showPopUp, finishOnBoardPageAction: finishOnBoardPage },
)(({ currentIndex, showLeavePopupAction, finishOnBoardPageAction }) => {
  const { formatMessage } = useIntl()
  const isLastCard = currentIndex === cards.length - 1
  return (
    <PageWithToolbars
      title="Velmora Driver"
      bottomBarItemsRight={
        <ActionButton
          id="saveOnBoarding"
          label={formatMessage({ id: 'driver.onboarding.submit' })}
          icon={<SubmitIcon />}
          action={() => (isLastCard ? finishOnBoardPageAction() : showLeavePopupAction())}
        />
      }
    >
      <OnBoardingCards />
    </PageWithToolbars>
  )
})
