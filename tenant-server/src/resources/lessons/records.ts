import type { Component } from '#lesson/model/Component.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson, LessonTheme, NewCard } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'
import { readTemplates } from '#lesson/themes/parseTheme.ts'
import { refusal } from '../../http/refusal.ts'
import { deleteInSlices } from '../../store/deleteInSlices.ts'
import type { Store, Value } from '../../store/Store.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findActivityIds } from '../learningActivities/activityIds.ts'
import { keepWithheld } from '../polls/keepWithheld.ts'
import { readTheme } from '../themes/readTheme.ts'
import { keepLatest } from './keepLatest.ts'

/** A lesson as its own tables hold it: without what its entry in the drive says. */
export type StoredLesson = Lesson & { revision: number }

interface Named {
  fileIds: Set<string>
  activityIds: Set<string>
}

/** A record as its row holds it, with what it names. */
interface Written {
  text: string
  fileIds: string[]
  activityIds: string[]
}

/** Contents of components that are about to be stored. */
const writtenAhead = new WeakMap<Component, Written>()

/** Of many components before the transaction that stores them, so that this is short. */
export function writeAhead(components: readonly Component[]): void {
  for (const component of components) writtenAhead.set(component, write(contentOf(component)))
}

/** The lessons last used stay in memory, so that an edit costs the same however long its lesson is. */
const kept = new WeakMap<Store, Map<string, StoredLesson>>()

/**
 * The lesson that has the cards of all deleted ones until `clearDeletedLessons` comes to them. Nobody opens it: no page can
 * name it.
 */
const DELETED = ''
/** Cards and components that are deleted at once. Each changes pages all over the file. */
const AT_ONCE = 100

/** With the types by name. It asks for no right. The record is shared: change copies of it. */
export function readLesson(db: Store, id: string): StoredLesson | undefined {
  const revision = id === DELETED ? undefined : db.value<number>('SELECT revision FROM lesson WHERE id = ?', id)
  if (revision === undefined) return undefined
  const known = kept.get(db)?.get(id)
  return keep(db, known?.revision === revision ? known : loadLesson(db, id))
}

export function findLessonIdOfCard(db: Store, cardId: string): string | undefined {
  return db.value<string>('SELECT lesson_id FROM card WHERE id = ? AND lesson_id <> ?', cardId, DELETED)
}

export function findCardIdOfComponent(db: Store, componentId: string): string | undefined {
  return db.value<string>('SELECT card_id FROM component WHERE id = ?', componentId)
}

/**
 * Only the card that stands for the lesson in lists: the chosen one, else the first after the first segment. Once its
 * components have `most` bytes, the later ones are left out.
 */
export function readCoverCard(db: Store, lessonId: string, most = Infinity): NewCard | undefined {
  const row = db.one<CardRow>(
    `SELECT * FROM card WHERE id = (
       SELECT id FROM card WHERE lesson_id = ? ORDER BY id IS (
         SELECT content ->> '$.coverCard.id' FROM lesson WHERE id = ?
       ) DESC, ordinal = 0, ordinal LIMIT 1)`,
    lessonId,
    lessonId,
  )
  if (!row) return undefined
  // What is left out isn't even read.
  const rows = db.all<ComponentRow>(
    `SELECT component.* FROM (
       SELECT id AS shown, total(octet_length(content)) OVER (ORDER BY position ROWS UNBOUNDED PRECEDING EXCLUDE CURRENT ROW)
         AS earlier FROM component WHERE card_id = ?
     ) JOIN component ON id = shown WHERE earlier < ? ORDER BY position`,
    row.id,
    most,
  )
  return { ...toCard(row), components: rows.map(toComponent) }
}

/** Writes the rows that differ, in the caller's transaction. Answers with the files and activities that they name. */
export function writeLesson(db: Store, before: StoredLesson | undefined, after: StoredLesson): Named {
  const { id, revision, cards, theme, ...own } = after
  const named: Named = { fileIds: new Set(), activityIds: new Set() }
  const toText = (record: object, { text, fileIds, activityIds } = write(record)) => {
    for (const fileId of fileIds) named.fileIds.add(fileId)
    for (const activityId of activityIds) named.activityIds.add(activityId)
    return text
  }
  // A theme that isn't one of the school's, as a lesson from a file may have, stays with its lesson.
  const themeId = theme && SCHOOL_THEMES.has(theme) ? theme.id : null
  db.run(
    `INSERT INTO lesson (id, revision, theme_id, content) VALUES (?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET revision = excluded.revision, theme_id = excluded.theme_id, content = excluded.content`,
    ...[id, revision, themeId, toText(themeId ? own : { ...own, theme })],
  )
  const differing = (list: Card[], other: Card[]) =>
    getAllCards({ cards: list.filter((card, index) => card !== other[index]) })
  writeCards(db, id, differing(before?.cards ?? [], cards), differing(cards, before?.cards ?? []), toText)
  keep(db, after)
  return named
}

