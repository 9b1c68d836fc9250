import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { diffLessons } from '#lesson/model/messages/diffLessons.ts'
import { findRefusal } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { toWireData } from '#lesson/model/messages/toWireData.ts'
import {
  isWriting,
  notePlayed,
  noteWriting,
  type PlayedComponent,
  type PlayedLesson,
  withPlayed,
} from '#lesson/model/played.ts'
import { boardAddress, CLASS_BOARD, type SentFromBoard } from '../../../contract/lessons.ts'
import type { User } from '../../auth/users.ts'
import { spendOnWork } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { findRunningOfTeacher, presentedIdOf, type SessionCall } from '../sessions/records.ts'
import { changeLesson, type Editor, type Origin } from './changeLesson.ts'
import { checkCards } from './checkRoom.ts'
import { cleanMessage } from './cleanTexts.ts'
import { keepLatest } from './keepLatest.ts'
import { isOpenTo, lessonAddress } from './presence.ts'
import { readLesson, type StoredLesson, writeLesson } from './records.ts'
import { INVALID_LESSON } from './rights.ts'
import { noteApplied } from './written.ts'

/**
 * What a class has played with in a lesson, or somebody who previews it. Nobody else sees it, and the lesson stays as it is
 * written. A board lasts as long as its class session, or a page that shows the lesson.
 */
interface Board {
  id: number
  lessonId: string
  accountId: string
  name: string
  trackerId: string | null
}

type Shown = PlayedLesson<StoredLesson>

type PlayerCall = SessionCall & { user: User }

const SELECT = `SELECT id, lesson_id AS lessonId, account_id AS accountId, name, tracker_id AS trackerId FROM lesson_board`

/** Each stroke would else read all that is on the board. */
const kept = new WeakMap<Store, Map<number, Shown>>()

/** Takes a message from a page with a board: what is played with stays there, and what is written is in the lesson. */
export function changeFromBoard(
  editor: Editor,
  entry: Entry,
  message: LessonMessage,
  { board: name, played }: SentFromBoard,
  origin: Origin,
  seen?: number,
): void {
  const { db, user } = editor
  const written = readLesson(db, entry.objectId)
  if (!written) throw refusal(403, INVALID_LESSON)
  const board = findBoard(db, written.id, user.id, name)
  const shown = readShown(db, board, written)
  const store: Storing = (changes) => {
    const { id } = board ?? openBoard(editor, written.id, name)
    return { id, changes: storeChanges(db, id, shown.changes, changes) }
  }
  if (isWriting(shown, message, played)) {
    // First what was only played with until now.
    const { written: pieces, latest } = noteWriting(shown, message)
    if (pieces.length > 0) changeLesson(editor, entry, diffLessons(written, withPlayed(written, pieces)))
    changeLesson(editor, entry, [message], origin, seen)
    if (latest.length === 0) return
    const { id, changes } = db.together(() => store(latest))
    keepShown(db, id, { ...shown, changes })
  } else {
    const { type, data, revision } = play(editor, { written, shown }, message, origin, store)
    publish(editor, { lessonId: written.id, accountId: user.id, name }, { ...origin, type, data }, revision)
  }
}

type Storing = (changes: readonly PlayedComponent[]) => { id: number; changes: Shown['changes'] }

