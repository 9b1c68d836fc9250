// @vitest-environment happy-dom
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findButton } from '#builder/testing/render.ts'
import { lang } from '#foundation/locale/lang.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { LegacyCommentList } from './LegacyCommentList.tsx'
import { SocialService } from './SocialService.ts'

// The list draws whenever the school answers.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)

/**
 * Signs in first, as the requests of the tests are made as that user, then looks up a lesson whose
 * id serves as the page id.
 */
async function openLesson() {
  const { server, signIn } = await openTestPage()
  await signIn()
  return server.db.one<{ id: string }>(
    "SELECT id FROM drive_entry WHERE name = 'Fractions' AND object_type = 'LESSON'",
  )!
}

/**
 * Mounts the list in a root of its own and resolves with the controller, which
 * `onComponentDidLoad` hands over, so a test can call `set` and `isDirty` on it directly.
 */
async function show(config: object) {
  const onComponentDidLoad = vi.fn<(list: LegacyCommentList) => void>()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // Unmounting after the test keeps this list out of the document-wide queries of the next one.
  onTestFinished(() => root.unmount())
  root.render(<LegacyViewRenderer controller={LegacyCommentList} {...{ config, onComponentDidLoad }} />)
  await vi.waitUntil(() => onComponentDidLoad.mock.lastCall)
  return onComponentDidLoad.mock.lastCall![0]
}

const shownTexts = () => [...document.querySelectorAll('.ov-comment__text')].map(({ textContent }) => textContent)

test("an item's comments come page by page, and a new one within the limit comes first", async () => {
  const item = await openLesson()
  // Added in the order a, b, c. The newest comes first, so the first page of two holds c and b.
  for (const content of 'abc') await SocialService.addPost(item.id, { content })
  const list = await show({ item, contextType: 'RESOURCE', pagination: { pageSize: 2 } })
  await expect.poll(shownTexts).toEqual(['c', 'b'])
  findButton(lang.drive.details.comments.more)?.click()
  await expect.poll(shownTexts).toEqual(['c', 'b', 'a'])

  // 1,001 characters are refused before sending: the button is off, yet the draft still counts as
  // unsaved.
  list.set('draft', 'x'.repeat(1001))
  await expect.poll(() => document.body.textContent).toContain(lang.comment.error.tooLong)
  expect([findButton('Send')?.disabled, list.isDirty()]).toEqual([true, true])
  // Markup must come out as typed: the text content below includes the tags, which it wouldn't if
  // they were read as HTML.
  list.set('draft', '<b>d</b>')
  await expect.poll(() => findButton('Send')?.disabled).toBe(false)
  findButton('Send')?.click()
  await expect.poll(shownTexts).toEqual(['<b>d</b>', 'c', 'b', 'a'])
  expect(list.isDirty()).toBe(false)
})

test("a teacher's latest comments are only to read", async () => {
  await openLesson()
  await show({ contextType: 'OWNER', pagination: { pageSize: 7 } })
  await expect.poll(shownTexts).toHaveLength(7)
  expect(document.querySelectorAll('button, textarea')).toHaveLength(0)
})

test('an empty post is not sent, and comments get their authors’ names', async () => {
  const { id } = await openLesson()
  // The rejection carries the plain value false and not an Error, hence `toBe(false)`.
  await expect(SocialService.addPost(id, { title: '', content: '', resourceIds: [] })).rejects.toBe(false)
  await SocialService.addPost(id, { content: 'Good' })
  expect((await SocialService.findComments(id)).data).toMatchObject([{ authorName: 'Maya Lindqvist' }])
})
