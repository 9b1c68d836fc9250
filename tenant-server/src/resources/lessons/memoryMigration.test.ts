/*
 * Migrates a database in memory in two stages, with rows written in between, to show which
 * remembered changes the later steps keep.
 */
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import { migrate } from '../../store/migrate.ts'

const STEPS = import.meta.glob<string>('./*.sql', { query: '?raw', import: 'default', eager: true })
/**
 * Paths compare as text, so a step whose name begins with this stamp sorts after it and waits for
 * the second run.
 */
const isEarlier = ([file]: [string, string]) => file < './202612310045'
const YEAR = 365 * 86_400_000

test('a school still knows its latest changes after the update, also where its clock has once been ahead', () => {
  const db = new Database(':memory:')
  onTestFinished(() => void db.close())
  migrate(db, Object.fromEntries(Object.entries(STEPS).filter(isEarlier)))
  db.exec("INSERT INTO lesson (id, content) VALUES ('lesson', '{}')")
  // Revision 0 is a year old, 1 is from now and 2 lies a year ahead; only 0 may be gone
  // afterwards.
  for (const [revision, time] of [-YEAR, 0, YEAR].entries()) {
    const at = Date.now() + time
    db.prepare("INSERT INTO lesson_message VALUES ('lesson', ?, ?, ?, 'page', NULL)").run(`${revision}`, revision, at)
    db.prepare("INSERT INTO lesson_removed VALUES ('lesson', ?, 'page', ?, '[]')").run(revision, at)
  }
  migrate(db, STEPS)
  const left = (table: string) => db.prepare(`SELECT revision FROM ${table} ORDER BY revision`).pluck().all()
  expect([left('lesson_message'), left('lesson_removed')]).toEqual([
    [1, 2],
    [1, 2],
  ])
})
