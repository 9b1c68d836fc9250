// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import type { LearningActivityDocument } from '../../document/LearningActivity.ts'
import { LearningActivityCodec } from '../../document/LearningActivityCodec.ts'
import '../forms/tableForms.tsx'
import ActivityBuilderPage from './ActivityBuilderPage.tsx'

// Tells React that updates are wrapped in act, without which it would warn about the environment.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Fills in the texts before anything is rendered, and before the table of cases further down reads
// its messages from lang.
Object.assign(lang, texts)

const root = createRoot(document.body.appendChild(document.createElement('div')))
// The page is unmounted first, so that its cleanup still runs with the timers and mocks of its
// test. The root itself is shared by all tests.
afterEach(async () => {
  await act(async () => root.render(null))
  clearNotices()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * A second call within a test updates the page in the same root, as a change of address would,
 * instead of starting from an empty one.
 */
const show = (params: string[], isLocalApp = false) =>
  act(async () => root.render(<ActivityBuilderPage params={params} config={{ isLocalApp }} videoHelp="" />))
/**
 * Several elements can bear one name, such as the Save button and the Save entry of the menu; the
 * last in the document is taken. If there is none, the click in press throws and the test fails.
 */
const find = (name: string) =>
  [...document.querySelectorAll<HTMLButtonElement>('button, [role=menuitem]')].findLast(
    ({ title, textContent }) => title === name || textContent === name,
  )!
const press = (name: string) => act(async () => find(name).click())
/**
 * Null as long as the table isn't drawn, which the test of the deleted activity relies on.
 */
const cell = () => document.querySelector<HTMLTextAreaElement>('[aria-label="Item, row 1"]')
const status = () => document.querySelector('.ov-builder-header__status')?.textContent
const notice = () => document.querySelector('.ov-notice')?.textContent

/**
 * Waits for the table before typing. The empty act in each attempt lets React apply pending
 * updates before the cell is looked up.
 */
async function type(text: string): Promise<void> {
  await vi.waitFor(() => act(async () => {}).then(() => expect(cell()).not.toBeNull()))
  await act(async () => typeText(cell()!, text))
}

async function choose(entry: string): Promise<void> {
  await press('Open menu')
  await press(entry)
}

test('a new activity is stored once, in its folder, and what is typed meanwhile is neither lost nor called saved', async () => {
  // The test settles these promises itself, and so decides what happens while a save is still
  // under way.
  const answers = [withResolvers<LearningActivityDocument>(), withResolvers<LearningActivityDocument>()]
  const save = vi.spyOn(LearningActivityCodec, 'saveActivity')
  for (const { promise } of answers) save.mockReturnValueOnce(promise)
  await show(['directory', 'folder'])
  expect(status()).toBe('')
  await type('first')
  await press('Save')
  // Pressed while the first save is unanswered. The calls checked at the end show that it goes out
  // later, with the id from the first answer and the text typed since.
  await press('Save')
  await type('second')
  expect(status()).toBe('Saving...')

  await act(async () => answers[0]!.resolve({ id: 'a1' }))
  expect(location.hash).toBe('#!/edit-activity/a1')
  // Stands for the navigation to the new address. The text typed before it must survive.
  await show(['a1'])
  await type('third')
  await act(async () => answers[1]!.resolve({ id: 'a1' }))
  // The first call has no id and the second has 'a1', so the activity is created once and then
  // updated.
  expect(save.mock.calls.map(([{ id, content }, folder]) => [id, content?.[0]?.items[0]?.text, folder])).toEqual([
    [undefined, 'first', 'folder'],
    ['a1', 'second', 'folder'],
  ])
  // 'third' was typed after the second save had taken 'second', so its answer must not mark the
  // activity as saved.
  expect([cell()?.value, status()]).toEqual(['third', 'Unsaved changes'])
})

test('Escape takes nothing that was typed into the properties without a question', async () => {
  await show(['directory'])
  await type('cat')
  await choose('Properties')
  const name = () => document.querySelector<HTMLInputElement>('.ov-activity-properties input')
  await act(async () => typeText(name()!, 'Pets and their young'))
  // The event has to bubble for listeners further up the page to receive it.
  await act(async () => name()!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })))
  // Answering no to the question keeps the modal open, with the name as typed.
  await press(lang.core.confirmation.noBtn)
  expect(name()?.value).toBe('Pets and their young')
})

test('a deleted activity can’t be edited', async () => {
  vi.spyOn(LearningActivityCodec, 'fetchActivity').mockResolvedValue({ id: 'a1', deleted: true })
  await show(['a1'])
  // The notice takes the place of the editor: there is neither a cell to type in nor a save
  // status.
  expect([document.querySelector('[role=alertdialog] h2')?.textContent, cell(), status()]).toEqual([
    'Activity deleted',
    null,
    undefined,
  ])
})

/**
 * Opens an activity in the local app with a fake desktop shell, in which saves and uploads
 * succeed, and types a first change. The shell is returned so that a test can alter its answers or
 * count its calls.
 */
async function showFile() {
  const shell = {
    getActivityById: async () => ({ activity: { id: 'a1' }, filename: '' }),
    setCurrentActivity: vi.fn(),
    saveBuilder: vi.fn(async (): Promise<unknown> => ({ status: 'SUCCESS', filename: 'Pairs' })),
    uploadActivity: vi.fn(async () => {}),
  }
  // Must come before the page is shown, which gets its activity from this service.
  Object.assign(DesktopBridge, { activityService: shell, loginService: { isAuthenticated: () => true } })
  await show(['a1'], true)
  await type('cat')
  return shell
}

// A cancelled save is the user's own choice, so no notice is expected, while a rejection and an
// answer other than SUCCESS both give the file message.
test.each([
  ['fails', () => Promise.reject(new Error('The disk is full')), lang.activity.builder.saveError.fileMsg],
  ['answers anything else', async () => ({ status: 'ERROR' }), lang.activity.builder.saveError.fileMsg],
  ['is cancelled', () => Promise.reject({ errorCode: 'USER_CANCELLED' }), undefined],
])('a save into a file that %s leaves the activity unsaved', async (_, saveBuilder, told) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const shell = await showFile()
  // This save succeeds, so the unsaved status at the end stems from 'cats' and the save that
  // failed.
  await press('Save')
  await type('cats')
  shell.saveBuilder.mockImplementation(saveBuilder)
  await press('Save')
  expect([status(), notice()]).toEqual(['Unsaved changes', told])
})

test('only a saved file is uploaded, one upload at a time, and visibly for a moment', async () => {
  // Only these timer functions are faked; promises still settle by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval'] })
  const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time))
  const shell = await showFile()
  await wait(3000)
  await choose('Upload to Orvanta')
  // 'cat' is typed but not saved, so the upload must not start.
  expect(shell.uploadActivity).not.toHaveBeenCalled()

  await press('Save')
  // The title is taken from the filename in the shell's answer to the save.
  expect(document.querySelector('header h1')?.textContent).toBe('Pairs')
  await choose('Upload to Orvanta')
  // The fake upload finishes at once, yet the status still says uploading after 1400 ms and has
  // changed by 1600 ms. The second request falls within that time and is ignored, which leaves one
  // call.
  await wait(1400)
  await choose('Upload to Orvanta')
  expect(status()).toBe('Uploading...')
  await wait(200)
  expect([status(), notice(), shell.uploadActivity.mock.calls.length]).toEqual([
    'Saved',
    'The activity is in your drive.',
    1,
  ])
})
