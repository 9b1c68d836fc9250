/*
 * Puts questions or sections in the places that a request asks for. Both exported functions drop
 * repeated and unknown entries, ask for the edit right on what holds the first one left, and
 * refuse if another belongs elsewhere. `merge` then works out the order from the ids that stay and
 * those that arrive, and the result is written within `db.together`.
 */
import { QUESTION_LEVELS } from '#foundation/constants/QUESTION_CODES.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { noteChange } from './noteChange.ts'
import { isSameHolder } from './passageRecords.ts'
import { findQuestion, type List, listQuestionIds, orderQuestions, updateQuestion } from './questionRecords.ts'
import { findSection } from './records.ts'
import { denied, requireAssessment, requireHolder } from './rights.ts'

interface Ordering {
  id?: string
  sortSeq: number
}

interface QuestionOrdering extends Ordering {
  assessmentSectionId?: string
  levelId?: string
}

/** Entries that name no stored question are skipped. A question can change its section, but never its assessment. */
export function reorderQuestions(actor: Actor, entries: readonly QuestionOrdering[]): void {
  const { db } = actor
  const moves = withoutRepeats(entries).flatMap((entry) => {
    const question = findQuestion(db, entry.id)
    return question ? [{ ...entry, question }] : []
  })
  const [first] = moves
  if (!first) return
  // The right is asked for once. The loop below holds the other questions to the same holder.
  const holder = requireHolder(actor, first.question, 'edit')
  const { activityBankId } = holder
  const arrivals = new Map<string | undefined, Required<Ordering>[]>()
  db.together(() => {
    for (const { question, levelId, ...move } of moves) {
      const from = question.assessmentSectionId
      // A question in a bank has no section, so `to` stays empty too, whatever section was sent.
      const to = from && (move.assessmentSectionId || from)
      const staysInside = to === from || findSection(db, to ?? '')?.assessmentId === holder.assessmentId
      if (!staysInside || !isSameHolder(question, holder)) throw denied()
      // The section that a question leaves is entered as well, even if nothing arrives there, so
      // that it is put in order without it.
      arrivals.set(from, arrivals.get(from) ?? []).set(to, [...(arrivals.get(to) ?? []), move])
      // An unknown `levelId` finds nothing and leaves the level as it is.
      const level = QUESTION_LEVELS.find(({ id }) => id === levelId)
      // Pages that have the question open may go on: its text hasn't changed.
      const { lastUpdatedOn: now = actor.now } = question
      if (level && level.id !== question.level?.id) updateQuestion({ ...actor, now }, { ...question, level })
    }
    const moved = new Set(moves.map(({ id }) => id))
    for (const [assessmentSectionId, arriving] of arrivals) {
      const list: List = { assessmentSectionId, activityBankId }
      // Moved ids are taken out of the lists first, or one that moves within its section would be
      // there twice.
      const staying = listQuestionIds(db, list).filter((id) => !moved.has(id))
      orderQuestions(db, list, merge(staying, arriving))
    }
    noteChange(actor, holder.entry)
  })
}

export function reorderSections(actor: Actor, entries: readonly Ordering[]): void {
  const { db } = actor
  const moves = withoutRepeats(entries).flatMap((entry) => {
    const section = findSection(db, entry.id)
    return section ? [{ ...entry, assessmentId: section.assessmentId }] : []
  })
  if (moves.length === 0) return
  const { entry, assessmentId } = requireAssessment(actor, moves[0]?.assessmentId, 'edit')
  if (moves.some((move) => move.assessmentId !== assessmentId)) throw denied()
  // Read straight from the table, because `listSections` leaves out sections whose card is gone,
  // and these need a number too.
  const staying = db
    .values<string>('SELECT id FROM assessment_section WHERE assessment_id = ? ORDER BY sort_seq', assessmentId)
    .filter((id) => !moves.some((move) => move.id === id))
  db.together(() => {
    // Numbers all sections of the assessment from 0, which also closes gaps.
    for (const [sortSeq, id] of merge(staying, moves).entries())
      db.run('UPDATE assessment_section SET sort_seq = ? WHERE id = ?', sortSeq, id)
    noteChange(actor, entry)
  })
}

function withoutRepeats<Entry extends Ordering>(entries: readonly Entry[]): (Entry & { id: string })[] {
  // When an id is repeated, its last entry counts, but in the position of the first.
  return [...new Map(entries.map((entry) => [entry.id, { ...entry, id: entry.id ?? '' }])).values()]
}

/** Those that aren't named keep their order, around the places that the others ask for. */
function merge(staying: readonly string[], arriving: readonly Required<Ordering>[]): string[] {
  const ids = [...staying]
  let earliest = 0
  for (const { id, sortSeq } of arriving.toSorted((a, b) => a.sortSeq - b.sortSeq)) {
    // Two entries that ask for the same place end up side by side: x and y both at 1 among a, b, c
    // give a, x, y, b, c. A place past the end, even Infinity, means the end.
    const index = Math.min(Math.max(sortSeq, earliest), ids.length)
    ids.splice(index, 0, id)
    earliest = index + 1
  }
  return ids
}
