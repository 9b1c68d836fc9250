import type { Passage, Question } from '#assessment/model/Question.ts'
import { copyQuestion } from '#assessment/questions/copyQuestion.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { noteChange } from './noteChange.ts'
import { isSameHolder, listPassages, writePassage } from './passageRecords.ts'
import { findQuestion, insertQuestion, listQuestions } from './questionRecords.ts'
import { listSections } from './records.ts'
import { type Holder, isProtectedFrom, type Place, requireHolder } from './rights.ts'

/**
 * Stores deep copies at the end of a section or bank, or from the position `at` on. Each passage comes along once.
 * The caller has asked for the rights.
 */
export function copyQuestions(
  actor: Actor,
  originals: readonly Question[],
  place: Place,
  { at, copyPassage = passageCopier(actor, place) }: { at?: number; copyPassage?: CopyPassage } = {},
): Question[] {
  const { db, newId } = actor
  const { assessmentSectionId, activityBankId } = place
  return db.together(() => {
    const copies = originals.map((original, index) => {
      const passage = original.passage && copyPassage(original.passage)
      const sortSeq = at === undefined ? undefined : at + index
      const copy = { ...copyQuestion(original, newId), assessmentSectionId, activityBankId, sortSeq }
      insertQuestion(actor, { ...copy, passageId: passage?.id })
      return findQuestion(db, copy.id)!
    })
    noteChange(actor, place.entry, copies)
    return copies
  })
}

export type CopyPassage = (original: Passage) => Passage

/**
 * Gives the holder's passage of the same words, and makes it if there is none. For all that is copied in one go: to read
 * the holder's passages for each question would take minutes.
 */
export function passageCopier({ db, newId }: Actor, holder: Holder): CopyPassage {
  const { assessmentId, activityBankId } = holder
  let known: Map<string, Passage> | undefined
  return (original) => {
    if (isSameHolder(original, holder)) return original
    known ??= new Map(listPassages(db, holder).map((one) => [wordsOf(one), one]))
    const words = wordsOf(original)
    const { title, passageText, isProtected } = original
    const own =
      known.get(words) ??
      writePassage(db, { id: newId(), assessmentId, activityBankId, title, passageText, isProtected })
    known.set(words, own)
    return own
  }
}

const wordsOf = ({ title = '', passageText = '', isProtected = false }: Passage) =>
  JSON.stringify([title, passageText, isProtected])

/** The question as it may be taken from its holder to another. */
export function takeQuestion(actor: Actor, question: Question, target: Holder): Question {
  if (isSameHolder(question, target)) return question
  if (!isProtectedFrom(actor, requireHolder(actor, question, 'copy').entry)) return question
  return { ...question, isProtected: true, passage: question.passage && { ...question.passage, isProtected: true } }
}

/** All questions of a bank, or of an assessment section by section. */
export function listAllQuestions({ db }: Actor, { assessmentId, activityBankId }: Holder): Question[] {
  if (!assessmentId) return listQuestions(db, { activityBankId })
  return listSections(db, assessmentId).flatMap(({ id }) => listQuestions(db, { assessmentSectionId: id }))
}
