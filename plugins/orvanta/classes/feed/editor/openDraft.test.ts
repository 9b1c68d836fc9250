// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { describeText } from './describeText.ts'
import { openDraft } from './openDraft.ts'
import type { BegunPost } from './PostDraft.ts'

const FEED = 'maya maths'

// These drafts stay on the device, so one test's post would be opened by the next.
beforeEach(() => localStorage.clear())

/**
 * Each call stands for a tab with a TabDrafts of its own; the two share localStorage and this
 * window. A browser raises no storage event in the window that wrote, hence the event sent by
 * hand, which reaches both.
 */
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
  // Sending empties the first tab's draft; the second learns of it from the event that follows.
  await first.send({ onPostClick: () => {} })
  tell()
  expect(second).toMatchObject({ rawContent: '', hasChanges: false })
  // Under its id the next post would take the place of the first.
  expect(second.correlationId).not.toBe(sent)
})

test('a tab that follows writes nothing itself, as the other one may be some letters ahead', () => {
  const stored = new Map<string, string>()
  const setItem = vi.fn((key: string, text: string) => void stored.set(key, text))
  const removeItem = vi.fn((key: string) => void stored.delete(key))
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null, setItem, removeItem })
  // The stub has no clear, which beforeEach calls, so it must go even when an expectation fails.
  onTestFinished(() => void vi.unstubAllGlobals())
  const [first, second] = [openTab(), openTab()]
  first.changeText(describeText('<p>Homework</p>', ''))
  tell()
  expect(second.rawContent).toBe('Homework')
  first.changeText(describeText('', first.text))
  tell()
  expect(second.rawContent).toBe('')
  // One write for Homework and one removal for the emptied text, both by the first tab. A follower
  // that stored what it took over would raise these counts.
  expect([setItem.mock.calls.length, removeItem.mock.calls.length]).toEqual([1, 1])
})
