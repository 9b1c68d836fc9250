// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root } from '#strings/root.ts'
import { LARGEST_UPLOAD } from '#tenant-server/contract/paths.ts'
import { rubricOf } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { dataOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import type { RichTextResourcePicker } from '../choosers/RichTextResourcePicker.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { DriveItemForm } from './DriveItemForm.tsx'

// Fills the shared `lang` object in place, so that modules that have imported it already see the
// strings too.
Object.assign(lang, root)

// Runs against the test server with two sessions, so the deletion reaches the store without this
// form hearing of it.
test('properties are stored though another window has deleted the item while they were written', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  onTestFinished(clearNotices)
  const other = await server.signIn('teacher')
  const { categoryObjectId: id } = await dataOf<{ categoryObjectId: string }>(other, 'POST /rubric/save', rubricOf(2))
  const form = new DriveItemForm({ item: { id, objectType: 'RUBRIC', name: 'Essay rubric' } })
  form._onFormChanged({ name: 'Essays of the whole term' })
  // The order matters: the form has taken its change before the item goes, and saves only
  // afterwards. The entry is expected back with `deleted` 0 and the new name, thanks to
  // `outliveDeletion` in `_updateItem`.
  await dataOf(other, 'POST /drive/delete', [{ id }])
  await form._onPrimaryActionClick()
  expect(server.db.all('SELECT deleted, name FROM drive_entry WHERE id = ?', id)).toEqual([
    { deleted: 0, name: 'Essays of the whole term' },
  ])
})

test('a cover that is still on its way when Save is pressed is stored with the rest', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const arriving = withResolvers<{ data: { id: string } }>()
  // The upload hangs on a promise that the test settles itself, which keeps the cover on its way
  // for as long as needed.
  vi.spyOn(FetchClient, 'upload').mockReturnValue(arriving.promise as never)
  const store = vi.spyOn(ResourceProviderService, 'updateMetaData').mockResolvedValue({ data: [] } as never)
  const form = await chooseCover()
  // Not awaited here, since saving waits for the cover and the cover arrives only on the next
  // line. Awaiting it at once would hang the test.
  const saving = form._onPrimaryActionClick()
  arriving.resolve({ data: { id: 'photo' } })
  await saving
  expect(store).toHaveBeenCalledWith(expect.objectContaining({ thumbnailResource: { id: 'photo' } }))
})

test('whoever chooses a cover that the school refuses reads how large one may be', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  vi.spyOn(FetchClient, 'upload').mockRejectedValue(new Error('too large'))
  await chooseCover()
  // The limit is divided by 2 ** 20 to turn bytes into megabytes: 10485760 would read as 10.
  await vi.waitFor(() => expect(document.body.textContent).toContain(`at most ${LARGEST_UPLOAD / 2 ** 20} MB`))
})

test('a notebook’s page takes headings, and pictures from the drive', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const form = new DriveItemForm({ item: { id: 'a', objectType: 'NOTE', name: 'Day 1' } })
  const prompted = vi.fn<(request: { panel: RichTextResourcePicker }) => void>()
  form.bind(form.EVENTS.PROMPT, prompted)
  await form.render(document.body)
  onTestFinished(() => form.destroy())
  const tool = (name: string) => document.querySelector<HTMLButtonElement>(`.toolbar-group [title="${name}"]`)
  // The toolbar is disabled at first, so the test waits for one of its buttons before it clicks
  // another.
  await vi.waitFor(() => expect(tool('Paragraph Format')?.disabled).toBe(false))
  tool('Add Resource')?.click()
  await vi.waitFor(() => expect(prompted).toHaveBeenCalled())
  const { panel } = prompted.mock.lastCall![0]
  // Stands in for a person's choice in the dialog: the form receives the same event, with markup
  // in `htmlValue`, that the picker's `announce` sends.
  panel.trigger(panel.EVENTS.RESOURCE_SELECT, { htmlValue: '<img src="/fundara/resource/b">' })
  expect(form.getFormValue()).toMatchObject({ noteContent: expect.stringContaining('/fundara/resource/b') })
})

/**
 * Renders a form for a rubric and puts a photo into its cover field. `FetchClient.upload` must be
 * mocked before the call, because the change event sets off the upload.
 */
async function chooseCover(): Promise<DriveItemForm> {
  const form = new DriveItemForm({ item: { id: 'a', objectType: 'RUBRIC', name: 'Essay rubric' } })
  await form.render(document.body)
  // Removes the form after the test, so that the next one's query for the cover input doesn't find
  // this one.
  onTestFinished(() => form.destroy())
  const input = document.querySelector<HTMLInputElement>('.ov-cover-field input')!
  const photo = new DataTransfer()
  photo.items.add(new File(['photo'], 'photo.jpg', { type: 'image/jpeg' }))
  Object.defineProperty(input, 'files', { value: photo.files })
  // It has to bubble, because React listens at the root of the tree and not on the input itself.
  input.dispatchEvent(new Event('change', { bubbles: true }))
  return form
}
