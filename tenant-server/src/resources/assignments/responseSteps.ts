import { DEFAULT_THEME_ID } from '#lesson/themes/theme.ts'
import { ASSIGNMENT_REFUSALS } from '../../../contract/assignments.ts'
import { refusal } from '../../http/refusal.ts'
import { withoutOutsideMedia } from '../../richText/outsideMedia.ts'
import { wishedAt } from '../assessmentEngine/awayTime.ts'
import { findStudent } from '../assessmentEngine/records.ts'
import { resetStudent } from '../assessmentEngine/selfPaced.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Actor, Entry, Reader } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findUsableTheme, storeLesson } from '../lessons/storeLesson.ts'
import { joinParagraphs } from '../saves/joinChanges.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { listDeliveryTokens, setStatus, workOf } from './records.ts'
import { type OpenResponse, requireAtWork, requireUnclosed, takesLastWords } from './rights.ts'

/** The first opening gives the work its folder, and a group its shared lesson. */
export function openResponse(student: Actor, { tracker, response }: OpenResponse): void {
  const { db } = student
  if (response.status !== 'CREATED' || tracker.isClosed) return
  const work = workOf(db, response)
  db.together(() => {
    const folder = addEntry(student, { objectType: 'CATEGORY', name: tracker.title, outside: 'unowned' })
    const name = `${tracker.title} (${work.name})`.slice(0, 255)
    const lesson = tracker.groupWork ? addEmptyLesson(student, name, folder) : undefined
    const sql = 'UPDATE assignment_response SET folder_id = ?, lesson_id = ? WHERE id = ?'
    db.run(sql, folder.id, lesson?.id ?? null, work.id)
    setStatus(db, work, 'OPENED')
  })
}

/** With the theme that the builder gives a new lesson, so that its cards have layouts. */
export function addEmptyLesson(student: Actor, name: string, folder: Entry): Entry {
  return storeLesson(student, { name, theme: findUsableTheme(student, DEFAULT_THEME_ID) }, { trustedParent: folder })
}

/**
 * Joins it with what was written at another device meanwhile. The answer is the whole, if that isn't what was sent. A group
 * writes in its lesson instead.
 */
export function saveText(
  student: Actor,
  open: OpenResponse,
  sent: { response: string; loaded?: string },
): string | undefined {
  const { db } = student
  const { id, folderId } = (takesLastWords(student, open) ? open : requireAtWork(open)).response
  if (!folderId) throw refusal(400, 'error.invalid.request').at('id')
  const stored = db.value<string>('SELECT text FROM assignment_response WHERE id = ?', id)!
  const text = withoutOutsideMedia(joinParagraphs({ loaded: sent.loaded, sent: sent.response, stored }))
  db.together(() => {
    db.run('UPDATE assignment_response SET text = ? WHERE id = ?', text, id)
    nameFiles(student, findEntry(db, folderId)!, findFileIds(text))
  })
  return text === sent.response ? undefined : text
}

export function turnIn(reader: Reader, open: OpenResponse): void {
  const { db, now, user } = reader
  const turnedIn = { at: now, wishedAt: wishedAt(reader), by: user?.id }
  setStatus(db, workOf(db, requireAtWork(open).response), 'COMPLETED', turnedIn)
}

/**
 * Gives the work back. Text, files and feedback stay, and a score is for the teacher to look at; the named assessments
 * begin anew for this student.
 */
export function reDeliver(teacher: Reader, { tracker, response }: OpenResponse, tokens: readonly string[]): void {
  const { db } = teacher
  requireUnclosed(tracker)
  if (response.status !== 'COMPLETED') throw refusal(409, ASSIGNMENT_REFUSALS.notTurnedIn)
  const own = listDeliveryTokens(db, tracker.id)
  db.together(() => {
    for (const token of tokens) {
      const sitter = own.includes(token) && findStudent(db, token, response.studentId ?? '')
      if (!sitter) throw refusal(400, 'error.invalid.request').at('assessmentTokens')
      resetStudent(db, sitter.token)
    }
    const work = workOf(db, response)
    setStatus(db, work, 'OPENED')
    // Whoever still has the old work on the page is asked before scoring the new one.
    for (const id of new Set([work.id, response.id])) noteSave(teacher, id)
    db.run('UPDATE assignment_response SET earlier_score = 1 WHERE id = ? OR group_response_id = ?', work.id, work.id)
  })
}
