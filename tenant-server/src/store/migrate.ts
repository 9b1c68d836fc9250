import type Database from 'better-sqlite3'

/** Every resource brings its own numbered steps, `resources/NAME/1-what.sql`; a step that has landed never changes. */
const STEPS = import.meta.glob<string>('../resources/*/*.sql', { query: '?raw', import: 'default', eager: true })

/** Brings a store to the current form: first the steps numbered 1 of all resources, then 2, and so on. */
export function migrate(database: Database.Database, steps: Record<string, string> = STEPS): void {
  database.exec('CREATE TABLE IF NOT EXISTS migration (step TEXT PRIMARY KEY) WITHOUT ROWID')
  const done = new Set(database.prepare('SELECT step FROM migration').pluck().all())
  const open = Object.entries(steps)
    .map(([file, sql]) => ({ step: file.replace('../resources/', ''), sql }))
    .filter(({ step }) => !done.has(step))
    .sort((a, b) => numberOf(a.step) - numberOf(b.step) || (a.step < b.step ? -1 : 1))
  for (const { step, sql } of open) {
    database.transaction(() => {
      database.exec(sql)
      database.prepare('INSERT INTO migration (step) VALUES (?)').run(step)
    })()
  }
}

function numberOf(step: string): number {
  const number = /\/(\d+)-[^/]+\.sql$/.exec(step)?.[1]
  if (!number) throw new Error(`${step} has no number: name it like "1-marks.sql"`)
  return Number(number)
}