/** Changes the board alone. Answers with the message as its pages get it. */
function play(
  editor: Editor,
  { written, shown }: { written: StoredLesson; shown: Shown },
  message: LessonMessage,
  { signature: page = '', _uid: uid }: Origin,
  store: Storing,
) {
  const { db } = editor
  const cleaned = cleanMessage(shown.lesson, message)
  const key = findRefusal(shown.lesson, cleaned)
  if (key) throw refusal(409, key)
  const revision = written.revision + 1
  const lesson = { ...applyLessonMessage(shown.lesson, cleaned), revision }
  checkCards({ before: shown.lesson, after: lesson, messages: [cleaned] })
  const latest = notePlayed(shown.lesson, lesson, written)
  spendOnWork(editor, JSON.stringify(latest).length)
  const { id, changes } = db.together(() => {
    writeLesson(db, written, { ...written, revision })
    noteApplied(editor, written.id, { page, uid, revision })
    return store(latest)
  })
  keepShown(db, id, { lesson, changes })
  return { ...cleaned, revision }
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

/** A page is about to present the lesson: it finds what the running session has played with there, and nothing older. */
export function prepareBoard(call: PlayerCall, lessonId: string): void {
  const { db, now, user } = call
  dropEndedBoards(call, user.id)
  const board = findBoard(db, lessonId, user.id, CLASS_BOARD)
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (board && board.trackerId !== session?.trackerId) drop(call, board)
}

/** The teacher's session presents the lesson now. Another class than before begins anew, also when the page stays open. */
export function bindBoard(call: PlayerCall, lessonId: string): void {
  const { db, now, user } = call
  const board = findBoard(db, lessonId, user.id, CLASS_BOARD)
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (!board || !session || board.trackerId === session.trackerId) return
  const formerId = db.value<string | null>('SELECT class_id FROM session_tracker WHERE id = ?', board.trackerId)
  if (formerId && session.classId && formerId !== session.classId) drop(call, board)
  else db.run('UPDATE lesson_board SET tracker_id = ? WHERE id = ?', session.trackerId, board.id)
}

/** Drops this person's boards that neither a running session has nor a page shows. */
export function dropEndedBoards(call: Pick<SessionCall, 'db' | 'bus'>, accountId: string): void {
  const { db, bus } = call
  const isRunning = 'SELECT 1 FROM class_session WHERE tracker_id = lesson_board.tracker_id AND started_at > 0'
  const ended = db.all<Board>(`${SELECT} WHERE account_id = ? AND NOT EXISTS (${isRunning})`, accountId)
  for (const board of ended) if (!isOpenTo(bus, board.lessonId, accountId)) drop(call, board)
}

/** Pages that still show it, or have just loaded it, learn by the revisions that the lesson is as it is written. */
function drop({ db, bus }: Pick<SessionCall, 'db' | 'bus'>, board: Board): void {
  const written = readLesson(db, board.lessonId)!
  const messages = diffLessons(readShown(db, board, written).lesson, written)
  db.together(() => {
    db.run('DELETE FROM lesson_board WHERE id = ?', board.id)
    writeLesson(db, written, { ...written, revision: written.revision + messages.length })
  })
  kept.get(db)?.delete(board.id)
  messages.forEach(({ type, data }, index) => {
    publish({ bus }, board, { type, data: toWireData(data) }, written.revision + 1 + index)
  })
}

/** All pages count the lesson's revisions. Only those with this board take the change. */
function publish(
  { bus }: Pick<SessionCall, 'bus'>,
  { lessonId, accountId, name }: Pick<Board, 'lessonId' | 'accountId' | 'name'>,
  message: { type: string; data: object },
  revision: number,
): void {
  const data = { ...message.data, lessonId }
  const board = boardAddress(accountId, name)
  bus.publish(lessonAddress(lessonId), { ...message, data, uncompressed: true, revision, board })
}

function findBoard(db: Store, lessonId: string, accountId: string, name: string): Board | undefined {
  return db.one(`${SELECT} WHERE lesson_id = ? AND account_id = ? AND name = ?`, lessonId, accountId, name)
}

function openBoard({ db, now, user }: Pick<Editor, 'db' | 'now' | 'user'>, lessonId: string, name: string): Board {
  const [session] = findRunningOfTeacher(db, user.id, now)
  const trackerId = session && presentedIdOf(session) === lessonId ? session.trackerId : null
  const sql = 'INSERT INTO lesson_board (lesson_id, account_id, name, tracker_id) VALUES (?, ?, ?, ?)'
  db.run(sql, lessonId, user.id, name, name === CLASS_BOARD ? trackerId : null)
  return findBoard(db, lessonId, user.id, name)!
}

function readShown(db: Store, board: Board | undefined, written: StoredLesson): Shown {
  if (!board) return { lesson: written, changes: new Map() }
  const known = kept.get(db)?.get(board.id)
  if (known?.lesson.revision === written.revision) return known
  const changes = known?.changes ?? readChanges(db, board.id)
  const shown = { lesson: withPlayed(written, changes.values()), changes }
  keepShown(db, board.id, shown)
  return shown
}

function keepShown(db: Store, boardId: number, shown: Shown): void {
  const boards = kept.get(db) ?? new Map<number, Shown>()
  kept.set(db, boards)
  keepLatest(db, boards, boardId, shown)
}

function readChanges(db: Store, boardId: number): Shown['changes'] {
  const rows = db.values<string>('SELECT content FROM lesson_board_change WHERE board_id = ?', boardId)
  return new Map(rows.map((content) => JSON.parse(content)).map((one: PlayedComponent) => [one.id, one]))
}

function storeChanges(
  db: Store,
  boardId: number,
  known: Shown['changes'],
  latest: readonly PlayedComponent[],
): Shown['changes'] {
  const changes = new Map(known)
  for (const change of latest) {
    changes.set(change.id, change)
    const sql = 'INSERT OR REPLACE INTO lesson_board_change VALUES (?, ?, ?)'
    db.run(sql, boardId, change.id, JSON.stringify(change))
  }
  return changes
}
