// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { root } from '#strings/root.ts'
import { type Arrival, arrivals, choices } from './arrivals.ts'
import { FileService } from './FileService.ts'
import { ARCHIVE_IMPORTERS, IMPORTERS, type Importer } from './IMPORTERS.ts'
import { ImageUriUploadService } from './ImageUriUploadService.ts'
import { ImportUploader } from './ImportUploader.ts'
import { ResourceUploader } from './ResourceUploader.ts'
import { runningImports } from './runningImports.ts'
import { followRunningImports } from './startUpload.ts'
import { type UploadItem, UploadProgressWindow } from './UploadProgressWindow.tsx'

/**
 * Vitest lifts `vi.mock` above the imports, so the stub that its factory hands out has to be made
 * by `vi.hoisted`, which runs just as early.
 */
const sendFile = vi.hoisted(() => vi.fn())
vi.mock('./sendFile.ts', () => ({ sendFile }))

beforeEach(() => {
  Object.assign(lang, root)
  vi.useFakeTimers()
  // Unless a test says otherwise, a sent file is answered with the job id "job", which the
  // importer then asks about.
  sendFile.mockReset().mockResolvedValue({ data: 'job' })
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/** Uploads a file whose job answers with these in turn, and with the last for ever. */
async function follow(answers: (string | Error | object)[], name = 'Rain.pptx', kind: Importer = IMPORTERS.POWERPOINT) {
  // Answers are used up until one is left, and that one repeats. An Error is thrown like a lost
  // request, a string becomes the job's state, and an object goes through whole, so that it can
  // carry reasons.
  const ask = vi.spyOn(RestClient, 'handle').mockImplementation(async () => {
    const answer = answers.length > 1 ? answers.shift() : answers[0]
    if (answer instanceof Error) throw answer
    return typeof answer === 'string' ? { data: answer } : answer
  })
  const importer = new ImportUploader(kind, { folderId: 'f' })
  const window = new UploadProgressWindow()
  window.follow(importer)
  const told: string[] = []
  let row: UploadItem | undefined
  importer.bind(importer.EVENTS.IMPORT_STATUS_MESSAGE, ({ message }: { message: string }) => {
    told.push(TextUtils.get(message))
    // The row is caught while the message arrives, because the window drops rows that went well
    // before the minute below is over.
    row = window.items[0]
  })
  await importer.upload([new File(['x'], name)])
  // One minute of fake time bounds the polling, so `asked` counts the requests made within it.
  await vi.advanceTimersByTimeAsync(60_000)
  return { asked: ask.mock.calls.length, told, row: row ?? window.items[0]!, window }
}

const lost = new Error('lost')

// After the title come the job's answers, the requests expected within the minute, the outcome and
// the messages. A lone "retry" is asked for 60 times, about once a second, while a lone lost
// request brings only 8, because the pauses grow.
test.each<[string, (string | Error)[], number, string | undefined, RegExp[]]>([
  ['ends in any letter case', ['running', 'COMPLETED_WITH_ERRORS'], 2, 'done', [/“Rain” is now a lesson/]],
  ['that has failed is not retrying', ['retry_failed'], 1, 'failed', [/has not become a lesson/]],
  ['announces one retry', ['retry', 'retry', 'completed'], 3, 'done', [/trying again/, /now a lesson/]],
  ['that retries on says so once more', ['retry'], 60, undefined, [/trying again/, /still trying/]],
  ['outlives two lost requests, twice', [lost, lost, 'running', lost, lost, 'completed'], 6, 'done', [/now a lesson/]],
  ['is asked for ever more slowly while nobody answers', [lost], 8, undefined, [/doesn't answer/]],
  ['goes on once somebody does', [lost, lost, lost, 'completed'], 4, 'done', [/doesn't answer/, /now a lesson/]],
])('an import %s', async (_, answers, asked, outcome, told) => {
  // The messages must agree in number too, so one that is told too often fails the test.
  expect(await follow(answers)).toMatchObject({
    asked,
    row: { outcome },
    told: told.map((text) => expect.stringMatching(text)),
  })
})

test.each([
  ['STAFF', 2001, /^This file is larger than 2000 MB/],
  ['STAFF', 2000, /^$/],
  ['STUDENT', 101, /^This file is larger than 100 MB/],
])('before a lesson’s file is sent its size is judged, for %s with %i MB', (userType, megabytes, refusal) => {
  UserStore.user = UserSchema({ id: 'u', userType })
  // The current user is shared state that decides the limit, so it is put back even when the
  // expectation fails.
  onTestFinished(() => {
    UserStore.user = null
  })
  // Overriding the size of an empty file spares the test from building gigabytes. For staff 2000
  // MB is just allowed, 2001 is not.
  const file = Object.defineProperty(new File([], 'Films.ovl'), 'size', { value: megabytes * 1024 * 1024 })
  const [lessons] = ARCHIVE_IMPORTERS
  expect(new ImportUploader(lessons!)._handleBeforeUpload(file) ?? '').toMatch(refusal)
})

test('names of files and of what was left out enter a message as text', async () => {
  // With a reason this status gives "incomplete"; without one, as in the first table, it gives
  // "done". The brackets in both names must come out as entities, and the {1} must stay as it is
  // instead of being filled in.
  const reasons = [{ key: 'error.import.item.unsupported', at: '<i>x' }]
  const { row } = await follow([{ data: 'completed_with_errors', reasons }], '<b>{1}.notebook', IMPORTERS.NOTEBOOK)
  expect([row.outcome, row.message]).toEqual([
    'incomplete',
    expect.stringMatching(/^“&#60;b&#62;\{1\}” is in.*<li>“&#60;i&#62;x”/),
  ])
})

test('what came with a name of its own is called by that', async () => {
  // The server answers with the item itself instead of a job, so the message can name the item and
  // not the file.
  sendFile.mockResolvedValue({ item: { name: 'Whales' } })
  const { told } = await follow([], 'Copy (1).ova', ARCHIVE_IMPORTERS[1])
  expect(told).toEqual([expect.stringContaining('“Whales” is in your folder')])
})

test('after a reload the page takes up the imports that still run, but not those of who had the tab before', async () => {
  const row = { id: 'lesson', name: 'Rain' }
  vi.spyOn(RestClient, 'handle').mockResolvedValue({ data: 'completed', item: row })
  const arrived: unknown[] = []
  arrivals.subscribe(({ item }: Arrival) => arrived.push(item))
  runningImports.add({ jobId: 'job', importerType: 'powerpoint', name: 'Rain.pptx', isUpload: true })
  // The list depends on the current user: a colleague sees nothing, yet the entry is kept and is
  // taken up once the first user is back.
  PageUser.id = 'colleague'
  const seen = runningImports.list()
  PageUser.id = undefined
  expect(seen).toEqual([])
  await followRunningImports()
  await vi.advanceTimersByTimeAsync(2000)
  expect([arrived, runningImports.list()]).toEqual([[row], []])
})

test('the window names failures, closes once all went well, and is back for what goes wrong', async () => {
  const { window, row } = await follow(['completed'])
  expect([window.opened, window.hasUploads]).toEqual([false, false])
  // Without an outcome the row counts as unfinished. Once failed, it must outlast the same minute
  // that took away the row that went well.
  window.addItem({ ...row, outcome: undefined })
  window._uploadFail({ item: { ...row, extension: '', size: 0, message: 'No room' } })
  await vi.advanceTimersByTimeAsync(60_000)
  expect([window.opened, window.items[0]?.outcome]).toEqual([true, 'failed'])

  // Neither the failed row nor Sun, which ends well while the window is closed, may be listed when
  // the window is shown again for Moon.
  window._onCloseClick()
  const [sun, moon] = ['Sun', 'Moon'].map((name) => ({ id: name, name, extension: '', size: 0, message: '' }))
  window.addItem(sun!)
  window._uploadSuccess({ srcItem: sun! })
  window.addItem(moon!)
  window.show()
  expect(window.items.map(({ name }) => name)).toEqual(['Moon'])
})

test('the window goes once the user has chosen something, but not before all went well', async () => {
  const { window, row } = await follow(['completed'])
  const file = { ...row, extension: '', size: 0, message: '' }
  const choose = async () => {
    choices.publish()
    // No time passes here and only pending work runs, so it is the choice that closes the window
    // and not a delay.
    await vi.advanceTimersByTimeAsync(0)
    return window.opened
  }
  window.addItem({ ...row, outcome: undefined })
  window.show()
  const whileSending = await choose()
  window._uploadSuccess({ srcItem: file })
  expect([whileSending, await choose()]).toEqual([true, false])
})

test('a file of another type isn’t sent, and its row can be dismissed', async () => {
  const { row, window } = await follow([], 'Rain.pdf')
  expect([sendFile.mock.calls.length, row.status, row.complete]).toEqual([0, 'Not uploaded', true])
  window._onDismissUpload(row)
  expect(window.hasUploads).toBe(false)
})

test('of many documents that have arrived, the pages of one at a time are asked for', async () => {
  // Requests stay open until the test resolves them, which shows how many run at once.
  const answers: ((answer: unknown) => void)[] = []
  const ask = vi.spyOn(RestClient, 'get').mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  sendFile.mockImplementation(async ({ file }) => ({ data: { objectId: file.name, objectType: 'DOCUMENT' } }))
  const uploader = new ResourceUploader()
  const counted: unknown[] = []
  uploader.bind(uploader.EVENTS.RESOURCE_PAGES_COUNTED, ({ resource }: { resource: { objectId: string } }) => {
    counted.push(resource.objectId)
  })
  await uploader.upload(['sun.txt', 'moon.txt', 'star.txt'].map((name) => new File(['x'], name)))
  // Though a minute passes in each round, the next request comes only after the open one is
  // answered: 1 call, then 2, then 3.
  for (const asked of [1, 2, 3]) {
    await vi.advanceTimersByTimeAsync(60_000)
    expect(ask).toHaveBeenCalledTimes(asked)
    answers[asked - 1]!({ convertedPages: 1 })
  }
  await vi.advanceTimersByTimeAsync(0)
  expect(counted).toEqual(['sun.txt', 'moon.txt', 'star.txt'])
})

test('a scaled picture goes along only when it is smaller, and each base type to its own path', async () => {
  const upload = vi.spyOn(FetchClient, 'upload').mockResolvedValue({ id: 'i', url: 'u', type: 't' } as never)
  const send = (baseType: string, scaled: string) =>
    FileService.uploadFile({ imageData: new Blob(['abc']), baseType, baseId: 'a&b', scaledImage: new Blob([scaled]) })
  // The scaled "a" has 1 byte against the picture's 3 and goes along; "abc" has 3 as well and is
  // left out. The & in the id must be encoded, or it would begin another parameter.
  expect(await send('FILE_GROUP', 'a')).toEqual({ id: 'i', url: 'u', type: 't' })
  await send('USER', 'abc')
  expect(upload.mock.calls.map(([path, form]) => [path, [...form.keys()].join()])).toEqual([
    ['activitystream/file/upload?baseId=a%26b', 'baseId,baseType,file,scaledImage'],
    ['file?baseId=a%26b', 'baseId,baseType,file'],
  ])
  vi.spyOn(FetchClient, 'factory').mockRejectedValue('error.access.denied')
  await expect(FileService.resourceCopy({ resourceId: 'r', baseId: 'b' })).rejects.toBe('error.access.denied')
})

// The plus and %21 are decoded and the fragment is cut off. The brackets of a[] count literally, a
// parameter without a value gives an empty string, and a name that is only part of others gives
// null.
test.each([
  ['a', '?a=x+y%21#z', 'x y!'],
  ['a[]', '?b=1&a[]=2', '2'],
  ['a', '?a&b=1', ''],
  ['a', '?ab=1&ba=2', null],
])('the parameter %s of %s', (name, address, value) => {
  expect(FileService.getParameterByName(name, address)).toBe(value)
})

test('in the desktop shell a pasted picture is uploaded, once, except on an offline page', async () => {
  const handleBase64Insert = vi.fn()
  const post = vi.spyOn(RestClient, 'handle').mockResolvedValue({ id: 'r' })
  vi.spyOn(DesktopBridge, 'isDesktopApp').mockReturnValue(true)
  Object.assign(DesktopBridge, { lessonService: { handleBase64Insert } })
  // The same picture twice leads to one post, and both calls get its resource.
  for (const _ of [1, 2])
    expect(await ImageUriUploadService._createResourceFromBase64('data:image/png;base64,AA')).toEqual({ id: 'r' })
  // This changes the address without loading a page. The next picture then goes to the shell's
  // lesson service, so the posts stay at 1.
  history.replaceState(null, '', '?ovdURL=true')
  await ImageUriUploadService._createResourceFromBase64('data:image/png;base64,BB')
  expect([post.mock.calls.length, handleBase64Insert.mock.calls]).toEqual([1, [['data:image/png;base64,BB']]])
})
