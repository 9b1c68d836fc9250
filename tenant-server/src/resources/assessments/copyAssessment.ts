import type { Actor, Entry } from '../drive/core/Entry.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { readLesson, writeLesson } from '../lessons/records.ts'
import { type CopyPassage, copyQuestions, passageCopier } from './copyQuestions.ts'
import { listPassages } from './passageRecords.ts'
import { listQuestions } from './questionRecords.ts'
import {
  findAssessment,
  insertSection,
  listSections,
  type StoredAssessment,
  type StoredSection,
  writeAssessment,
} from './records.ts'
import type { Holder } from './rights.ts'

/**
 * Stores a copy with all its sections, questions and passages, and answers with the new sections. The copy's entry, or
 * its lesson, stands already: to copy an assessment together with its entry, ask the drive's `copyEntry`.
 */
export function copyAssessment(
  actor: Actor,
  original: StoredAssessment,
  entry: Entry,
  cardIds: ReadonlyMap<string, string> = new Map(),
): { id: string; sections: StoredSection[] } {
  const { db } = actor
  const lessonId = original.lessonId && entry.objectId
  const id = lessonId ? actor.newId() : entry.objectId
  const holder = { entry, assessmentId: id }
  writeAssessment(db, { id, lessonId, content: original.content })
  const copyPassage = passageCopier(actor, holder)
  for (const passage of listPassages(db, { assessmentId: original.id })) copyPassage(passage)
  const sections = listSections(db, original.id).map((section) =>
    copySection(actor, section, holder, { cardId: cardIds.get(section.cardId ?? ''), copyPassage }),
  )
  return { id, sections }
}

/** Stores a copy with its questions, at the end of an assessment or at `sortSeq`. */
export function copySection(
  actor: Actor,
  original: StoredSection,
  holder: Holder & { assessmentId: string },
  { cardId, copyPassage, ...more }: { cardId?: string; sortSeq?: number; copyPassage?: CopyPassage } = {},
): StoredSection {
  const { db } = actor
  const { assessmentId } = holder
  return db.together(() => {
    const fields = { id: actor.newId(), assessmentId, cardId: cardId ?? null, sortSeq: undefined, ...more }
    const copy = insertSection(db, { ...original, ...fields })
    const questions = listQuestions(db, { assessmentSectionId: original.id })
    copyQuestions(actor, questions, { ...holder, assessmentSectionId: copy.id }, { copyPassage })
    return copy
  })
}

/** Gives the fresh copy of a lesson the original's questions. Whoever may not know the answers gets none. */
export function copyLessonAssessment(
  actor: Actor,
  [original, copy]: [Entry, Entry],
  cardIds: ReadonlyMap<string, string>,
  withAnswers: boolean,
): void {
  const assessment = withAnswers ? findAssessment(actor.db, original.objectId, 'lesson_id') : undefined
  if (assessment) linkNewLesson(actor, copy, copyAssessment(actor, assessment, copy, cardIds))
  else if (copy.hasAssessment) updateEntry(actor, copy, { hasAssessment: false })
}

/** Names the assessment in a lesson that no page has open yet, and each section on its card. */
export function linkNewLesson(actor: Actor, entry: Entry, { id, sections }: { id: string; sections: StoredSection[] }) {
  const lesson = readLesson(actor.db, entry.objectId)!
  const cards = lesson.cards.map((card) => {
    const section = sections.find(({ cardId }) => cardId === card.id)
    return section ? { ...card, assessmentSection: { id: section.id } } : card
  })
  writeLesson(actor.db, lesson, { ...lesson, cards, assessment: { id } })
  updateEntry(actor, entry, { hasAssessment: true })
}
