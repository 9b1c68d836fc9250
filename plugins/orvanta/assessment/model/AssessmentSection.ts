import type { DeliveryFlags } from './Assessment.ts'
import type { Question, RefCode } from './Question.ts'

export interface AssessmentLevel {
  id?: string
  level: RefCode
  correctAnswersForNextLevel: number
}

export interface SectionProperties extends DeliveryFlags {
  id?: string
  /** Of a new section: a second save with the same one makes no second section. */
  draftId?: string
  assessmentId?: string
  /** The lesson's card that the section belongs to. */
  cardId?: string
  /** From 0. */
  sortSeq?: number
  title?: string
  description?: string
  leveled?: boolean
  levels?: AssessmentLevel[]
}

export interface AssessmentSection extends SectionProperties {
  id: string
  questionCount?: number
  activities: Question[]
}

export interface SectionOrdering {
  id: string
  sortSeq: number
}

export interface ActivityOrdering extends SectionOrdering {
  assessmentSectionId: string
  levelId?: string | null
}
