import { action, computed, makeObservable, observableRef } from 'mobx'
import type { Card } from '#lesson/model/Lesson.ts'
import type { Assessment } from '../../model/Assessment.ts'
import { observeFields, replaceFields } from './observeFields.ts'
import type { QuestionListEntry } from './QuestionListEntry.ts'
import { SectionEntry } from './SectionEntry.ts'

export type AssessmentMapNode = SectionEntry | QuestionListEntry

/** The assessment as it stands on the page, and the question that is open. It sends nothing. */
export class AssessmentState {
  /** The desktop shell reads it, and writes it into the assessment's file. */
  assessmentSchema: Assessment = { id: '', assessmentSections: [] }
  sections: readonly SectionEntry[] = []
  currentQuestion: QuestionListEntry | undefined = undefined

  constructor() {
    makeObservable(this, {
      assessmentSchema: observableRef,
      sections: observableRef,
      currentQuestion: observableRef,
      questionList: computed,
      totalPoints: computed,
      show: action,
      follow: action,
      setCurrentQuestion: action,
      open: action,
      reveal: action,
      revealed: action,
      toggleSection: action,
    })
  }

  get questionList(): QuestionListEntry[] {
    return this.sections.flatMap(({ questions }) => questions)
  }

  get questionCount(): number {
    return this.sections.reduce((sum, { questionCount }) => sum + questionCount, 0)
  }

  get currentSection(): SectionEntry | undefined {
    return this.currentQuestion?.section
  }

  get totalPoints(): number {
    return this.questionList.reduce((sum, { points }) => sum + points, 0)
  }

  /** Starts with this assessment, at its first question. */
  show(assessment: Assessment, cards: readonly Card[] = []): void {
    this.assessmentSchema = observeFields(assessment)
    const cardOf = (cardId?: string) => cards.find(({ id }) => id === cardId)
    this.setSections(assessment.assessmentSections.map((one) => new SectionEntry(one, this, cardOf(one.cardId))))
    this.setCurrentQuestion()
  }

  /** Takes what others have changed. All else stays on the page as it is: what is open, and the place in a text. */
  follow(assessment: Assessment, cards: readonly Card[] = []): void {
    const known = this.questionList
    const current = this.currentQuestion?.id
    const sections = assessment.assessmentSections.map(({ activities, ...own }) => {
      const isHeld = ({ id, record }: SectionEntry) => id === own.id || (!!own.cardId && record.cardId === own.cardId)
      const section = this.sections.find(isHeld) ?? new SectionEntry({ ...own, activities: [] }, this)
      Object.assign(section.record, own)
      section.cardData = cards.find(({ id }) => id === own.cardId)
      section.follow(activities, known)
      return section
    })
    replaceFields(this.assessmentSchema, assessment)
    this.setSections(sections)
    this.setCurrentQuestion(current)
  }

  setSections(sections: readonly SectionEntry[]): void {
    this.sections = sections
    for (const [sortSeq, { record }] of sections.entries()) record.sortSeq = sortSeq
    this.assessmentSchema.assessmentSections = sections.map(({ record }) => record)
  }

  /** The first question, where the id names none. It saves nothing. */
  setCurrentQuestion(id?: string): void {
    this.open(this.questionFromList(id) ?? this.questionList[0])
  }

  /** An untouched question makes way when another one opens, unless it stands for an empty section. */
  open(entry: QuestionListEntry | undefined, place?: () => void): void {
    const left = this.currentSection
    this.currentQuestion = entry
    place?.()
    left?.setQuestions(left.questions)
  }

  /** Also by the id that it had before it was stored. */
  questionFromList(id?: string): QuestionListEntry | undefined {
    return this.questionList.find((entry) => id && [entry.id, entry.record.draftId].includes(id))
  }

  /** Has the page scroll to it. */
  reveal(entry: QuestionListEntry): void {
    entry.section.expanded = true
    entry.isWanted = true
  }

  revealed(entry: QuestionListEntry): void {
    entry.isWanted = false
  }

  toggleSection(section: SectionEntry): void {
    section.expanded = !section.expanded
  }
}
