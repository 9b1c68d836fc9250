import { vi } from 'vitest'
import type { Store } from './Store.ts'

/** The steps in which SQLite carries out all that `work` asks of the store, of queries that have these words. */
export async function plansOf(db: Store, work: () => unknown, words = ''): Promise<string[]> {
  const spies = (['one', 'all', 'value', 'values', 'run'] as const).map((name) => vi.spyOn(db, name))
  await work()
  const asked = spies.flatMap(({ mock }) => [...mock.calls]).filter(([sql]) => sql.includes(words))
  for (const spy of spies) spy.mockRestore()
  return asked.flatMap(([sql, ...values]) =>
    db.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, ...values).map(({ detail }) => detail),
  )
}
