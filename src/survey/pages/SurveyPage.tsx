/*
 * Shows the current question of the open survey with the buttons to go back, go on, end a loop or
 * leave. Everything shown comes from the store through selectors, and each button or field change
 * sends an action. The page itself never works out the next question: it redraws when the store
 * has moved on. Which buttons appear and which are disabled depends on the question's flags and on
 * the current answer.
 */
import IconArrowLeft from '@tabler/icons-react/icons/IconArrowLeft'
import IconArrowRight from '@tabler/icons-react/icons/IconArrowRight'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconDoorExit from '@tabler/icons-react/icons/IconDoorExit'
import IconPlayerTrackNext from '@tabler/icons-react/icons/IconPlayerTrackNext'
import { useIntl } from 'react-intl'
import { requestPluginCall } from '../../calls/phone/actions'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { QRCODE, QRCODE_SCAN_FUNCTION } from '../../platform/phone/calls'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import {
  answerQuestion,
  changeAnswerValue,
  endLoop,
  previousQuestion,
  READ_QUESTION_QR_CODE,
  skipQuestion,
} from '../actions'
import { isGiven, isMoreThanNo } from '../engine'
import { takeQuestionPicture } from '../pictures'
import {
  getCurrentValue,
  getParentQuestionAnswer,
  getQuestionNumber,
  getQuestionToShow,
  hasMandatoryQuestionOnCurrentSurvey,
  isFirstQuestion,
  isLastQuestion,
} from '../selectors'
import { leaveSurvey, submitSurvey } from '../submitSurvey'
import { QuestionView } from './QuestionView'

/** What follows depends on the answer: so it's asked once the answer is there. */
const nextAction =
  (): Sendable =>
  ({ state }) => {
    // On the last question `submitSurvey` takes the place of `answerQuestion`, so this has to be
    // checked first.
    if (isLastQuestion(state)) return submitSurvey
    // False is a given answer and is kept. An empty text or list goes to `skipQuestion`, whose
    // step is stored without a value.
    return isGiven(getCurrentValue(state)) ? answerQuestion() : skipQuestion()
  }
/** The last answer to a question that's asked again and again may be the last of all. */
const breakLoop = (): Sendable => [
  endLoop(),
  ({ state }) => (isLastQuestion(state) ? submitSurvey : undefined),
]

/** A second tap must not pass over the next question, but who answers quickly needn't wait. */
const ANSWER_DEBOUNCE_MS = 400

export const SurveyPage = bind(
  {
    question: getQuestionToShow,
    number: getQuestionNumber,
    value: getCurrentValue,
    parentAnswer: getParentQuestionAnswer,
    isFirst: isFirstQuestion,
    isLast: isLastQuestion,
    isBound: hasMandatoryQuestionOnCurrentSurvey,
  },
  {
    changeAnswerValue,
    previousQuestion,
    nextAction,
    breakLoop,
    // The entries here are functions that return what is to be sent, so a ready-made sendable is
    // wrapped in one.
    leave: () => leaveSurvey,
    // The scanned code doesn't come back to this call; it arrives in the store under
    // `READ_QUESTION_QR_CODE`.
    scan: (prompt: string) =>
      requestPluginCall(QRCODE, QRCODE_SCAN_FUNCTION, { prompt }, READ_QUESTION_QR_CODE),
    takePicture: () => takeQuestionPicture,
  },
)(({ question, number, value, parentAnswer, isFirst, isLast, isBound, ...does }) => {
  // Hooks must run on every render, so this stays above the early return.
  const { formatMessage } = useIntl()
  if (!question)
    return <PageWithToolbars title={formatMessage({ id: 'general.survey' })}>{null}</PageWithToolbars>
  const { mandatory, loopQuestion, defaultAnswer } = question
  // A loop normally ends when Next is tapped on an empty answer. That way is blocked if the
  // question is mandatory, because Next is then disabled, and it is awkward with a default, which
  // fills the field anew each round; those cases get a button. With a default alone it is there
  // from the start; a mandatory question needs an answer beyond "no" first.
  const canEndLoop = loopQuestion && (defaultAnswer || mandatory) && (!mandatory || isMoreThanNo(value))
  // The key on `QuestionView` joins id and number because a repeated question keeps its id. When
  // either part changes, the view is mounted afresh and lines drawn for one question don't show up
  // on the next.
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'general.survey' })}
      bottomBarItemsLeft={
        <ActionButton
          id="previousQuestion"
          variant="flat"
          label={formatMessage({ id: 'driver.previous' })}
          icon={<IconArrowLeft />}
          isDisabled={isFirst}
          action={does.previousQuestion}
        />
      }
      bottomBarItemsCenter={
        canEndLoop ? (
          <ActionButton
            id="endLoop"
            variant="flat"
            label={formatMessage({ id: 'driver.break.loop' })}
            icon={<IconPlayerTrackNext />}
            action={does.breakLoop}
          />
        ) : (
          !isBound && (
            <ActionButton
              id="leaveSurvey"
              variant="flat"
              label={formatMessage({ id: 'driver.cancel.survey' })}
              icon={<IconDoorExit />}
              action={does.leave}
            />
          )
        )
      }
      bottomBarItemsRight={
        <ActionButton
          id="nextQuestion"
          label={formatMessage({ id: isLast ? 'driver.submit' : 'driver.next' })}
          icon={isLast ? <IconCheck /> : <IconArrowRight />}
          isDisabled={Boolean(mandatory) && !isMoreThanNo(value)}
          explain="loader.validation.required"
          debounceMs={ANSWER_DEBOUNCE_MS}
          action={does.nextAction}
        />
      }
    >
      <QuestionView
        key={`${question.id}-${number}`}
        question={question}
        value={value}
        parentAnswer={parentAnswer}
        onChange={does.changeAnswerValue}
        onScan={does.scan}
        onTakePicture={does.takePicture}
      />
    </PageWithToolbars>
  )
})
