import { vi } from 'vitest'
import type { Store } from './Store.ts'

/** The steps in which SQLite carries out all that `work` asks of the store, of queries that have these words. */
export async function plansOf(db: Store, work: () => unknown, words = ''): Promise<string[]> {
  const spies = [vi.spyOn(db, 'one'), vi.spyOn(db, 'all'), vi.spyOn(db, 'run')]
  await work()
  const asked = spies.flatMap(({ mock }) => [...mock.calls]).filter(([sql]) => sql.includes(words))
  for (const spy of spies) spy.mockRestore()
  return asked.flatMap(([sql, ...values]) =>
    db.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, ...values).map(({ detail }) => detail),
  )
}
