/*
 * Draws the player from its store: the header with the clock, the progress, messages, and the
 * question or the summary above the caller's buttons. `PlayerView` decides what is visible, and
 * `Question` translates the store's question, unsent answer and evaluation into props for the
 * question view. Input takes the opposite way, through `setAnswer` and `submitAnswer` back to the
 * store. Both are observers, so a change of the store fields they read is enough to draw them
 * again.
 */
import './player.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { DeliveredQuestion } from '#tenant-server/contract/assessmentEngine.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { LearnerQuestionView } from '../registry/LearnerQuestionView.tsx'
import type { AssessmentPlayerStore } from './AssessmentPlayerStore.ts'
import { AssessmentSummary } from './AssessmentSummary.tsx'
import { AnswerFeedback } from './feedback/AnswerFeedback.tsx'
import { LearnerAssessmentHeader } from './LearnerAssessmentHeader.tsx'
import { playerButtons } from './playerButtons.ts'
import { useBeginning } from './useBeginning.ts'

interface PlayerViewProps {
  store: AssessmentPlayerStore
  paused?: boolean
  learnerName?: string
  onExit: () => unknown
  /** What the last button is called, for the summary to name it. */
  finishText: string
  /** The buttons. */
  children: ReactNode
}

/** What all faces of the player show: the header, and the question or the summary. */
export const PlayerView = observer(function PlayerView({
  store,
  paused,
  learnerName,
  onExit,
  finishText,
  children,
}: PlayerViewProps) {
  // These reads have to stay inside the render, where the observer can track them.
  const { assessmentDetails, currentQuestion, clock, line, showSummary, failure } = store
  const { title, questionCount = 0 } = assessmentDetails
  const texts = lang.assessmentPlayer
  // A failure or a hold by the school stops the player. A lost connection doesn't: `line.isTrying`
  // only adds a warning, and the question stays visible.
  const isStopped = failure !== '' || line.isHeld
  // While stopped, the question is hidden but stays mounted, so its local state survives a pause,
  // whereas the buttons are removed. The key of `Question` mounts it afresh when the question's id
  // or `takenUp` changes. The progress needs a maximum above zero, hence 1 while the count is 0;
  // question 3 of 10 shows 3 of 10, and the summary shows 10 of 10.
  return (
    <div className="ov-player question-component-ctr assessment-mode-wrapper">
      <LearnerAssessmentHeader
        title={title ?? texts.title}
        learnerName={learnerName}
        remainingTime={store.ending ? null : clock.remainingTime}
        timerKey={clock.turn}
        paused={paused || isStopped || store.timeIsUp}
        onExitDidClick={onExit}
        onTimeout={store.timeOut}
      />
      <progress
        aria-label={texts.progress}
        max={questionCount || 1}
        value={showSummary ? questionCount : (currentQuestion.questionNumber ?? 0)}
      />
      {isStopped && (
        <div className="ov-player__message" role="alert">
          <span className={failure ? 'p-icon-exclamation' : 'p-icon-pause'} aria-hidden="true" />
          <h2>{failure || texts.errors.paused}</h2>
        </div>
      )}
      <div className="question-component-ctr-primary" hidden={isStopped}>
        {showSummary ? (
          <AssessmentSummary {...{ store, finishText }} />
        ) : (
          <Question key={`${currentQuestion.id}/${store.takenUp}`} store={store} />
        )}
      </div>
      {line.isTrying && (
        <p className="alert alert-warning" role="alert">
          <span className="p-icon-warning" aria-hidden="true" />
          {store.holdsAnswer() ? texts.answerWaits : texts.noConnection}
        </p>
      )}
      {!isStopped && (showSummary || currentQuestion.id) && (
        <div className="question-component-ctr-secondary">
          {currentQuestion.isSkipFinal && playerButtons(store).showSkip && (
            <p className="ov-player__hint ov-muted ov-small">{texts.skipIsFinal}</p>
          )}
          {children}
        </div>
      )}
    </div>
  )
})

/**
 * Shows the current question with its feedback. It distinguishes the answer that was graded from
 * one written since, because a verdict must not appear on the new one.
 */
const Question = observer(function Question({ store }: { store: AssessmentPlayerStore }) {
  const { currentQuestion, currentAnswer, evaluation, assessmentDetails, setting } = store
  const holder = useBeginning<HTMLDivElement>()
  // This return has to come after the hook above, as React needs the same hooks on each render.
  // Past this point the question has an id and is treated as fully delivered.
  if (!currentQuestion.id) return <LoadingSpinner />
  const question = currentQuestion as DeliveredQuestion
  // Marks belong to the answer that was graded, not to the one that is being written.
  const verdict = currentAnswer ? undefined : evaluation.verdict
  // A written answer counts as a change only while it can still be submitted. Once submitting is
  // over this is false, and the view gets undefined in place of the unsent answer.
  const isChanged = evaluation.showSubmit && currentAnswer !== undefined
  // Empty for an ungraded question or one without parts. For parts `a` and `b` the view gets an
  // object such as `{ a: 'CORRECT', b: 'INCORRECT' }`, but only together with a verdict.
  const parts = question.feedBack?.answerFeedBacks ?? []
  // Input is open only if submitting is allowed, nothing is loading and time remains. A partly
  // correct answer turns `showFeedback` on but sets neither `isCorrect` nor `isIncorrect`, so the
  // view learns the details from `partVerdicts`.
  return (
    <div
      ref={holder}
      tabIndex={-1}
      className={clsx('ov-player__question mod-no-focus', verdict && `mod-${verdict.toLowerCase()}`)}
    >
      {store.isReturned && evaluation.showSubmit && (
        <p className="alert alert-info">
          <span className="p-icon-info-circle" aria-hidden="true" />
          {lang.assessmentPlayer.levelNotReached}
        </p>
      )}
      <LearnerQuestionView
        // Without a retry it shows what the school has, whatever was written since.
        key={String(evaluation.showSubmit)}
        questionData={question}
        questionCount={assessmentDetails.questionCount}
        questionMode={CONSTANTS.QUESTION_SET_MODE.ASSESSMENT}
        mode={setting.mode}
        sourceSystem={setting.sourceSystem}
        currentAnswer={isChanged ? currentAnswer : undefined}
        inputEnabled={evaluation.showSubmit && !store.loading && !store.timeIsUp}
        showFeedback={verdict !== undefined}
        isCorrect={verdict === 'CORRECT'}
        isIncorrect={verdict === 'INCORRECT'}
        partVerdicts={
          verdict && Object.fromEntries(parts.map((part) => [part.activityId, part.activityResponseStatus]))
        }
        onAnswerChange={(isValid, { data }) => store.setAnswer(isValid, data)}
        onEnterDidPress={store.submitAnswer}
      />
      <AnswerFeedback question={question} evaluation={evaluation} isChanged={isChanged} />
    </div>
  )
})
