import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import type { Store } from '../../store/Store.ts'
import { asSchool } from '../../work/workingFor.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findActivityIds } from '../learningActivities/activityIds.ts'
import { findReadableActivities } from '../learningActivities/rights.ts'
import { readOnBoard } from '../lessons/boards.ts'
import { findLessonIdOfCard } from '../lessons/records.ts'
import { findAsSeen } from '../lessons/removed.ts'
import { findLessonEntry, mayReadLesson } from '../lessons/rights.ts'
import { findDeviceMembers } from './devices.ts'
import { findAddresses } from './records.ts'

/** Where in a session something is shown. */
export interface Audience {
  sessionToken: string
  address: string
}

/**
 * Opens a card to the learners at an address: a whole one, or with `slim` the stored one of that id. They get the
 * files and activities in it as far as the presenter may read them.
 */
export function showToLearners(presenter: Reader, audience: Audience, sent: { id?: unknown; slim?: unknown }): void {
  const { db } = presenter
  const storedId = sent.slim && typeof sent.id === 'string' ? sent.id : undefined
  if (sent.slim && !mayReadLesson(presenter, findLessonIdOfCard(db, storedId ?? ''))) return
  const text = JSON.stringify(storedId ? readShownPart(db, storedId, audience) : sent) ?? ''
  const files = findFileIds(text).filter((id) => mayUseFile(presenter, id))
  note(db, audience, [...(storedId ? [`card:${storedId}`] : []), ...files])
  showActivities(presenter, audience, text)
}

/** Opens the activities that the text of a card names, as far as the presenter may read them, and answers with their ids. */
export function showActivities(presenter: Reader, audience: Audience, text: string): string[] {
  const ids = findReadableActivities(presenter, findActivityIds(text)).map(({ objectId }) => objectId)
  note(presenter.db, audience, ids)
  return ids
}

/** The stored card of that id as it is now, for a learner to whom it was shown. */
export function findShownCard(reader: Reader, cardId: string): Card | undefined {
  const { db } = reader
  const audience = findAudience(reader, `card:${cardId}`)
  const card = audience && readShownPart(db, cardId, audience)
  if (!card) return undefined
  // The teacher may have put more on it since. Its lesson names only files and activities that its authors could read.
  const [lessonId, text] = [findLessonIdOfCard(db, cardId), JSON.stringify(card)]
  const named = db.values<string>(
    `SELECT value FROM json_each(?) WHERE value IN (
       SELECT file_id FROM drive_file WHERE entry_id = ? UNION SELECT activity_id FROM lesson_activity WHERE lesson_id = ?)`,
    JSON.stringify([...findFileIds(text), ...findActivityIds(text)]),
    findLessonEntry(db, lessonId)?.id ?? null,
    lessonId ?? null,
  )
  note(db, audience, named)
  return card
}

/** Whether the file or activity is on a card that the learner with this cookie was shown. */
export function isShownToLearner(reader: Reader, objectId: string): boolean {
  return findAudience(reader, objectId) !== undefined
}

/** The drive's grant for them. */
export function shownInSession(reader: Reader, entry: Entry) {
  return isShownToLearner(reader, entry.objectId) && {}
}

function findAudience({ db, now, headers }: Reader, objectId: string): Audience | undefined {
  for (const member of findDeviceMembers({ db, now, headers })) {
    const audience = db.one<Audience>(
      `SELECT session_token AS sessionToken, address FROM class_session_shown
       WHERE session_token = ? AND object_id = ? AND address IN (SELECT value FROM json_each(?)) ORDER BY length(address)`,
      member.sessionToken,
      objectId,
      JSON.stringify(findAddresses(db, member, now)),
    )
    if (audience) return audience
  }
  return undefined
}

/**
 * As it stands on the board of the session's teacher, without their notes and its student card. A colleague may have removed
 * it since, while the class works on it.
 */
function readShownPart(db: Store, cardId: string, { sessionToken }: Audience): Card | undefined {
  const session = db.one<{ teacherId: string; lessonId: string | null }>(
    'SELECT teacher_id AS teacherId, ifnull(temp_lesson_id, lesson_id) AS lessonId FROM class_session WHERE token = ?',
    sessionToken,
  )
  const lessonId = findLessonIdOfCard(db, cardId) ?? session?.lessonId ?? ''
  const lesson = readOnBoard(db, lessonId, session?.teacherId ?? '')
  const stored = findCardById(lesson, cardId) ?? (lesson && findAsSeen(db, lesson, cardId, { page: sessionToken }))
  if (!stored) return undefined
  const { notes: _, tracks: __, ...card } = stored
  return card
}

/** The session may have ended while a heavy card was unpacked. */
function note(db: Store, { sessionToken, address }: Audience, ids: string[]): void {
  const sql = `INSERT OR IGNORE INTO class_session_shown (session_token, address, object_id)
    SELECT token, ?, value FROM class_session, json_each(?) WHERE token = ?`
  asSchool(() => db.run(sql, address, JSON.stringify(ids), sessionToken))
}
