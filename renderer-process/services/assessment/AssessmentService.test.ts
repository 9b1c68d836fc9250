/*
 * Exercises assessmentService as the page of the builder window: opening, unasked writing, saving,
 * uploading and leaving an assessment. Tests provide fakes of main's services in memory, and a
 * later one for the same name takes the place of the earlier. openFile sets up an opened file with
 * fake timers, a school that answers with a given job status and a MobX store, and hands back
 * spies and a rename that counts as a change. The list of sent messages is not emptied between
 * tests, so the one that expects exactly one message has to come first.
 */
import { observable, reaction, runInAction } from 'mobx'
import { expect, onTestFinished, test, vi } from 'vitest'

vi.mock('../../host.ts', async () => {
  const { host } = await import('../../testing/host.ts')
  // The test of window order looks for this page under the id 'builder'.
  return { host: { ...host, windowId: 'builder' } }
})

import { isWindowOnTop, showWindow } from '#common/shell/windowUtils.ts'
import { memory, told } from '../../testing/host.ts'
import { ajax } from '../ajax.ts'
import { analyticsService } from '../analyticsService.ts'
import { tenantService } from '../tenantService.ts'
import { assessmentService } from './AssessmentService.ts'

test('an assessment that was played leaves no working copy when another file takes its place', async () => {
  vi.stubGlobal('location', { href: 'file:///app/index.html#!/assessment-whiteboard/7' })
  const clearExtractedEntity = vi.fn(async () => {})
  const getState = async () => ({ dirty: false, fileName: 'Angles.ove' })
  memory.shell.services.provide('open-entity', ['shell'], () => ({ getState, clearExtractedEntity }))
  // Nothing was loaded here: the id 7 stands only in the page's address.
  memory.deliver('builder', 'builder-command', [{ commandType: 'exit', commandOptions: {} }])
  await vi.waitFor(() => expect(told).toEqual([['builder-answer', { eventType: 'exit-answer', eventData: {} }]]))
  expect(clearExtractedEntity).toHaveBeenCalledWith('assessment', '7')
})

test('unsaved work of an earlier session outlasts a page that could not show it', async () => {
  vi.stubGlobal('location', { href: 'file:///app/index.html#!/assessment-whiteboard/7' })
  const clearExtractedEntity = vi.fn(async () => {})
  // Dirty and without a file: removing this copy would lose the work for good. The page still
  // closes, as the last message shows.
  const getState = async () => ({ dirty: true, fileName: '' })
  memory.shell.services.provide('open-entity', ['shell'], () => ({ getState, clearExtractedEntity }))
  await assessmentService.exitBuilder(true)
  expect(clearExtractedEntity).not.toHaveBeenCalled()
  expect(told.at(-1)).toEqual(['web-app-close', { type: 'builder' }])
})

/** A file that is open in the builder, and a school whose job has this status. */
async function openFile(status: string, draft?: { passages: object[] }) {
  // The clock is faked before the store is handed over, so that the pause before a write passes
  // only when a test advances it.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const [write, keepDraft] = [vi.fn(async () => {}), vi.fn(async () => {})]
  memory.shell.services.provide('open-entity', ['shell'], () => ({
    write,
    keepDraft,
    readDocument: async () => ({ document: { title: 'Angles' }, resources: [] }),
    getState: async () => ({ dirty: false, fileName: 'Angles.ove' }),
    chooseTarget: async () => ({ name: 'Angles', fileName: 'Angles.ove' }),
    save: async () => {},
    writeDocument: async () => {},
    upload: async () => ({ status: 200, body: { data: 'job' } }),
  }))
  vi.spyOn(tenantService, 'tenant', 'get').mockReturnValue('https://school.example')
  vi.spyOn(ajax, 'post').mockResolvedValue({})
  vi.spyOn(ajax, 'get').mockResolvedValue({ status, objectId: 'uploaded' })
  vi.spyOn(analyticsService, 'capture').mockReturnValue()
  const written = observable.box<typeof draft>()
  const assessmentSchema = observable(await assessmentService.getFullyLoadedAssessment('7'))
  assessmentService.setStore({ assessmentSchema }, { reaction, runInAction }, () => written.get())
  // Set only after the store is handed over, because a MobX reaction runs its effect on changes
  // and not on the first value.
  runInAction(() => written.set(draft))
  const rename = (title: string) => runInAction(() => Object.assign(assessmentSchema, { title }))
  return { write, keepDraft, assessmentSchema, rename }
}

