// @vitest-environment jsdom
import { expect, onTestFinished, test, vi } from 'vitest'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { root } from '#strings/root.ts'
import { ResourceListView } from './ResourceListView.tsx'

Object.assign(lang, root)

/**
 * No total is given, so the list counts the answer as uncounted, and hasNextPage stays true on the
 * last page too.
 */
const found = (...ids: string[]) => ({ data: ids.map((id) => ({ id, title: id })), hasNextPage: true })

// Only a non-empty page of known ids ends the list.
test('a web search ends with a page that only repeats what was found, not with one that has nothing to show', async () => {
  const answers = [found('a', 'b'), found(), found('b', 'c'), found('a', 'b')]
  vi.spyOn(RestClient, 'handle').mockImplementation(async () => answers.shift() as never)
  const list = new ResourceListView({ provider: { sourceType: SOURCE_TYPES.WEB_IMAGE } })
  onTestFinished(() => list.destroy())
  await list.render(document.body)
  list.search('moon', { sourceType: SOURCE_TYPES.WEB_IMAGE })
  await vi.waitFor(() => expect(list.itemsLength()).toBe(2))
  const hasMore = []
  // With 30 rows a page, the empty page 2 still gives a total of 61 and page 3, which adds c,
  // gives 91. Page 4 holds only a and b, so the total falls to 2.
  for (const page of [2, 3, 4]) {
    await list.readPage(page)
    hasMore.push(page < list.source.totalPages)
  }
  expect([hasMore, list.itemsLength()]).toEqual([[true, true, false], 3])
})