/** How much the database holds of the lessons of these entries, which are a list in JSON. It reads none of it. */
export function countBytes(db: Store, entryIds: string): number {
  const sql = `WITH own AS (
      SELECT card.id, octet_length(card.content) AS bytes FROM drive_entry entry JOIN card ON lesson_id = object_id
      WHERE entry.id IN (SELECT value FROM json_each(?))
    ) SELECT total(bytes) + (
      SELECT total(octet_length(content)) FROM own JOIN component ON card_id = own.id
    ) AS bytes FROM own`
  return db.value<number>(sql, entryIds)!
}

/** Its components may be thousands and its changes gigabytes, and others would wait while they are deleted. */
export function deleteLesson(db: Store, id: string): void {
  keepWithheld(db, 'lesson_id', id)
  db.run("INSERT OR IGNORE INTO lesson (id, content) VALUES (?, '{}')", DELETED)
  db.run('UPDATE card SET lesson_id = ? WHERE lesson_id = ?', DELETED, id)
  db.run('DELETE FROM lesson WHERE id = ?', id)
  db.run('INSERT OR IGNORE INTO deleted_lesson VALUES (?)', id)
  kept.get(db)?.delete(id)
}

/** Deletes some of what the deleted lessons have left. The server calls it each second, and moves the journal in between. */
export async function clearDeletedLessons(db: Store): Promise<void> {
  for (let turn = 0; turn < 20 && db.together(() => clearSome(db)); turn++) await letOthersPass()
  const id = db.value<string>('SELECT id FROM deleted_lesson LIMIT 1')
  if (!id) return
  for (const memory of ['lesson_removed', 'lesson_message'] as const)
    await deleteInSlices(db, memory, 'lesson_id = ?', id)
  db.run('DELETE FROM deleted_lesson WHERE id = ?', id)
}

/** Answers whether there may be more. */
function clearSome(db: Store): boolean {
  for (let room = AT_ONCE; room > 0; ) {
    const cardId = db.value<string>('SELECT id FROM card WHERE lesson_id = ? LIMIT 1', DELETED)
    if (!cardId) return false
    const some = 'SELECT id FROM component WHERE card_id = ? LIMIT ?'
    const count = db.run(`DELETE FROM component WHERE id IN (${some})`, cardId, room)
    if (count < room) db.run('DELETE FROM card WHERE id = ?', cardId)
    room -= count + 1
  }
  return true
}

/** The theme records that were read from the school's table. */
const SCHOOL_THEMES = new WeakSet<LessonTheme>()

export function readLessonTheme(db: Store, id: string | null): LessonTheme | undefined {
  const stored = readTheme(db, id)
  if (!stored) return undefined
  const theme = { ...stored, content: readTemplates(stored.content) }
  SCHOOL_THEMES.add(theme)
  return theme
}

interface CardRow {
  id: string
  teacher_card_id: string | null
  ordinal: number
  content: string
}

interface ComponentRow {
  id: string
  card_id: string
  type: string
  content: string
}

const toCard = ({ id, ordinal, content }: CardRow): NewCard => ({ id, ordinal, ...JSON.parse(content) })
const toComponent = ({ id, type, content }: ComponentRow): Component => ({ id, type, ...JSON.parse(content) })

function loadLesson(db: Store, id: string): StoredLesson {
  const row = db.one<{ revision: number; theme_id: string | null; content: string }>(
    'SELECT * FROM lesson WHERE id = ?',
    id,
  )!
  const rows = db.all<CardRow>('SELECT * FROM card WHERE lesson_id = ? ORDER BY ordinal', id)
  const cards = new Map(rows.map((card) => [card.id, { ...toCard(card), components: [] } as NewCard]))
  const sql = 'SELECT component.* FROM component JOIN card ON card.id = card_id WHERE lesson_id = ? ORDER BY position'
  for (const component of db.all<ComponentRow>(sql, id))
    cards.get(component.card_id)?.components?.push(toComponent(component))
  for (const card of rows) {
    const teacher = cards.get(card.teacher_card_id ?? '')
    if (teacher) teacher.tracks = [...(teacher.tracks ?? []), cards.get(card.id)!]
  }
  const top = rows.flatMap((card) => (card.teacher_card_id ? [] : cards.get(card.id)!))
  const theme = readLessonTheme(db, row.theme_id)
  return {
    ...openLesson({ ...JSON.parse(row.content), id, cards: top }),
    revision: row.revision,
    ...(theme && { theme }),
  }
}

