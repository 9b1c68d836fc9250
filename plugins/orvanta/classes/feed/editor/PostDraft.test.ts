// @vitest-environment happy-dom
import '#builder/testing/render.ts'
import { afterEach, expect, test, vi } from 'vitest'
import type { UploadedFile } from '#drive/uploads/FileService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { LARGEST_ATTACHMENT } from '#tenant-server/contract/feed.ts'
import { ActivityFeedController, type NewPost } from '../model/ActivityFeedController.ts'
import { FeedMemberSchema, FeedPostSchema } from '../model/feedRecords.ts'
import { IframelySchema } from '../model/linkRecords.ts'
import { describeText } from './describeText.ts'
import { PostDraft } from './PostDraft.ts'

// The spies sit on the shared ActivityFeedController and ErrorLog, so one left in place would also
// answer in the next test.
afterEach(() => vi.restoreAllMocks())

const maths = FeedMemberSchema({ id: 'maths' })
/**
 * The File itself is empty and only claims its size, so a file above the limit costs no memory.
 */
const fileOf = (name: string, size = 1) => Object.defineProperty(new File([], name), 'size', { value: size })
/**
 * Goes through describeText, so that rawContent and exceedLimit fit the text that the draft is
 * given.
 */
const type = (draft: PostDraft, html: string) => draft.changeText(describeText(html, draft.text))
const statusesOf = (draft: PostDraft) => draft.attachmentList.map(({ status }) => status)

/**
 * Uploads stay open until the test settles them through the uploads list, which is in the order of
 * the calls. Since push gives the new length, that length less one is the place of the entry just
 * added.
 */
function startDraft() {
  const uploads: ReturnType<typeof withResolvers<UploadedFile>>[] = []
  vi.spyOn(ActivityFeedController, 'uploadFile').mockImplementation(
    () => uploads[uploads.push(withResolvers()) - 1]!.promise,
  )
  const draft = new PostDraft()
  draft.set({ defaultRecipients: [maths] })
  const onPostClick = vi.fn<(post: NewPost) => unknown>()
  return { draft, uploads, onPostClick, send: () => draft.send({ onPostClick }) }
}

test('each upload changes its own entry, and a post waits until failed ones are taken out', async () => {
  const { draft, uploads, onPostClick, send } = startDraft()
  // The first file is exactly at the limit and is uploaded. The third is one byte above it and
  // fails without a call, which leaves two uploads. They share a name and are settled in reverse
  // order below, so only the id of an entry can tell where an answer belongs.
  draft.addFiles([fileOf('a.pdf', LARGEST_ATTACHMENT), fileOf('a.pdf'), fileOf('a.pdf', LARGEST_ATTACHMENT + 1)])
  expect([uploads.length, draft.canPost]).toEqual([2, false])
  uploads[1]?.reject('GATEWAY_TIMEOUT')
  uploads[0]?.resolve({ id: 'stored', url: '/file' })
  // Polled, because the draft takes up a settled upload only after its own await.
  await expect
    .poll(() => statusesOf(draft))
    .toEqual(['UPLOAD_COMPLETE', 'UPLOAD_FAILED', 'UPLOAD_FAILED_FILE_TOO_LARGE'])

  // Taken now, as a successful send empties the list and draws a new correlationId.
  const { correlationId, attachmentList } = draft
  await send()
  expect(onPostClick).not.toHaveBeenCalled()
  for (const failed of attachmentList.slice(1)) draft.remove(failed)
  // The first call sets isSending before it awaits anything, so the second returns at once and the
  // host is told once.
  await Promise.all([send(), send()])
  expect(onPostClick.mock.calls).toMatchObject([
    [{ correlationId, attachments: { attachmentList: [{ id: 'stored' }] } }],
  ])
  expect(draft).toMatchObject({ attachmentList: [], recipients: [maths] })
  expect(draft.correlationId).not.toBe(correlationId)
})

