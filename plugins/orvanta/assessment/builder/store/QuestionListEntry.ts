import { computed, makeObservable, observableRef } from 'mobx'
import { maxPoints } from '#question-types/rules/maxPoints.ts'
import { validateQuestion } from '#question-types/rules/validateQuestion.ts'
import type { Question } from '../../model/Question.ts'
import { findQuestionMeta, Unsupported } from '../../model/QuestionTypes.ts'
import { isSavedId, newTempId } from '../../model/tempIds.ts'
import type { Conversion } from '../../questions/beforeConversion.ts'
import { observeFields, replaceFields } from './observeFields.ts'
import type { SectionEntry } from './SectionEntry.ts'

/** One question in the builder. Each is observed by itself, so that typing costs the same in any assessment. */
export class QuestionListEntry {
  readonly nodeType = 'QUESTION'
  /** Unlike the id, it outlasts the first save. */
  readonly key = newTempId()
  /** Its place in `assessmentSchema`. */
  readonly record: Question
  section: SectionEntry
  /** It is new, and isn't stored or counted unless somebody works on it. */
  isUntouched: boolean
  /** Since its last save. A question that was never touched may stay unfinished. */
  isEdited = false
  showFaults = false
  /** The page is to scroll to it. */
  isWanted = false
  /** What it held as each of the types that it has had since the page was opened. */
  readonly formerly = new Map<string, Question>()
  /** Its last change of type. */
  conversion: Conversion | undefined = undefined
  /** Counts its changes: what differs after a save was typed meanwhile. */
  changes = 0
  /** How many of them have gone out. Whether they have arrived, the page may never hear. */
  sentChanges = 0

  constructor(question: Question, section: SectionEntry, isUntouched = false) {
    this.record = observeFields(question)
    this.section = section
    this.isUntouched = isUntouched
    makeObservable(this, {
      section: observableRef,
      isEdited: observableRef,
      showFaults: observableRef,
      isWanted: observableRef,
      isUntouched: observableRef,
      sentChanges: observableRef,
      questionData: computed,
      questionNumber: computed,
      isCurrent: computed,
      points: computed,
    })
  }

  get id(): string {
    return this.record.id
  }

  /** A plain copy, which is another one after each change. */
  get questionData(): Question {
    const { id: assessmentSectionId, assessment } = this.section
    return { ...this.record, assessmentId: assessment.assessmentSchema.id, assessmentSectionId }
  }

  /** From 1, within its section. */
  get questionNumber(): number {
    return this.section.questions.indexOf(this) + 1
  }

  get questionType(): string | undefined {
    return this.record.activityType?.id
  }

  get icon(): string {
    return (findQuestionMeta(this.questionType) ?? Unsupported).icon
  }

  get points(): number {
    return this.isUntouched ? 0 : maxPoints(this.record)
  }

  get isCurrent(): boolean {
    return this.section.assessment.currentQuestion === this
  }

  get isValid(): boolean {
    if (this.isUntouched || (isSavedId(this.id) && !this.isEdited)) return true
    return validateQuestion(this.questionData).length === 0
  }

  /** Takes other content. Its place is its section's to say, and what had its earlier id still finds it. */
  replace(question: Question): void {
    const { sortSeq, assessmentSectionId, assessmentId } = this.record
    const draftId = question.draftId ?? this.record.draftId
    replaceFields(this.record, { ...question, draftId, sortSeq, assessmentSectionId, assessmentId })
  }
}
