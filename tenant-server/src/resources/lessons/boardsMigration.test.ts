/*
 * Brings an in-memory SQLite database to the state just before one migration step, fills it with
 * rows of that time, then runs all steps and compares the `component` rows that result. Rows go in
 * by plain SQL, since the shapes they need belong to the older schema. The second call of
 * `migrate` has to go on where the first one stopped.
 */
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import type { Component } from '#lesson/model/Component.ts'
import { openComponent } from '#lesson/model/storedForm.ts'
import { box } from '#lesson/model/testing/sampleLesson.ts'
import { migrate } from '../../store/migrate.ts'

const STEPS = import.meta.glob<string>('./*.sql', { query: '?raw', import: 'default', eager: true })

/** A school as it was before the step of that minute. */
function openBefore(minute: string) {
  const db = new Database(':memory:')
  onTestFinished(() => void db.close())
  // File names are compared as text, and a longer name sorts after its own beginning. With
  // '202612280540', a file './202612280540…sql' is not smaller than './202612280540', so the step
  // of that very minute is left out too and runs only in the second call.
  migrate(db, Object.fromEntries(Object.entries(STEPS).filter(([file]) => file < `./${minute}`)))
  return db
}

test('a lesson that a class was playing with is again as it was written, with what was typed meanwhile', () => {
  const db = openBefore('202612280540')
  const at = (component: Component, left: number, content = component.blob.content): Component => ({
    ...component,
    styles: { ...component.styles, left },
    blob: { ...component.blob, content },
  })
  db.exec(`INSERT INTO lesson (id, revision, content) VALUES ('lesson', 9, '{}')`)
  db.exec(`INSERT INTO card (id, lesson_id, ordinal, content) VALUES ('card', 'lesson', 0, '{}')`)
  const [moved, clone, typedClone, removed] = ['moved', 'clone', 'typedClone', 'removed'].map((id) =>
    openComponent(box(id)),
  )
  const present = [at(moved!, 700, '<p>Typed</p>'), clone!, at(typedClone!, 100, '<p>Typed</p>')]
  present.forEach(({ id, type, ...content }, position) => {
    db.prepare('INSERT INTO component VALUES (?, ?, ?, ?, ?)').run(id, 'card', position, type, JSON.stringify(content))
  })
  // An entry with `was` alone was removed in play, one with `became` alone was made there, and one
  // with neither came and went. So 'moved' goes back from 700 to 100 but keeps its typed text, the
  // untouched clone goes, and the clone typed on since stays.
  const played = [
    { id: 'moved', was: moved, became: at(moved!, 700) },
    { id: 'clone', became: clone },
    { id: 'typedClone', became: typedClone },
    { id: 'removed', was: removed },
    { id: 'made' },
  ]
  for (const one of played) {
    // All entries name index 1, but only 'removed' has to be put back: it lands between 'moved'
    // and 'typedClone', which shifts to position 2.
    const content = JSON.stringify({ ...one, cardId: 'card', index: 1 })
    db.prepare("INSERT INTO lesson_played VALUES ('lesson', ?, ?)").run(one.id, content)
  }

  migrate(db, STEPS)
  const sql = `SELECT position, id, content ->> '$.styles.left', content ->> '$.blob.content' FROM component ORDER BY position`
  expect(db.prepare(sql).raw().all()).toEqual([
    [0, 'moved', 100, '<p>Typed</p>'],
    [1, 'removed', 100, null],
    [2, 'typedClone', 100, '<p>Typed</p>'],
  ])
})

test('what was written by hand before classes is in the lesson: of each card, what the latest has left there', () => {
  const db = openBefore('202612311331')
  // The steps loaded here don't create `account` and `session_tracker`, so both are made by hand.
  db.exec(`CREATE TABLE account (id TEXT PRIMARY KEY); INSERT INTO account VALUES ('teacher');
    CREATE TABLE session_tracker (id TEXT PRIMARY KEY);
    INSERT INTO lesson (id, revision, content) VALUES ('lesson', 9, '{}');
    INSERT INTO card (id, lesson_id, ordinal, content) VALUES ('a', 'lesson', 0, '{}'), ('b', 'lesson', 1, '{}');
    INSERT INTO component VALUES ('text', 'a', 0, 'text', '{}');
    INSERT INTO lesson_board VALUES (1, 'lesson', 'teacher', NULL, NULL), (2, 'lesson', 'teacher', 'class', NULL)`)
  const write = (board: number, cardId: string, id: string, type: string, ordinal: number, was?: object) => {
    const change = { id, cardId, was, became: { id, type, ordinal, styles: {}, blob: { __groups: [] } } }
    db.prepare('INSERT INTO lesson_board_change VALUES (?, ?, ?)').run(board, id, JSON.stringify(change))
  }
  // Board 2 is the later one and has writing on card 'a', so 'older' is dropped there, while 'b'
  // keeps what board 1 left. Of board 2 only handwriting counts: the text clone, the change to
  // 'text' and the writing on a card that doesn't exist are not taken over. The eraser is inserted
  // before the marker to show that `ordinal` decides the order.
  write(1, 'a', 'older', 'scribble', 10)
  write(1, 'b', 'onlyOne', 'scribble', 10)
  write(2, 'a', 'eraser', 'scribble', 30)
  write(2, 'a', 'marker', 'highlight', 20)
  write(2, 'a', 'clone', 'text', 40)
  write(2, 'a', 'text', 'text', 50, {})
  write(2, 'gone', 'lost', 'scribble', 10)

  migrate(db, STEPS)
  const sql = "SELECT card_id, position, id, content ->> '$.ordinal' FROM component ORDER BY card_id, position"
  expect(db.prepare(sql).raw().all()).toEqual([
    ['a', 0, 'text', null],
    ['a', 1, 'marker', 20],
    ['a', 2, 'eraser', 30],
    ['b', 0, 'onlyOne', 10],
  ])
  const types = db.prepare("SELECT type FROM component WHERE id <> 'text' ORDER BY id").pluck().all() as string[]
  expect(types.map((type) => openComponent({ type }).type)).toEqual(['scribble', 'highlight', 'scribble'])
  // The revision goes from 9 to 10, one step for the whole lesson although two of its cards
  // change.
  expect(db.prepare('SELECT revision FROM lesson').pluck().get()).toBe(10)
})
