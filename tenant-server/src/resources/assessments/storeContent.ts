import type { Passage, Question } from '#assessment/model/Question.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { copyQuestions } from './copyQuestions.ts'
import { noteChange } from './noteChange.ts'
import { writePassage } from './passageRecords.ts'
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
  const storePassage = passageWriter(actor, assessmentId)
  for (const passage of passages) storePassage(passage)
  noteChange(actor, open.entry, passages)
  for (const { settings, questions, cardId = null } of sections) {
    const { id } = insertSection(actor.db, { id: actor.newId(), assessmentId, cardId, content: settings })
    const withPassages = questions.map((one) => ({ ...one, passage: one.passage && storePassage(one.passage) }))
    copyQuestions(actor, withPassages, { ...open, assessmentSectionId: id })
  }
}

/** Stores a new assessment's passages, each once. To look among the stored ones for each question would take minutes. */
function passageWriter({ db, newId }: Actor, assessmentId: string) {
  const stored = new Map<Passage | string, Passage>()
  return (passage: Passage): Passage => {
    const known = stored.get(passage)
    if (known) return known
    const { title, passageText, isProtected } = passage
    const words = JSON.stringify([title, passageText, !!isProtected])
    const own = stored.get(words) ?? writePassage(db, { id: newId(), assessmentId, title, passageText, isProtected })
    stored.set(passage, own).set(words, own)
    return own
  }
}
