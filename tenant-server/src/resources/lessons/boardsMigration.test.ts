import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import type { Component } from '#lesson/model/Component.ts'
import { openComponent } from '#lesson/model/storedForm.ts'
import { box } from '#lesson/model/testing/sampleLesson.ts'
import { migrate } from '../../store/migrate.ts'

const STEPS = import.meta.glob<string>('./*.sql', { query: '?raw', import: 'default', eager: true })
const isEarlier = ([file]: [string, string]) => file < './202612280540'

test('a lesson that a class was playing with is again as it was written, with what was typed meanwhile', () => {
  const db = new Database(':memory:')
  onTestFinished(() => void db.close())
  migrate(db, Object.fromEntries(Object.entries(STEPS).filter(isEarlier)))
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
  const played = [
    { id: 'moved', was: moved, became: at(moved!, 700) },
    { id: 'clone', became: clone },
    { id: 'typedClone', became: typedClone },
    { id: 'removed', was: removed },
    { id: 'made' },
  ]
  for (const one of played) {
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
