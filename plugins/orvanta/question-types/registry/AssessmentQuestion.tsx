/*
 * Draws one question for its teacher, from the parts that belong to its type. The mode picks
 * between an open form, whose parts report changes, and a still view, which can carry a button
 * over it that asks to open the question. No question is kept here: a change goes up through
 * `onChange` and shows once the owner passes the new record back. Unless the question is
 * protected, it is fitted to its type both before drawing and before reporting.
 */
import './questions.css'
import clsx from 'clsx'
import { memo, useMemo } from 'react'
import { QUESTION_VIEW_MODE } from '#assessment/model/Constants.ts'
import type { Question } from '#assessment/model/Question.ts'
import type { QuestionMeta } from '#assessment/model/QuestionTypes.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { fitToType } from '../rules/fitToType.ts'
import { hasFeedback } from '../rules/hasFeedback.ts'
import { validateQuestion } from '../rules/validateQuestion.ts'
import type { AnsweringProps } from './learner/LearnerQuestionBody.tsx'
import type { BuilderParts, FooterProps, ReadOnlyFlags, ReadOnlyProps } from './parts.ts'

export interface AssessmentQuestionProps
  extends ReadOnlyFlags,
    AnsweringProps,
    Pick<FooterProps, 'renderAction' | 'onAddPassage' | 'actions'> {
  /** The record is replaced, never changed in place. The number counts from 1. */
  question: { questionData: Question; questionNumber?: number }
  /** One of `QUESTION_VIEW_MODE`; read-only without it. */
  mode?: string
  /** Shows what is still missing, at the fields. */
  showFaults?: boolean
  isLocalApp?: boolean
  /** A press on the read-only question calls `onClick`. */
  allowToggleEdit?: boolean
  /**
   * Gets the whole changed record, already fitted to its type unless it is protected.
   */
  onChange?: (question: Question) => unknown
  /** With the type that the owner is to convert the question to. */
  onQuestionTypeChange?: (type: { id: string }) => unknown
  onClick?: () => unknown
}

interface ShellProps extends AssessmentQuestionProps {
  meta: QuestionMeta
  parts: BuilderParts
}

const CONTAINER = 'ov-assessment-question-container'

/** A question as its teacher sees it: open for editing, or read-only. */
export function AssessmentQuestion(props: ShellProps) {
  return props.mode === QUESTION_VIEW_MODE.EDIT ? <OpenQuestion {...props} /> : <ClosedQuestion {...props} />
}

/**
 * The header, text and body share one set of props, so they see the same fitted record, faults and
 * change handler. The footer reports only the fields it changes, which are laid over that record
 * here.
 */
function OpenQuestion({ meta, parts, question, showFaults, onChange, onQuestionTypeChange, ...props }: ShellProps) {
  const { BuilderHeader, BuilderText, BuilderBody, BuilderFooter } = parts
  const { isLBA, cardData, isLocalApp, actions, renderAction, onAddPassage } = props
  // Fitted again only when the record is another object. That is why a change made in place would
  // go on showing the old form.
  const questionData = useMemo(() => fitUnlessProtected(question.questionData), [question.questionData])
  // A `false` on the record itself wins, because `??` passes over only null and undefined.
  // Otherwise the feedback fields open when the owner asks for them or when feedback is already
  // written.
  const showFeedback = questionData.showFeedback ?? (props.showFeedback || hasFeedback(questionData))
  const handleChange = (changed: Question) => onChange?.(fitUnlessProtected(changed))
  // The fitted record is checked, not the one that came in, so the faults match the fields on the
  // screen.
  const faults = showFaults ? validateQuestion(questionData) : []
  const shared = { questionData, faults, showFeedback, isLBA, cardData, isLocalApp, onChange: handleChange }
  return (
    <div className={clsx(CONTAINER, meta.className, 'mod-edit')}>
      <div className={`${CONTAINER}__header-container`}>
        <QuestionNumber number={question.questionNumber} />
        <BuilderHeader
          {...shared}
          questionType={meta.id}
          onActivityTypeChange={(type) => onQuestionTypeChange?.(type)}
        />
      </div>
      <div className={`${CONTAINER}__body-container`}>
        {BuilderText && <BuilderText {...shared} />}
        <BuilderBody {...shared} />
      </div>
      <BuilderFooter
        questionData={questionData}
        showFeedback={showFeedback}
        feedbackEnabled={meta.feedbackEnabled}
        actions={actions}
        renderAction={renderAction}
        onAddPassage={onAddPassage}
        onToggleFeedBack={(change) => handleChange({ ...questionData, ...change })}
      />
    </div>
  )
}

function ClosedQuestion({ meta, parts, question, allowToggleEdit, onClick, ...props }: ShellProps) {
  const { questionData, questionNumber } = question
  const { showAnswerable, showAnswerKeys, hideNonAnswerKeys, showAnswerPlaceholder, isLBA, cardData } = props
  // Only these values go down. A callback made anew at each drawing would differ every time and
  // defeat the comparison of props in `StillBody`.
  const flags = { showAnswerable, showAnswerKeys, hideNonAnswerKeys, showAnswerPlaceholder, isLBA, cardData }
  return (
    <div className={clsx(CONTAINER, meta.className, 'mod-read-only')}>
      <QuestionNumber number={questionNumber} />
      <div className={`${CONTAINER}__body-container`}>
        <StillBody parts={parts} questionData={questionData} {...flags} />
      </div>
      {allowToggleEdit && (
        <button
          type="button"
          className="ovab-question-content__overlay"
          aria-label={stringFormat(lang.assessmentQuestion.editQuestion, questionNumber)}
          onClick={() => onClick?.()}
        >
          <span className="p-icon-edit" aria-hidden="true" />
        </button>
      )}
    </div>
  )
}

/** Typing in the open question doesn't draw the others again. */
const StillBody = memo(function StillBody({ parts, ...props }: ReadOnlyProps & { parts: BuilderParts }) {
  const { ReadOnlyText, ReadOnlyBody } = parts
  return (
    <>
      {ReadOnlyText && <ReadOnlyText {...props} />}
      <ReadOnlyBody {...props} />
    </>
  )
})

/**
 * Without a number there is nothing to draw. As counting starts at 1, a 0 is treated the same way.
 */
function QuestionNumber({ number }: { number?: number }) {
  return number ? <b className="ovab-question-content__question-number ov-num">{number}</b> : null
}

/** Of a protected question only the feedback may change. */
function fitUnlessProtected(question: Question): Question {
  // A protected record is passed on as the same object, so nothing that `fitToType` would alter in
  // it is altered.
  return question.isProtected ? question : fitToType(question)
}
