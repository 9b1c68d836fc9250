import { findWrittenPiece } from '#lesson/commands/findWrittenPiece.ts'
import type { Component } from '#lesson/model/Component.ts'
import { isPollCard } from '#lesson/model/cardKinds.ts'
import { findCardById, findCardOfComponent } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { diffLessons } from '#lesson/model/messages/diffLessons.ts'
import { findRefusal } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { namedByMessage } from '#lesson/model/messages/namedByMessage.ts'
import { toWireData } from '#lesson/model/messages/toWireData.ts'
import { isRemoval, writtenOn } from '#lesson/model/messages/writtenOn.ts'
import { boardAddress, CLASS_BOARD, type SentFromBoard } from '../../../contract/lessons.ts'
import type { User } from '../../auth/users.ts'
import { spendOnWork } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { findRunningOfTeacher, presentedIdOf, type SessionCall } from '../sessions/records.ts'
import { type BoardChange, isMadeToStay, noteChanges, withBoard } from './boardChanges.ts'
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

/** The lesson as a board shows it, and what makes the difference, by the components' ids. */
interface Shown {
  lesson: StoredLesson
  changes: ReadonlyMap<string, BoardChange>
}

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
    const latest = keepWritten(editor, entry, { written, shown }, message)
    changeLesson(editor, entry, [message], origin, seen)
    if (latest.length === 0) return
    const { id, changes } = db.together(() => store(latest))
    keepShown(db, id, { ...shown, changes })
  } else {
    const { type, data, revision } = play(editor, { written, shown }, message, origin, store)
    publish(editor, { lessonId: written.id, accountId: user.id, name }, { ...origin, type, data }, revision)
  }
}

type Storing = (changes: readonly BoardChange[]) => { id: number; changes: Shown['changes'] }

/**
 * Brings what was only played with into the lesson before somebody writes in it. Answers with what the board has to remember
 * once that is done.
 */
function keepWritten(
  editor: Editor,
  entry: Entry,
  { written, shown }: { written: StoredLesson; shown: Shown },
  message: LessonMessage,
): BoardChange[] {
  const { piece, stack } = findWritten(shown, message)
  const played = [...piece, ...stack]
  if (played.length > 0) changeLesson(editor, entry, diffLessons(written, withBoard(written, played)))
  const gone = isRemoval(message) ? findCopies(shown, message) : []
  const made = [...piece, ...gone, ...madeBy(message)].map(({ id, cardId }) => ({ id, cardId }))
  return [...stack.map((one) => ({ ...one, was: one.became })), ...made]
}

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
  const latest = noteChanges(shown.lesson, lesson, written)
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

/**
 * Whether a change belongs to the lesson: what is typed, drawn and added does, and so does whatever is done to that in the
 * same class. A copy that the class has made of a piece is only played with until somebody writes in it.
 */
function isWriting(shown: Shown, message: LessonMessage, isPlayed: boolean): boolean {
  const { lesson, changes } = shown
  const named = namedByMessage(message)
  if (!isPlayed) {
    const copies = findCopies(shown, message)
    return named.length === 0 || copies.length < named.length || writtenOn(message).length > 0
  }
  const isOfLesson = (card: Card | undefined) => isPollCard(card) || isMadeToStay(changes.get(card?.id ?? ''))
  const { cardId } = Object(message.data)
  if (named.length === 0) return Boolean(cardId) && isOfLesson(findCardById(lesson, cardId))
  return named.every((id) => isMadeToStay(changes.get(id)) || isOfLesson(findCardOfComponent(lesson, id)))
}

/** What was only played with until somebody writes in it. */
function findWritten({ lesson, changes }: Shown, message: LessonMessage) {
  const find = (id: string) => changes.get(id)
  const found = writtenOn(message).map((id) =>
    findWrittenPiece(findCardOfComponent(lesson, id)?.components ?? [], id, find),
  )
  const played = (components: Component[]) => components.flatMap(({ id }) => find(id) ?? [])
  return { piece: played(found.flatMap(({ piece }) => piece)), stack: played(found.flatMap(({ stack }) => stack)) }
}

/** Of the components that a message names, those which only the board has. */
function findCopies({ changes }: Shown, message: LessonMessage): BoardChange[] {
  return namedByMessage(message).flatMap((id) => {
    const known = changes.get(id)
    return known?.became && !known.was ? known : []
  })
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
  return findBoard(db, lessonId, user.id, name)!
}

function readShown(db: Store, board: Board | undefined, written: StoredLesson): Shown {
  if (!board) return { lesson: written, changes: new Map() }
  const known = kept.get(db)?.get(board.id)
  if (known?.lesson.revision === written.revision) return known
  const changes = known?.changes ?? readChanges(db, board.id)
  const shown = { lesson: withBoard(written, [...changes.values()]), changes }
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
  return new Map(rows.map((content) => JSON.parse(content)).map((one: BoardChange) => [one.id, one]))
}

function storeChanges(
  db: Store,
  boardId: number,
  known: Shown['changes'],
  latest: readonly BoardChange[],
): Shown['changes'] {
  const changes = new Map(known)
  for (const change of latest) {
    changes.set(change.id, change)
    const sql = 'INSERT OR REPLACE INTO lesson_board_change VALUES (?, ?, ?)'
    db.run(sql, boardId, change.id, JSON.stringify(change))
  }
  return changes
}
