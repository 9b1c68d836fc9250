/*
 * Feeds migrate small sets of steps in place of the program's own, against stores in memory. Most
 * tests begin with a store that has had the two steps of FIRST, then add or take away one and look
 * at the names in mark, whose rows hang on a lesson by a cascading foreign key.
 */
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { migrate } from './migrate.ts'

const FIRST = {
  'lessons/202601010900-lessons.sql': "CREATE TABLE lesson (id TEXT PRIMARY KEY); INSERT INTO lesson VALUES ('a')",
  'marks/202601010901-marks.sql': `CREATE TABLE mark (name TEXT, lesson TEXT REFERENCES lesson ON DELETE CASCADE);
    INSERT INTO mark VALUES ('intro', 'a')`,
}

function olderStore() {
  const database = new Database(':memory:')
  migrate(database, FIRST)
  return database
}

const marksOf = (database: Database.Database) => database.prepare('SELECT name FROM mark').pluck().all()

test.each([
  ['an older store', olderStore],
  ['a fresh store', () => new Database(':memory:')],
])('%s gets its missing steps once, by their minutes whatever their resource', (_, open) => {
  const database = open()
  // By name, answers would run before polls and fail, as its SQL counts the rows of poll. The
  // minutes 0900 and 0901 put polls first, which turns 'intro' into 'INTRO0'; a second run of the
  // step would give 'INTRO00'.
  const later = {
    'answers/202602010901-seen.sql': 'UPDATE mark SET name = upper(name) || (SELECT count(*) FROM poll)',
    'polls/202602010900-polls.sql': 'CREATE TABLE poll (id TEXT)',
    ...FIRST,
  }
  migrate(database, later)
  migrate(database, later)
  expect(marksOf(database)).toEqual(['INTRO0'])
})

test('a step that rebuilds a table keeps its children, which go with their parent afterwards', () => {
  const database = olderStore()
  // With foreign keys on, DROP TABLE would delete the marks by cascade. The DELETE further down
  // shows that they are on again.
  migrate(database, {
    ...FIRST,
    'lessons/202602010900-titles.sql': `CREATE TABLE rebuilt (id TEXT PRIMARY KEY, title TEXT);
      INSERT INTO rebuilt SELECT id, '' FROM lesson; DROP TABLE lesson; ALTER TABLE rebuilt RENAME TO lesson`,
  })
  expect(marksOf(database)).toEqual(['intro'])
  database.exec('DELETE FROM lesson')
  expect(marksOf(database)).toEqual([])
})

test.each([
  ['fails', 'marks/202602010900-x.sql', 'DELETE FROM mark; INSERT INTO nowhere VALUES (1)', 'nowhere'],
  ['leaves orphans', 'marks/202602010900-x.sql', "UPDATE mark SET name = 'x', lesson = 'b'", 'without their lesson'],
  ['has no minute', 'marks/2-x.sql', 'DELETE FROM mark', 'UTC minute'],
])('a step that %s leaves no trace', (_, step, sql, complaint) => {
  const database = olderStore()
  expect(() => migrate(database, { ...FIRST, [step]: sql })).toThrow(complaint)
  // Had the failed step been recorded, this call would throw, as FIRST doesn't have it.
  migrate(database, FIRST)
  expect(marksOf(database)).toEqual(['intro'])
})

test('refuses a store that is newer than the program', () => {
  const { 'marks/202601010901-marks.sql': _, ...older } = FIRST
  expect(() => migrate(olderStore(), older)).toThrow('newer version')
})
