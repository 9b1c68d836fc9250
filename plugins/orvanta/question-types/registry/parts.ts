import type { ComponentType, ReactNode } from 'react'
import type { Question } from '#assessment/model/Question.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { Answer } from '../rules/Answer.ts'
import type { Fault } from '../rules/Fault.ts'
import type { StudentQuestion } from '../rules/StudentQuestion.ts'

export interface LessonProps {
  /** The assessment belongs to a lesson. */
  isLBA?: boolean
  /** The lesson's card that the question stands on. */
  cardData?: NewCard | null
}

/** What the header and the body of the open question get. The record is never changed in place. */
export interface BuilderProps extends LessonProps {
  questionData: Question
  faults: readonly Fault[]
  showFeedback: boolean
  isLocalApp?: boolean
  /** With the whole question. */
  onChange: (question: Question) => void
}

export interface HeaderProps extends BuilderProps {
  questionType: string
  onActivityTypeChange: (type: { id: string }) => void
}

export interface FooterProps {
  questionData?: Question
  showFeedback?: boolean
  feedbackEnabled?: boolean
  /** The owner's own controls for the question. */
  actions?: ReactNode
  /** Gives the entries of the menu. */
  renderAction?: () => ReactNode
  onAddPassage?: () => unknown
  onToggleFeedBack?: (change: { showFeedback: boolean }) => unknown
}

export interface ReadOnlyFlags {
  /** As on paper: with room for the answer, and in a student's order. Without `showAnswerKeys` nothing tells the key. */
  showAnswerable?: boolean
  showAnswerKeys?: boolean
  /** Only the correct options. */
  hideNonAnswerKeys?: boolean
  showAnswerPlaceholder?: boolean
}

export interface ReadOnlyProps extends ReadOnlyFlags, LessonProps {
  questionData: Question
}

/** What a teacher sees of a type. Where a body holds the question's text itself, there is none above it. */
export interface BuilderParts {
  BuilderHeader: ComponentType<HeaderProps>
  BuilderText: ComponentType<BuilderProps> | null
  BuilderBody: ComponentType<BuilderProps>
  BuilderFooter: ComponentType<FooterProps>
  ReadOnlyText: ComponentType<ReadOnlyProps> | null
  ReadOnlyBody: ComponentType<ReadOnlyProps>
}

/** What the holder of a learner body says about the answer and its place. */
export interface AnswerState extends LessonProps {
  /** Without it the answer is only shown. */
  allowAnswer?: boolean
  isPoll?: boolean
  /** Marks the chosen option as `isCorrect` or `isIncorrect` says. */
  showFeedback?: boolean
  isCorrect?: boolean
  isIncorrect?: boolean
  /** The verdict on each row or slot, by its id. */
  partVerdicts?: Record<string, string>
  sourceSystem?: string
  /** False shows the question without a place to answer. */
  renderOptions?: boolean
  /** Stands between the question and the answer. */
  aboveAnswer?: ReactNode
  /** Enter was pressed in a field of one line. */
  onEnter?: () => void
}

export interface LearnerProps extends AnswerState {
  questionData: StudentQuestion
  currentAnswer: Answer
  /** Told of every change at once, also while the answer is incomplete. */
  onAnswerChange: (answer: Answer) => void
}