test('a refused upload tells why, and one that the network has lost only that it failed', async () => {
  const { draft, uploads } = startDraft()
  draft.addFiles([fileOf('film.mp4'), fileOf('photo.jpg')])
  // A reason given as a string is looked up for its own wording. The TypeError below is no string
  // and gets the general message.
  uploads[0]?.reject('error.too.much.sent')
  uploads[1]?.reject(new TypeError('Failed to fetch'))
  const titles = () => draft.attachmentList.map(({ title }) => title)
  await expect.poll(titles).toEqual([lang.security.errorCodes['error.too.much.sent'], 'Not uploaded'])
})

test('an eleventh attachment is turned down, and a removal makes room', () => {
  const { draft } = startDraft()
  // Uploads under way count towards the limit, failed ones don't. The buttons are disabled at ten
  // already, but the notice waits for the attempt to add another.
  draft.addFiles(Array.from({ length: 10 }, () => fileOf('a.txt')))
  expect(draft).toMatchObject({ disableAttachButtons: true, showTooManyAttachmentsModal: false })
  draft.addResources([{ objectId: 'lesson', objectType: 'LESSON' }])
  expect([draft.attachmentList.length, draft.showTooManyAttachmentsModal]).toEqual([10, true])
  draft.remove(draft.attachmentList[0]!)
  expect(draft.disableAttachButtons).toBe(false)
})

test('a lesson needs no upload; a file of the drive is copied, and marked when that fails', async () => {
  const { draft, onPostClick, send } = startDraft()
  // Only the sheet gets this far: the lesson is complete as soon as it is added.
  vi.spyOn(ActivityFeedController, 'copyResource').mockRejectedValue('error.access.denied')
  draft.addResources([
    { objectId: 'lesson', objectType: 'LESSON' },
    { objectId: 'sheet', objectType: 'PDF' },
  ])
  await expect.poll(() => statusesOf(draft)).toEqual(['UPLOAD_COMPLETE', 'UPLOAD_FAILED'])
  draft.remove(draft.attachmentList[1]!)
  await send()
  // With the sheet gone nothing in the post was uploaded or copied, so it carries no
  // correlationId.
  expect(onPostClick.mock.lastCall?.[0].correlationId).toBe('')
})

test('a typed address is attached once, and stays away once it is removed', async () => {
  const { draft } = startDraft()
  const getIframe = vi.spyOn(ActivityFeedController, 'getIframe')
  getIframe.mockResolvedValue(IframelySchema({ meta: { title: 'Page', canonical: 'https://www.example.org/' } }))
  type(draft, '<p>example.org </p>')
  // Both lookups are under way before either is answered. The typed one is answered first and adds
  // Page; the chosen link, listed since its call, then finds the canonical address taken and
  // removes its own entry.
  await draft.attachLink('https://example.org', 'The same')
  expect(draft.attachmentList).toMatchObject([{ type: 'URL', title: 'Page' }])
  draft.remove(draft.attachmentList[0]!)
  type(draft, '<p>example.org again</p>')
  expect(getIframe).toHaveBeenCalledTimes(2)
})

test('a chosen link is attached although its page cannot be read', async () => {
  const { draft } = startDraft()
  vi.spyOn(ActivityFeedController, 'getIframe').mockRejectedValue(new Error('down'))
  vi.spyOn(ErrorLog, 'warn').mockReturnValue()
  // Without a title a link is added only once its preview is there, so this address leaves no
  // entry beside the chosen one.
  type(draft, '<p>example.com </p>')
  await draft.attachLink('https://example.org/clouds', 'Clouds')
  expect(draft.attachmentList).toMatchObject([{ type: 'URL', title: 'Clouds', url: 'https://example.org/clouds' }])
})

