import { makeObservable, observableRef } from 'mobx'
import type { Card } from '#lesson/model/Lesson.ts'
import type { AssessmentSection } from '../../model/AssessmentSection.ts'
import type { Question } from '../../model/Question.ts'
import { isSavedId, newTempId } from '../../model/tempIds.ts'
import { getDefaultActivity } from '../../questions/getDefaultActivity.ts'
import type { AssessmentState } from './AssessmentState.ts'
import { observeFields } from './observeFields.ts'
import { QuestionListEntry } from './QuestionListEntry.ts'

/** One section in the builder. It is never without a question. */
export class SectionEntry {
  readonly nodeType = 'SECTION'
  /** Unlike the id, it outlasts the first save. */
  readonly key = newTempId()
  /** Its place in `assessmentSchema`. */
  readonly record: AssessmentSection
  readonly assessment: AssessmentState
  /** The lesson's card that it belongs to. */
  cardData: Card | undefined
  questions: readonly QuestionListEntry[] = []
  expanded = true

  constructor(section: AssessmentSection, assessment: AssessmentState, card?: Card) {
    this.record = observeFields(section)
    this.assessment = assessment
    this.cardData = card
    this.setQuestions(this.toEntries(section.activities ?? []))
    makeObservable(this, { questions: observableRef, expanded: observableRef, cardData: observableRef })
  }

  get id(): string {
    return this.record.id
  }

  get questionCount(): number {
    return this.record.activities.length
  }

  toEntries(questions: readonly Question[]): QuestionListEntry[] {
    return questions.map((question) => new QuestionListEntry(question, this))
  }

  /** These are its questions from now on. When there are none, an untouched one stands there. */
  setQuestions(entries: readonly QuestionListEntry[]): void {
    const shown = entries.filter((entry) => entry.isCurrent || !entry.isUntouched)
    this.questions = shown.length > 0 ? shown : [entries[0] ?? new QuestionListEntry(getDefaultActivity(), this, true)]
    for (const [sortSeq, entry] of this.questions.entries()) {
      entry.section = this
      Object.assign(entry.record, { sortSeq, assessmentSectionId: this.id })
    }
    this.record.activities = this.questions.filter((entry) => !entry.isUntouched).map(({ record }) => record)
  }

  /** Takes its questions as they are stored. Those that nobody has changed stay as they are here, and so do new ones. */
  follow(stored: readonly Question[], known = this.questions): void {
    const entries = new Map(known.map((entry) => [entry.id, entry]))
    const followed = stored.map((question) => {
      const entry = entries.get(question.id)
      const isSame = entry?.record.lastUpdatedOn === question.lastUpdatedOn
      return entry && isSame ? entry : new QuestionListEntry(question, this)
    })
    this.setQuestions([...followed, ...this.questions.filter(({ id }) => !isSavedId(id))])
  }

  /** Without a question to follow, they come first. */
  insertAfter(before: QuestionListEntry | undefined, entries: readonly QuestionListEntry[]): void {
    this.setQuestions(this.questions.toSpliced(before ? this.questions.indexOf(before) + 1 : 0, 0, ...entries))
  }

  remove(entry: QuestionListEntry): void {
    this.setQuestions(this.questions.filter((other) => other !== entry))
  }
}
