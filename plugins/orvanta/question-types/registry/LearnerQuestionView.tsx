import clsx from 'clsx'
import type { ReactNode } from 'react'
import type { Passage } from '#assessment/model/Question.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type Answer, type PartAnswer, readAnswer } from '../rules/Answer.ts'
import { isSendable } from '../rules/isSendable.ts'
import type { StudentQuestion } from '../rules/StudentQuestion.ts'
import { ActivityResponseView } from './ActivityResponseView.ts'
import { type AnsweringProps, LearnerQuestionBody } from './learner/LearnerQuestionBody.tsx'
import { PassageView } from './learner/PassageView.tsx'
import { studentCopyOf } from './learner/studentCopyOf.ts'
import { QUESTION_PLAYER_CONSTANTS } from './QUESTION_PLAYER_CONSTANTS.ts'

/** The graded response, as far as it holds the student's own answer. */
export interface FeedBack extends Answer {
  answerFeedBacks?: PartAnswer[]
}

export interface LearnerQuestionViewProps
  extends Omit<AnsweringProps, 'allowAnswer' | 'isPoll' | 'aboveAnswer' | 'onEnter'> {
  /** The student's copy, or a full question to make one from. */
  questionData: StudentQuestion & { questionNumber?: number; feedBack?: FeedBack | null }
  /** "Poll" or "Assessment". */
  questionMode?: string
  /** In any mode but the interactive one nothing can be answered. */
  mode?: string
  inputEnabled?: boolean
  questionNumber?: number
  questionCount?: number
  passage?: Passage | null
  /** Left out, the view opens and closes the passage by itself. */
  showPassage?: boolean
  feedbackMsg?: string
  /** Stands in for `feedbackMsg`. */
  overrideMsg?: string
  wrapperCls?: string
  /** Stand between the question and the answer. */
  children?: ReactNode
  /** After each change that leaves an answer which can be sent. */
  onResponseSet?: () => unknown
  onResponseClear?: () => unknown
  onEnterDidPress?: () => unknown
  onPassageDidClick?: () => unknown
}

type Props = LearnerQuestionViewProps

interface State {
  questionId: string
  answer: Answer
}

/** One question for a student. It keeps the answer, beginning with `currentAnswer` or with the graded one. */
export class LearnerQuestionView extends ActivityResponseView<Props, State> {
  override state = beginning(this.props)
  private isSent = false

  static getDerivedStateFromProps(props: Props, { questionId }: State): State | null {
    return props.questionData.id === questionId ? null : beginning(props)
  }

  override componentDidMount(): void {
    this.begin()
  }

  override componentDidUpdate({ questionData }: Props): void {
    if (questionData.id !== this.props.questionData.id) this.begin()
  }

  /** Enter sends nothing more until the answer is changed. */
  disableSubmit(): void {
    this.isSent = true
  }

  clearAnswer(): void {
    this.handleAnswerChange(false, { data: {} })
  }

  /** Shows the answer that was graded. */
  updateActivity(feedBack: FeedBack): void {
    this.setState({ answer: answerOf(feedBack) })
  }

  /** An answer that was kept can be sent as it is; one that was graded has been sent. */
  private begin(): void {
    const { questionData, currentAnswer, onResponseSet } = this.props
    const data = readAnswer(currentAnswer)
    const isValid = Boolean(currentAnswer) && isSendable(studentCopyOf(questionData), data)
    this.startTime = Date.now()
    this.isSent = false
    this.response = isValid ? { data } : {}
    if (isValid) onResponseSet?.()
  }

  private readonly handleAnswerChange = (isValid: boolean, { data }: { data: Answer }): void => {
    const { onAnswerChange, onResponseSet, onResponseClear } = this.props
    this.response = isValid ? { data } : {}
    this.isSent = false
    this.setState({ answer: data })
    onAnswerChange?.(isValid, { data })
    if (isValid) onResponseSet?.()
    else onResponseClear?.()
  }

  private readonly handleEnter = (): void => {
    if (this.response.data && !this.isSent) this.props.onEnterDidPress?.()
  }

  override render(): ReactNode {
    const { questionData, questionMode, inputEnabled = true, showPassage, children, ...props } = this.props
    const { interactive } = QUESTION_PLAYER_CONSTANTS.MODES
    const { mode = interactive, questionNumber = questionData.questionNumber, questionCount } = props
    const passage = props.passage ?? questionData.passage
    const message = props.overrideMsg || props.feedbackMsg
    const typeId = questionData.activityType?.id
    const { number, numberOf } = lang.assessmentQuestion
    return (
      <div className={clsx('ov-learner-question', props.wrapperCls)}>
        {Boolean(questionNumber) && (
          <p className="ov-learner-question__number ov-num">
            {stringFormat(questionCount ? numberOf : number, questionNumber, questionCount)}
          </p>
        )}
        {passage?.id && <PassageView passage={passage} isOpen={showPassage} onToggle={props.onPassageDidClick} />}
        <LearnerQuestionBody
          {...props}
          key={questionData.id}
          typeId={typeId === QUESTION_TYPES.WORD_SEED.id ? QUESTION_TYPES.SHORT_TEXT.id : typeId}
          questionData={questionData}
          currentAnswer={this.state.answer}
          allowAnswer={inputEnabled && mode === interactive}
          isPoll={questionMode === CONSTANTS.QUESTION_SET_MODE.POLL}
          aboveAnswer={children}
          onAnswerChange={this.handleAnswerChange}
          onEnter={this.handleEnter}
        />
        <p className="ov-learner-question__message" role="status">
          {message}
        </p>
      </div>
    )
  }
}

function beginning({ questionData: { id, feedBack }, currentAnswer }: Props): State {
  return { questionId: id, answer: currentAnswer ? readAnswer(currentAnswer) : answerOf(feedBack) }
}

function answerOf(feedBack?: FeedBack | null): Answer {
  const { answer, optionAnswers, jsonAnswer, answerFeedBacks, answers = answerFeedBacks } = feedBack ?? {}
  const parts = answers?.map((part) => ({
    activityId: part.activityId,
    answer: part.answer,
    optionAnswers: part.optionAnswers,
  }))
  return { answer, optionAnswers, jsonAnswer, answers: parts }
}
