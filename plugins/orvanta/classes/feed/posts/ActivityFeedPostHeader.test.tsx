// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { attachmentActions } from '../attachments/attachmentActions.ts'
import { AttachmentSchema, FeedPostSchema } from '../model/feedRecords.ts'
import { ActivityFeedPostHeader } from './ActivityFeedPostHeader.tsx'

/**
 * The author is a student because the mark of a withdrawn post is drawn only for one. The time is
 * 15:04, which the tests of the date expect as 3:04pm.
 */
const post = FeedPostSchema({
  verb: 'post',
  createdOn: new Date(2024, 0, 1, 15, 4).getTime(),
  author: { type: 'STUDENT' },
})

// Each row has the viewer's props and the labels expected in the order of the page. A menu with a
// single entry is expected under that entry's own name, "Delete", and one with two as "More
// options".
test.each([
  ['a student who reads', {}, []],
  ['the author', { isAuthor: true }, ['More options']],
  ["a teacher, on a student's post", { isTeacher: true }, ['Delete']],
  ['a teacher, on one that was taken back', { isTeacher: true, retracted: true }, ['Student Deleted', 'Delete']],
  [
    'a teacher, on a delivery',
    { isTeacher: true, verb: 'deliver', shareable: true, userPrivate: true },
    ['My Feed Only', 'More options'],
  ],
  ['a teacher, on her own assignment', { isTeacher: true, isAuthor: true, verb: 'assign' }, ['Delete']],
  ['a preview', { isTeacher: true, retracted: true, previewMode: true }, []],
])('what the header offers %s', async (_, viewer, offered) => {
  // The viewer's props come second, so a row's verb replaces the "post" of the sample.
  await render(<ActivityFeedPostHeader {...post} {...viewer} />)
  // Takes the written mark by its text, and the icon and the menu button by their aria-label.
  const shown = document.querySelectorAll('.ov-post-header__buttons :is(small, [aria-label])')
  expect([...shown].map((one) => one.getAttribute('aria-label') ?? one.textContent)).toEqual(offered)
})

// The two sides of a new year: on the last day of the post's own year the year is left out, a day
// later it is told.
test.each([
  [new Date(2024, 11, 31), 'Mon 1st Jan 3:04pm'],
  [new Date(2025, 0, 1), 'Mon 1st Jan 2024 3:04pm'],
])('on %s a post of January 2024 tells when it was written', async (today, told) => {
  // Only Date is replaced. Timers stay real, so that rendering, which is awaited, isn't held up by
  // a stopped clock.
  vi.useFakeTimers({ toFake: ['Date'], now: today })
  await render(<ActivityFeedPostHeader {...post} />)
  expect(document.querySelector('time')?.textContent).toBe(told)
  vi.useRealTimers()
})

// The header names two recipients at most. Two are therefore a full list and joined by "and"; with
// three, the third goes into the menu and a comma stays.
test.each([
  [2, 'Maths 5B and Maths 5C'],
  [3, 'Maths 5B, Maths 5C'],
])('of %d classes, the named ones end in "and" only if they are all', async (count, text) => {
  const classes = ['Maths 5B', 'Maths 5C', 'Science 5'].map((displayName) => ({ id: displayName, displayName }))
  const { recipients } = FeedPostSchema({ recipients: classes.slice(0, count) })
  await render(<ActivityFeedPostHeader {...post} recipients={recipients} />)
  // The first b in the line is the author, the second holds the recipients.
  expect(document.querySelector('.ov-post-header__line b:nth-of-type(2)')?.textContent).toBe(text)
})

// A row has the attachment, whether a teacher looks, whether it opens at a click, and the menu's
// entries. A poll opens for both, an assessment tracker only for a teacher, and a deleted lesson
// not even for her.
test.each([
  [{ type: 'LESSON' }, false, true, ['Preview Lesson', 'Open Lesson', 'Add to Resources']],
  [{ type: 'LEARNINGACTIVITY', isProtected: true }, false, true, ['Preview Activity', 'Open Activity']],
  [{ type: 'LESSON', deleted: true }, true, false, []],
  [{ type: 'POLL_CARD' }, true, true, []],
  [{ type: 'POLL_CARD' }, false, true, []],
  [{ type: 'ASSESSMENT_TRACKER' }, true, true, []],
  [{ type: 'ASSESSMENT_TRACKER' }, false, false, []],
  [{ type: 'PDF', status: 'ADD_TO_RESOURCES_COMPLETE' }, false, true, ['Download']],
])('what can be done with %o (teacher: %s)', (attachment, isTeacher, opens, entries) => {
  const { open, options } = attachmentActions(AttachmentSchema(attachment), isTeacher, {})
  expect([Boolean(open), options.map(({ text }) => text)]).toEqual([opens, entries])
})

test.each([
  ['walk.mp4', 'onPreviewModalOpen'],
  ['memo.m4a', 'onPreviewModalOpen'],
  ['sheet.pdf', 'onAttachmentDownload'],
])('a recording plays in its place, and other files are downloaded: %s', (title, handler) => {
  const handle = vi.fn()
  // The type is FILE in every row, so only the ending of the title can decide. The one handler
  // passed is the one that must be called.
  attachmentActions(AttachmentSchema({ type: 'FILE', title }), true, { [handler]: handle }).open?.()
  expect(handle).toHaveBeenCalledOnce()
})
