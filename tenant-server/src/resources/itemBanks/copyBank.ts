import { copyQuestions, passageCopier } from '../assessments/copyQuestions.ts'
import { listPassages } from '../assessments/passageRecords.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { insertBank, listBankQuestions } from './records.ts'

/**
 * Stores a copy with all its questions and passages. The copy's entry stands already: to copy a bank together with its
 * entry, ask the drive's `copyEntry`.
 */
export function copyBank(actor: Actor, original: Entry, copy: Entry): void {
  const { db } = actor
  const holder = { entry: copy, activityBankId: copy.objectId }
  insertBank(db, copy.objectId)
  const copyPassage = passageCopier(actor, holder)
  for (const passage of listPassages(db, { activityBankId: original.objectId })) copyPassage(passage)
  copyQuestions(actor, listBankQuestions(db, original.objectId), holder, { copyPassage })
}
