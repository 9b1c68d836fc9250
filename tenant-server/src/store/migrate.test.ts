import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { migrate } from './migrate.ts'

const FIRST = {
  '../resources/marks/1-marks.sql': 'CREATE TABLE mark (name TEXT, lesson TEXT REFERENCES lesson)',
  '../resources/lessons/1-lessons.sql': 'CREATE TABLE lesson (id TEXT PRIMARY KEY)',
}

test('brings an older store up to date and keeps what it holds', () => {
  const database = new Database(':memory:')
  migrate(database, FIRST)
  database.exec("INSERT INTO mark (name) VALUES ('intro')")
  const later = {
    ...FIRST,
    '../resources/lessons/2-titles.sql': "ALTER TABLE lesson ADD COLUMN title TEXT NOT NULL DEFAULT ''",
    '../resources/marks/10-seen.sql': 'UPDATE mark SET name = upper(name) || (SELECT count(*) FROM polls)',
    '../resources/polls/1-polls.sql': 'CREATE TABLE polls (id TEXT)',
  }
  migrate(database, later)
  migrate(database, later)
  expect(database.prepare('SELECT name FROM mark').all()).toEqual([{ name: 'INTRO0' }])
})

test('a step that fails leaves no trace', () => {
  const database = new Database(':memory:')
  const broken = { '../resources/marks/1-marks.sql': 'CREATE TABLE mark (name TEXT); INSERT INTO nowhere VALUES (1)' }
  expect(() => migrate(database, broken)).toThrow('nowhere')
  expect(() => migrate(database, FIRST)).not.toThrow()
})
