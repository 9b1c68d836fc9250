import type Database from 'better-sqlite3'

/**
 * Every resource brings its own steps, named by the UTC minute in which they were written:
 * `resources/lessons/202612261230-lessons.sql`. A step that has landed never changes, and neither does its name.
 */
const STEPS = import.meta.glob<string>('../resources/*/*.sql', { query: '?raw', import: 'default', eager: true })

/** Stores know the earliest steps by these names. They come first, in this order. */
const NUMBERED_STEPS = [
  'accounts/1-accounts.sql',
  'analytics/1-clicks.sql',
  'classes/1-classes.sql',
  'configuration/1-school.sql',
  'drive/1-drives.sql',
  'files/1-files.sql',
  'marketplace/1-products.sql',
  'profile/1-profile.sql',
  'sessions/1-sessions.sql',
  'signInProviders/1-identities.sql',
  'videoMarks/1-marks.sql',
  'accounts/2-email.sql',
  'passwordReset/2-reset.sql',
  'sessions/2-cards.sql',
  'accounts/3-former-passwords.sql',
]

/** Brings a store to the current form, by all its missing steps in the order of their minutes, or leaves it as it is. */
export function migrate(database: Database.Database, steps: Record<string, string> = STEPS): void {
  const known = new Map(Object.entries(steps).map(([file, sql]) => [file.replace(/^.*resources\//, ''), sql]))
  database.exec('CREATE TABLE IF NOT EXISTS migration (step TEXT PRIMARY KEY) WITHOUT ROWID')
  const done = database.prepare<[], string>('SELECT step FROM migration').pluck().all()
  const unknown = done.find((step) => !known.has(step))
  if (unknown) throw new Error(`This school's data were written by a newer version of the program (${unknown}).`)
  const open = Array.from(known, ([step, sql]) => ({ step, sql, place: placeOf(step) }))
    .filter(({ step }) => !done.includes(step))
    .sort((a, b) => a.place - b.place || (a.step < b.step ? -1 : 1))
  if (open.length === 0) return

  // While they hold, dropping a table to rebuild it deletes its children. Inside a transaction they can't be switched.
  database.pragma('foreign_keys = OFF')
  try {
    database.transaction(() => {
      for (const { step, sql } of open) runStep(database, step, sql)
      const orphan = database.prepare<[], { table: string; parent: string }>('PRAGMA foreign_key_check').get()
      if (orphan) throw new Error(`The steps leave rows of ${orphan.table} without their ${orphan.parent}`)
    })()
  } finally {
    database.pragma('foreign_keys = ON')
  }
}

function runStep(database: Database.Database, step: string, sql: string): void {
  try {
    database.exec(sql)
  } catch (cause) {
    throw new Error(`${step} failed: ${cause}`, { cause })
  }
  database.prepare('INSERT INTO migration (step) VALUES (?)').run(step)
}

function placeOf(step: string): number {
  if (NUMBERED_STEPS.includes(step)) return NUMBERED_STEPS.indexOf(step)
  const minute = /\/(\d{12})-[^/]+\.sql$/.exec(step)?.[1]
  if (!minute) throw new Error(`${step} must be named by its UTC minute, like "202612261230-lessons.sql"`)
  return Number(minute)
}
