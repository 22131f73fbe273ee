import { useRef } from 'react'
import { useIntl } from 'react-intl'
import { Card } from '../../kit/Card'
import { Carousel } from '../../kit/Carousel'
import { findScroller } from '../../kit/Scroller'
import { bind } from '../../store/bind'
import { onBoardPopupActions, setCurrentOnBoardSwipeIndex } from '../../ui/actions'
import { getCurrentOnBoardSwipeIndex } from '../../ui/selectors'
import { cards } from './cards'

export const OnBoardingCards = bind(
  { currentIndex: getCurrentOnBoardSwipeIndex },
  {
    setCurrentOnBoardSwipeIndexAction: setCurrentOnBoardSwipeIndex,
    showLeavePopupAction: onBoardPopupActions.showPopUp,
  },
)(({ currentIndex, setCurrentOnBoardSwipeIndexAction, showLeavePopupAction }) => {
  const { formatMessage } = useIntl()
  const carousel = useRef<HTMLDivElement>(null)
  const showCard = (index: number) => {
    // Each is read from its top.
    findScroller(carousel.current)?.scrollTo({ top: 0 })
    setCurrentOnBoardSwipeIndexAction(index)
  }

  const renderCard = (index: number) => {
    const card = cards[index]
    if (!card) return null
    const { title, Banner, Content } = card
    return (
      <Card
        title={formatMessage({ id: title })}
        aside={formatMessage(
          { id: 'onboard.card.counter' },
          { valueActual: index + 1, valueTotal: cards.length },
        )}
        banner={Banner && <Banner />}
        exit={{
          label: formatMessage({ id: 'onboard.popup.negative.button' }),
          onTap: showLeavePopupAction,
        }}
      >
        <Content />
      </Card>
    )
  }
  return (
    <div ref={carousel}>
      <Carousel count={cards.length} index={currentIndex} onSwiped={showCard} renderSlide={renderCard} />
    </div>
  )
})
