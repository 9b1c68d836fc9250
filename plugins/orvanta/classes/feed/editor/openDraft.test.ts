// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { describeText } from './describeText.ts'
import { openDraft } from './openDraft.ts'
import type { BegunPost } from './PostDraft.ts'

const FEED = 'maya maths'

beforeEach(() => localStorage.clear())

const openTab = () => openDraft(FEED, new TabDrafts<BegunPost>('post', { staysOnDevice: true }))
/** As the browser tells the other tabs. */
const tell = () => window.dispatchEvent(new StorageEvent('storage', { key: `begun/post/${FEED}` }))

test('two open tabs write one post, and once it is sent it stands in neither', async () => {
  const [first, second] = [openTab(), openTab()]
  const members = [{ id: 'maths' }] as never
  first.chooseRecipients(members)
  first.changeText(describeText('<p>Homework: page 3</p>', ''))
  tell()
  second.changeText(describeText('<p>Homework: page 3 and 4</p>', second.text))
  tell()
  expect([first.rawContent, second.recipients]).toEqual(['Homework: page 3 and 4', members])
  const sent = first.correlationId
  await first.send({ onPostClick: () => {} })
  tell()
  expect(second).toMatchObject({ rawContent: '', hasChanges: false })
  // Under its id the next post would take the place of the first.
  expect(second.correlationId).not.toBe(sent)
})