test('a failed send keeps everything, and says so', async () => {
  const { draft, onPostClick, send } = startDraft()
  // A paragraph with only a blank has an empty rawContent once trimmed, so there is nothing to
  // post.
  type(draft, '<p> </p>')
  expect(draft.canPost).toBe(false)
  type(draft, '<p>Hello</p>')
  onPostClick.mockRejectedValue(new Error('down'))
  // The send catches the failure itself, so this await doesn't throw and the draft's errorMsg
  // tells of it.
  await send()
  expect(draft).toMatchObject({ text: '<p>Hello</p>', canPost: true, errorMsg: expect.stringContaining('not be sent') })
})

test('what is typed while a letter is on its way stays with its reader', async () => {
  const { draft, onPostClick, send } = startDraft()
  const ben = FeedMemberSchema({ id: 'ben' })
  draft.chooseRecipients([ben])
  type(draft, '<p>Ben was ill.</p>')
  // Types while send waits for the host. The draft then holds another text than the one sent, so
  // it keeps both the text and Ben.
  onPostClick.mockImplementationOnce(() => type(draft, '<p>Ben was ill. Please call me.</p>'))
  await send()
  expect(draft).toMatchObject({ text: '<p>Ben was ill. Please call me.</p>', recipients: [ben] })
  // The mock's one-time typing is used up: the text is still the one sent, so the field empties
  // and the default recipients return.
  await send()
  expect(draft).toMatchObject({ text: '', recipients: [maths] })
})

test('who is chosen for the next letter while one is on its way stays chosen', async () => {
  const { draft, onPostClick, send } = startDraft()
  const [ben, chloe] = ['ben', 'chloe'].map((id) => FeedMemberSchema({ id }))
  draft.chooseRecipients([ben!])
  type(draft, '<p>Ben was ill.</p>')
  // The choice is compared by identity with the list that was sent. A new array has taken its
  // place, so it outlasts the emptied text.
  onPostClick.mockImplementationOnce(() => draft.chooseRecipients([chloe!]))
  await send()
  expect(draft).toMatchObject({ text: '', recipients: [chloe] })
})

test('a post that was begun before a group was deleted goes to the others, and to nobody in its place', async () => {
  const [red, blue] = ['red', 'blue'].map((id) => FeedMemberSchema({ id }))
  const { draft: left } = startDraft()
  left.chooseRecipients([red!, blue!])
  type(left, '<p>Bring your poster.</p>')
  const draft = new PostDraft(undefined, left.begun)
  draft.set({ defaultRecipients: [maths] })
  draft.keepRecipientsAmong([maths, blue!])
  expect(draft).toMatchObject({ recipients: [blue], canPost: true })
  // Nobody is left, yet the choice stays an empty list instead of becoming undefined. Otherwise
  // recipients would fall back on the default, and what was meant for blue would go to maths.
  draft.keepRecipientsAmong([maths])
  expect(draft).toMatchObject({ recipients: [], canPost: false })
})

test('what is written in an emptied field is another post than the one that may have arrived', async () => {
  const { draft, onPostClick, send } = startDraft()
  onPostClick.mockRejectedValue(new Error('down'))
  // The empty text draws a new id and isn't sent, so four texts make three calls: the first two
  // under one id, Friday under the next.
  for (const text of ['Tuseday', 'Tuesday', '', 'Friday']) {
    type(draft, text)
    await send()
  }
  // Compared by draftId, since correlationId is empty in a post without uploads.
  const [first, corrected, next] = onPostClick.mock.calls.map(([{ draftId }]) => draftId)
  expect([corrected === first, next === first]).toEqual([true, false])
})

test('an edited post can be sent once it differs and is not empty', () => {
  const attachments = { attachmentList: [{ id: 'file' }] }
  const draft = new PostDraft(FeedPostSchema({ text: '<p>Hi</p>', recipients: [maths], attachments }))
  expect(draft.canPost).toBe(false)
  // The ids of the attachments now differ from the stored ones, which counts as a change though
  // the text is the same.
  draft.remove(draft.attachmentList[0]!)
  expect(draft.canPost).toBe(true)
  // It still differs from the stored post, but neither text nor attachment is left to send.
  type(draft, '')
  expect(draft.canPost).toBe(false)
})
