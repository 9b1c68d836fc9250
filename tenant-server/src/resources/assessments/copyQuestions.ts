import { randomInt } from 'node:crypto'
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
export function copyQuestions(actor: Actor, originals: readonly Question[], place: Place, at?: number): Question[] {
  const { db, newId } = actor
  const { assessmentSectionId, activityBankId } = place
  return db.together(() => {
    const copies = originals.map((original, index) => {
      const passage = original.passage && copyPassage(actor, original.passage, place)
      const sortSeq = at === undefined ? undefined : at + index
      const copy = { ...copyQuestion(original, newId), assessmentSectionId, activityBankId, sortSeq }
      insertQuestion(actor, { ...copy, passageId: passage?.id })
      return findQuestion(db, copy.id)!
    })
    noteChange(actor, place.entry, copies)
    return copies
  })
}

/** The holder's passage of the same words. It is made if there is none. */
export function copyPassage({ db, newId }: Actor, original: Passage, holder: Holder): Passage {
  if (isSameHolder(original, holder)) return original
  const { assessmentId, activityBankId } = holder
  const { title, passageText, isProtected = false } = original
  const isTwin = (one: Passage) =>
    one.title === title && one.passageText === passageText && one.isProtected === isProtected
  const twin = listPassages(db, holder).find(isTwin)
  return twin ?? writePassage(db, { id: newId(), assessmentId, activityBankId, title, passageText, isProtected })
}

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

/** As many as are asked for, or all; none twice, and in the order of the list. */
export function drawAtRandom<Item>(items: readonly Item[], count: number): Item[] {
  let wanted = count
  return items.filter((_, index) => randomInt(items.length - index) < wanted && wanted-- > 0)
}
