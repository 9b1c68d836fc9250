import type { Page } from 'playwright-core'
import type { Visit } from './harness.ts'
import type { StorySchool } from './StorySchool.ts'

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

/** Opens the page of the demo's product whose name holds these words. */
export function openProduct(visit: (how: Visit) => Promise<Page>, school: StorySchool, words: string, how: Visit = {}) {
  const { id } = school.db.one<{ id: string }>('SELECT id FROM product WHERE instr(name, ?)', words)!
  return visit({ ...how, route: `product/itemId=${id}` })
}
