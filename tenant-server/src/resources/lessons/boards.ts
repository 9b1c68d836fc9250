import { isPollCard } from '#lesson/model/cardKinds.ts'
import { findCardById, findCardOfComponent } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { diffLessons } from '#lesson/model/messages/diffLessons.ts'
import { findRefusal, LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { namedByMessage } from '#lesson/model/messages/namedByMessage.ts'
import { toWireData } from '#lesson/model/messages/toWireData.ts'
import { isRemoval } from '#lesson/model/messages/writtenOn.ts'
import { boardAddress, CLASS_BOARD, type SentFromBoard } from '../../../contract/lessons.ts'
import type { User } from '../../auth/users.ts'
import { spendOnWork } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { inTurn } from '../../work/inTurn.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { findRunningOfTeacher, isInUse, presentedIdOf, type SessionCall } from '../sessions/records.ts'
import { type BoardChange, isMadeToStay, noteChanges, withBoard } from './boardChanges.ts'
import { changeLesson, type Editor, type Origin } from './changeLesson.ts'
import { checkLength, checkSize } from './checkRoom.ts'
import { cleanMessage } from './cleanTexts.ts'
import { keepLatest } from './keepLatest.ts'
import { lessonAddress } from './presence.ts'
import { readLesson, type StoredLesson, writeLesson } from './records.ts'
import { INVALID_LESSON } from './rights.ts'
import { noteApplied } from './written.ts'

/** What somebody who presents or previews a lesson has done to it. Nobody else sees it, and the lesson stays as it is. */
interface Board {
  id: number
  lessonId: string
  accountId: string
  name: string
  trackerId: string | null
}

interface Shown {
  lesson: StoredLesson
  changes: Map<string, BoardChange>
}

type PlayerCall = SessionCall & { user: User }

const SELECT = `SELECT id, lesson_id AS lessonId, account_id AS accountId, name, tracker_id AS trackerId FROM lesson_board`

/** Bytes on the boards that a student has for one lesson: what is moved there is kept as it was and as it became. */
const LONGEST_OF_STUDENT = 10_000_000
/** The same with what a short message moves or removes there, which may be all of a full lesson. */
const MOST_OF_STUDENT = 30_000_000

/** Each stroke would else read all that is on the board. */
const kept = new WeakMap<Store, Map<number, Shown>>()

/** Takes a message from a page with a board: what is played with there stays there, and the rest changes the lesson. */
export function changeFromBoard(
  editor: Editor,
  entry: Entry,
  message: LessonMessage,
  { board: name, played }: SentFromBoard,
  origin: Origin,
  seen?: number,
): void {
  const { db, user } = editor
  const lessonId = entry.objectId
  const written = readLesson(db, lessonId)
  if (!written) throw refusal(403, INVALID_LESSON)
  const board = findBoard(db, lessonId, user.id, name)
  const shown = readShown(db, board, written)
  if (belongsToLesson(shown, message, played)) {
    changeLesson(editor, entry, [message], origin, seen)
    const made = madeBy(message)
    const { id } = made.length > 0 ? (board ?? openBoard(editor, lessonId, name)) : {}
    for (const one of made) store(db, id!, one)
    return
  }
  const cleaned = cleanMessage(shown.lesson, message)
  const key = findRefusal(shown.lesson, cleaned)
  if (key) throw refusal(409, key)
  const lesson = { ...applyLessonMessage(shown.lesson, cleaned), revision: written.revision + 1 }
  checkSize(editor, shown.lesson, lesson)
  const isOfStudent = user.type === 'STUDENT'
  const bytes = isOfStudent ? countOnBoards(editor, lessonId) : 0
  if (isOfStudent) {
    checkLength(editor, entry, [cleaned])
    if (!isRemoval(cleaned) && bytes + JSON.stringify(cleaned).length > LONGEST_OF_STUDENT)
      throw refusal(409, LESSON_REFUSAL.NO_ROOM)
  }
  db.together(() => {
    const { id } = board ?? openBoard(editor, lessonId, name)
    const changes = keepChanges(db, shown, id, noteChanges(shown.lesson, lesson, written))
    const added = isOfStudent ? countOnBoards(editor, lessonId) - bytes : 0
    if (added > 0) {
      if (bytes + added > MOST_OF_STUDENT) throw refusal(409, LESSON_REFUSAL.NO_ROOM)
      spendOnWork(editor, added)
    }
    writeLesson(db, written, { ...written, revision: lesson.revision })
    noteApplied(editor, lessonId, { page: origin.signature ?? '', uid: origin._uid, revision: lesson.revision })
    keepShown(db, id, { lesson, changes })
  })
  publish(editor, lessonId, name, { ...origin, ...cleaned }, lesson.revision)
}

/** The lesson as this person's board shows it. */
export function readOnBoard(
  db: Store,
  lessonId: string,
  accountId: string,
  name = CLASS_BOARD,
): StoredLesson | undefined {
  const written = readLesson(db, lessonId)
  return written && readShown(db, findBoard(db, lessonId, accountId, name), written).lesson
}

/**
 * A class begins with the lesson as it is written. Whoever presents it again in the session that goes on finds the board
 * as it was left.
 */
export function prepareBoard(call: PlayerCall, lessonId: string): void {
  const { db, now, user } = call
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (session && presentedIdOf(session) === lessonId) return
  endBoard(call, lessonId)
  if (!session || !isInUse(call, session)) return
  db.run(
    `UPDATE lesson_board SET name = ? WHERE id = (
       SELECT max(id) FROM lesson_board WHERE lesson_id = ? AND account_id = ? AND tracker_id = ? AND name IS NULL)`,
    CLASS_BOARD,
    lessonId,
    user.id,
    session.trackerId,
  )
}

/** The teacher's session presents the lesson now. Another class than before begins anew, also when the page stays open. */
export function bindBoard(call: PlayerCall, lessonId: string): void {
  const { db, now, user } = call
  const board = findBoard(db, lessonId, user.id, CLASS_BOARD)
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (!board || !session || board.trackerId === session.trackerId) return
  const former = db.one<{ classId: string | null }>(
    'SELECT class_id AS classId FROM session_tracker WHERE id = ?',
    board.trackerId,
  )
  if (former?.classId && session.classId && former.classId !== session.classId) close(call, board)
  else db.run('UPDATE lesson_board SET tracker_id = ? WHERE id = ?', session.trackerId, board.id)
}

/** The sessions that have left a board with the lesson. */
export function listBoardSessions(db: Store, lessonId: string): string[] {
  const sql = `SELECT DISTINCT tracker_id AS id FROM lesson_board
    WHERE lesson_id = ? AND name IS NULL AND tracker_id IS NOT NULL`
  return db.all<{ id: string }>(sql, lessonId).map(({ id }) => id)
}

/** Puts what an earlier class has left on the board as it is now. The caller knows that it may be seen. */
export async function bringBackBoard(editor: Editor, entry: Entry, trackerId: string): Promise<void> {
  const { db, user, newId } = editor
  const sql = `${SELECT} WHERE lesson_id = ? AND tracker_id = ? AND name IS NULL ORDER BY id`
  const present = readOnBoard(db, entry.objectId, user.id)
  if (!present) return
  const earlier = db.all<Board>(sql, entry.objectId, trackerId)
  const wanted = earlier.reduce((lesson, { id }) => withBoard(lesson, readChanges(db, id)), present)
  const findOpen = () => findBoard(db, entry.objectId, user.id, CLASS_BOARD)?.id
  let board = findOpen()
  await inTurn(diffLessons(present, wanted), ({ type, data }) => {
    const message = { type, data: toWireData(data) } as LessonMessage
    const shown = readOnBoard(db, entry.objectId, user.id)
    // Meanwhile, others may have removed what this is about, and the next class may have begun.
    if (findOpen() !== board || (shown && findRefusal(shown, message))) return
    changeFromBoard(editor, entry, message, { board: CLASS_BOARD, played: true }, { _uid: newId() })
    board = findOpen()
  })
}

/** The lesson is presented no more. What the class has left is kept with its session. */
export function endBoard(call: PlayerCall, lessonId: string): void {
  const { db, now, user } = call
  if (findRunningOfTeacher(db, user.id, now).some((session) => presentedIdOf(session) === lessonId)) return
  const board = findBoard(db, lessonId, user.id, CLASS_BOARD)
  if (board) close(call, board)
}

/** No page of this person shows the lesson any more. */
export function leaveBoards(call: PlayerCall, lessonId: string): void {
  const sql = 'DELETE FROM lesson_board WHERE lesson_id = ? AND account_id = ? AND name <> ?'
  call.db.run(sql, lessonId, call.user.id, CLASS_BOARD)
  endBoard(call, lessonId)
}

function close(call: PlayerCall, board: Board): void {
  const { db, bus } = call
  const { id, lessonId, name } = board
  const written = readLesson(db, lessonId)!
  const shown = readShown(db, board, written)
  const isBlank = [...shown.changes.values()].every(isMadeToStay)
  const trackerId = board.trackerId ?? findLatestSession(db, board)
  // Nobody would find it again, so it waits for the next class.
  if (!isBlank && !trackerId) return
  const isHeard = bus.isHeard(lessonAddress(lessonId))
  const messages = isBlank || !isHeard ? [] : diffLessons(shown.lesson, written)
  // A page that has loaded the board and doesn't listen yet learns by the revision that it is another.
  const steps = isBlank || isHeard ? messages.length : 1
  db.together(() => {
    if (isBlank) db.run('DELETE FROM lesson_board WHERE id = ?', id)
    else db.run('UPDATE lesson_board SET name = NULL, tracker_id = ? WHERE id = ?', trackerId, id)
    writeLesson(db, written, { ...written, revision: written.revision + steps })
  })
  kept.get(db)?.delete(id)
  messages.forEach(({ type, data }, index) => {
    publish(call, lessonId, name, { type, data: toWireData(data) }, written.revision + 1 + index)
  })
}

/** Whoever writes on after the class has ended does so on what it was shown. */
function findLatestSession(db: Store, { lessonId, accountId }: Board): string | null {
  const sql = `SELECT id FROM delivered_lesson JOIN session_tracker ON id = tracker_id
    WHERE lesson_id = ? AND teacher_id = ? ORDER BY started_at DESC`
  return db.one<{ id: string }>(sql, lessonId, accountId)?.id ?? null
}

/** All pages count the lesson's revisions. Only those with this board take the change. */
function publish(
  { bus, user }: Pick<PlayerCall, 'bus' | 'user'>,
  lessonId: string,
  name: string,
  message: { type: string; data: object },
  revision: number,
): void {
  const data = { ...message.data, lessonId }
  bus.publish(lessonAddress(lessonId), {
    ...message,
    data,
    uncompressed: true,
    revision,
    board: boardAddress(user.id, name),
  })
}

/** What is typed and added before a class stays in the lesson, and so does whatever is done to that. */
function belongsToLesson({ lesson, changes }: Shown, message: LessonMessage, isPlayed: boolean): boolean {
  const isOfLesson = (card: Card | undefined) => isPollCard(card) || isKnownToStay(changes, card?.id)
  const named = namedByMessage(message)
  if (named.length === 0) {
    const { cardId } = Object(message.data)
    return !isPlayed || (Boolean(cardId) && isOfLesson(findCardById(lesson, cardId)))
  }
  const isOnlyHere = (id: string) => changes.get(id)?.became && !changes.get(id)?.was
  if (!isPlayed) return !named.some(isOnlyHere)
  return named.every((id) => isKnownToStay(changes, id) || isOfLesson(findCardOfComponent(lesson, id)))
}

function isKnownToStay(changes: Map<string, BoardChange>, id: string | undefined): boolean {
  const known = changes.get(id ?? '')
  return known !== undefined && isMadeToStay(known)
}

function madeBy({ type, data }: LessonMessage): BoardChange[] {
  const made = (cardId: string | undefined, ids: (string | undefined)[]) =>
    ids.flatMap((id) => (id ? { id, cardId: cardId ?? id } : []))
  switch (type) {
    case 'cardCreate':
      return made(undefined, [data.card.id])
    case 'cardClone':
      return made(undefined, [data.cloneId])
    case 'componentCreate':
      return made(data.cardId, [data.component.id])
    case 'componentGroupCreate':
      return made(data.cardId, [data.id])
    case 'componentBatchCreate':
    case 'cardAddAnnotations':
      return made(
        data.cardId,
        data.components.map(({ id }) => id),
      )
    default:
      return []
  }
}

function findBoard(db: Store, lessonId: string, accountId: string, name: string): Board | undefined {
  return db.one(`${SELECT} WHERE lesson_id = ? AND account_id = ? AND name = ?`, lessonId, accountId, name)
}

function openBoard({ db, now, user }: Pick<Editor, 'db' | 'now' | 'user'>, lessonId: string, name: string): Board {
  const [session] = findRunningOfTeacher(db, user.id, now)
  const trackerId = session && presentedIdOf(session) === lessonId ? session.trackerId : null
  const sql = 'INSERT INTO lesson_board (lesson_id, account_id, name, tracker_id) VALUES (?, ?, ?, ?)'
  db.run(sql, lessonId, user.id, name, name === CLASS_BOARD ? trackerId : null)
  const board = findBoard(db, lessonId, user.id, name)!
  // A board that has gone, of whatever lesson, may have had its number.
  kept.get(db)?.delete(board.id)
  return board
}

function countOnBoards({ db, user }: Editor, lessonId: string): number {
  const sql = `SELECT total(octet_length(content)) AS bytes FROM lesson_board_change
    WHERE board_id IN (SELECT id FROM lesson_board WHERE lesson_id = ? AND account_id = ?)`
  return db.one<{ bytes: number }>(sql, lessonId, user.id)!.bytes
}

function readShown(db: Store, board: Board | undefined, written: StoredLesson): Shown {
  if (!board) return { lesson: written, changes: new Map() }
  const known = kept.get(db)?.get(board.id)
  if (known?.lesson.revision === written.revision) return known
  const changes = readChanges(db, board.id)
  const shown = { lesson: withBoard(written, changes), changes: new Map(changes.map((one) => [one.id, one])) }
  keepShown(db, board.id, shown)
  return shown
}

function keepShown(db: Store, boardId: number, shown: Shown): void {
  const boards = kept.get(db) ?? new Map<number, Shown>()
  kept.set(db, boards)
  keepLatest(db, boards, boardId, shown)
}

function readChanges(db: Store, boardId: number): BoardChange[] {
  const sql = 'SELECT content FROM lesson_board_change WHERE board_id = ?'
  return db.all<{ content: string }>(sql, boardId).map(({ content }) => JSON.parse(content))
}

/** Only what differs from the lesson is remembered. */
function keepChanges(db: Store, { changes }: Shown, boardId: number, latest: readonly BoardChange[]): Shown['changes'] {
  const all = new Map(changes)
  for (const change of latest) {
    const { id, was, became } = change
    if (JSON.stringify(was) === JSON.stringify(became)) {
      db.run('DELETE FROM lesson_board_change WHERE board_id = ? AND component_id = ?', boardId, id)
      all.delete(id)
    } else {
      store(db, boardId, change)
      all.set(id, change)
    }
  }
  return all
}

function store(db: Store, boardId: number, change: BoardChange): void {
  const sql = 'INSERT OR REPLACE INTO lesson_board_change VALUES (?, ?, ?)'
  db.run(sql, boardId, change.id, JSON.stringify(change))
}
