import type { Passage, Question } from '#assessment/model/Question.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { copyQuestions, passageCopier } from './copyQuestions.ts'
import { noteChange } from './noteChange.ts'
import { insertSection } from './records.ts'
import type { OpenAssessment } from './rights.ts'
import type { SectionSettings } from './shapes.ts'

/** What a new assessment holds, read and cleaned. Its records get ids of their own. */
export interface Content {
  sections: { settings: SectionSettings; questions: Question[]; cardId?: string }[]
  /** Those that the questions have needn't be among them. */
  passages?: Passage[]
}

export function storeContent(actor: Actor, open: OpenAssessment, { sections, passages = [] }: Content): void {
  const { assessmentId } = open
  const copyPassage = passageCopier(actor, open)
  for (const passage of passages) copyPassage(passage)
  noteChange(actor, open.entry, passages)
  for (const { settings, questions, cardId = null } of sections) {
    const { id } = insertSection(actor.db, { id: actor.newId(), assessmentId, cardId, content: settings })
    copyQuestions(actor, questions, { ...open, assessmentSectionId: id }, { copyPassage })
  }
}