test('whoever leaves while the file is being saved stays when that fails', async () => {
  await openFile('COMPLETED')
  memory.shell.services.provide('dialogs', ['shell'], () => ({ message: async () => 0 }))
  const clearExtractedEntity = vi.fn(async () => {})
  // Fails the first time and succeeds after that, which is what makes the two rounds below differ.
  const save = vi.fn(async () => {}).mockRejectedValueOnce(Object.assign(new Error('full'), { code: 'ENOSPC' }))
  const chooseTarget = async () => ({ name: 'Angles', fileName: 'Angles.ove' })
  const getState = async () => ({ dirty: false, fileName: 'Angles.ove' })
  memory.shell.services.provide('open-entity', ['shell'], () => ({
    chooseTarget,
    clearExtractedEntity,
    getState,
    save,
  }))
  for (const removals of [0, 1]) {
    // Not awaited, so that leaving meets a save that is still running. In the first round it fails
    // and nothing is removed; in the second it succeeds and the copy is removed once.
    void assessmentService.saveAssessment()
    await assessmentService.exitBuilder(true)
    expect(clearExtractedEntity).toHaveBeenCalledTimes(removals)
  }
})

test('an assessment opens although a picture was pasted into it that only the school has', async () => {
  const picture = (id: string) => `<img src="/fundara/resource/downloadResourceFile?resourceId=${id}">`
  const question = { id: '1', instructions: picture('own') + picture('school') }
  memory.shell.services.provide('open-entity', ['shell'], () => ({
    readDocument: async () => ({
      document: { assessmentSections: [{ activities: [question] }] },
      resources: [['own', { url: 'file:///own.png' }]],
    }),
    getState: async () => undefined,
  }))
  const { assessmentSections } = await assessmentService.getFullyLoadedAssessment('7')
  // The picture with a local file gets that file's address; the other has none, and its address is
  // left as it was.
  expect(assessmentSections?.[0]?.activities?.[0]?.instructions).toBe(`<img src="file:///own.png">${picture('school')}`)
})

test('a change that the disk had no room for is told, and written as soon as there is some', async () => {
  const message = vi.fn(async () => 0)
  memory.shell.services.provide('dialogs', ['shell'], () => ({ message }))
  const { write, rename } = await openFile('COMPLETED')
  write.mockRejectedValueOnce(Object.assign(new Error('full'), { code: 'ENOSPC' }))
  rename('Circles')
  // Long enough for the failed write and the one that follows it, which makes two calls but a
  // single message.
  await vi.advanceTimersByTimeAsync(2000)
  expect(message).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ isUnasked: true }))
  expect(write).toHaveBeenCalledTimes(2)
})

test.each(['a change', 'a passage that is being written'])(
  'a page that asks about %s comes up from under the whiteboard',
  async (what) => {
    for (const id of ['builder', 'whiteboard']) memory.addWindow(id)
    showWindow('whiteboard')
    const ask = vi.fn()
    vi.stubGlobal('postMessage', ask)
    // A draft with an empty list of passages is enough for the page to ask.
    const { rename } = await openFile('COMPLETED', what === 'a change' ? undefined : { passages: [] })
    if (what === 'a change') rename('Circles')
    // Stays pending until the question is answered, so it can't be awaited before the cancelling
    // below, which makes it reject.
    const left = assessmentService.exitWithDirtyCheck()
    await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce())
    expect(isWindowOnTop('builder')).toBe(true)
    assessmentService.cancelAssessmentExit()
    await expect(left).rejects.toBeDefined()
  },
)

test('a passage that is being written is kept for a crash', async () => {
  const draft = { passages: [{ id: 'p1', passageText: 'Once upon a time' }] }
  const { keepDraft } = await openFile('COMPLETED', draft)
  await vi.advanceTimersByTimeAsync(1000)
  expect(keepDraft).toHaveBeenCalledExactlyOnceWith('assessment', '7', draft)
})

test('a change counts at once and is written a moment later, but never over the status of an upload', async () => {
  const { write, assessmentSchema, rename } = await openFile('COMPLETED')
  rename('Triangles')
  expect(assessmentService.isDirty()).toBe(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(write).toHaveBeenCalledExactlyOnceWith('assessment', '7', expect.objectContaining({ title: 'Triangles' }))

  rename('Squares')
  // The file is at the school by then, and sent once more it would be there twice.
  vi.mocked(ajax.get).mockRejectedValueOnce(new Error('There is no connection to the network'))
  const uploading = assessmentService.uploadAssessment()
  // The upload waits on the faked clock, so time must pass before it is awaited. The one failed
  // question about the job falls into this span and doesn't end the upload.
  await vi.advanceTimersByTimeAsync(5000)
  await uploading
  expect(assessmentSchema.uploadStatus).toMatchObject({ objectId: 'uploaded', uploadType: 'DRIVE' })
  expect(assessmentService.isDirty()).toBe(false)
})

test.each([
  ['failed', 1000],
  ['running', 120_000],
])('an upload whose job is %s fails after %d ms', async (status, patience) => {
  await openFile(status)
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nobody handles it.
  const failure = expect(assessmentService.uploadAssessment()).rejects.toThrow('The school')
  // Moves the clock by 2000 ms for the failed job and by 121,000 ms for the one that keeps
  // running.
  await vi.advanceTimersByTimeAsync(patience + 1000)
  await failure
})