function keep(db: Store, lesson: StoredLesson): StoredLesson {
  const lessons = kept.get(db) ?? new Map<string, StoredLesson>()
  kept.set(db, lessons)
  keepLatest(db, lessons, lesson.id, lesson)
  return lesson
}

function writeCards(
  db: Store,
  lessonId: string,
  before: Card[],
  after: Card[],
  toText: (record: object, written?: Written) => string,
): void {
  const twins = byId(before)
  const wanted = byId(after)
  // All that goes, goes first: what has moved to another card then finds its id free.
  for (const twin of before) {
    const card = wanted.get(twin.id)
    if (!card) {
      keepWithheld(db, 'id', twin.id)
      db.run('DELETE FROM card WHERE id = ?', twin.id)
    }
    if (!card || card.components === twin.components) continue
    const staying = byId(card.components)
    for (const { id } of twin.components) if (!staying.has(id)) db.run('DELETE FROM component WHERE id = ?', id)
  }

  for (const card of after) {
    const twin = twins.get(card.id)
    const place = [card.teacherCard?.id ?? null, card.ordinal ?? 0]
    const own = ownFields(card)
    if (!twin) insertNew(db, 'card', card.id, lessonId, ...place, toText(own))
    else if (twin.ordinal !== card.ordinal || !isShallowEqual(ownFields(twin), own)) {
      db.run(
        'UPDATE card SET teacher_card_id = ?, ordinal = ?, content = ? WHERE id = ?',
        ...place,
        toText(own),
        card.id,
      )
    }
    if (twin?.components === card.components) continue

    const old = byId(twin?.components ?? [])
    card.components.forEach((component, position) => {
      if (twin?.components[position] === component) return
      const { id, type } = component
      if (old.get(id) === component) db.run('UPDATE component SET position = ? WHERE id = ?', position, id)
      else {
        const row = [position, getStoredType(type), toText(contentOf(component), writtenAhead.get(component))]
        writtenAhead.delete(component)
        if (old.has(id)) db.run('UPDATE component SET position = ?, type = ?, content = ? WHERE id = ?', ...row, id)
        else insertNew(db, 'component', id, card.id, ...row)
      }
    })
  }
}

function write(record: object): Written {
  const text = JSON.stringify(record)
  return { text, fileIds: findFileIds(text), activityIds: findActivityIds(text) }
}

function contentOf({ id: _, type: __, ...content }: Component): object {
  return content
}

/** A card's segment follows from its place. */
export function ownFields(card: Card): Record<string, unknown> {
  const { id: _, ordinal: __, segment: ___, ...fields } = card
  return { ...fields, components: undefined, tracks: card.tracks && NO_TRACKS }
}

const NO_TRACKS: readonly Card[] = []

function isShallowEqual(a: Record<string, unknown>, b: Record<string, unknown>): boolean {
  return Object.keys({ ...a, ...b }).every((key) => a[key] === b[key])
}

function insertNew(db: Store, table: 'card' | 'component', id: string, ...row: Value[]): void {
  const insert = () => db.run(`INSERT OR IGNORE INTO ${table} VALUES (?, ?, ?, ?, ?)`, id, ...row)
  claim(insert() || (freeId(db, table, id) && insert()))
}

/** A page may save again what it still shows of a lesson that was deleted. */
function freeId(db: Store, table: 'card' | 'component', id: string): number {
  if (table === 'card') return db.run('DELETE FROM card WHERE id = ? AND lesson_id = ?', id, DELETED)
  const holder = 'SELECT lesson_id FROM card WHERE card.id = card_id'
  return db.run(`DELETE FROM component WHERE id = ? AND (${holder}) = ?`, id, DELETED)
}

/** An id that a page has chosen must not take over what another lesson holds, nor be used twice. */
function claim(inserted: number | boolean): void {
  if (!inserted) throw refusal(409, 'lesson.error.notSaved')
}

function byId<Item extends { id: string }>(items: readonly Item[]): Map<string, Item> {
  const map = new Map(items.map((item) => [item.id, item]))
  claim(map.size === items.length)
  return map
}
