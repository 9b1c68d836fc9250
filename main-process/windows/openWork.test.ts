/*
 * Tests how long a closing window or an ending application waits for a page's work, and what is
 * decided then. The tests of `mayClose` replace the page's `evaluate` and move a fake clock
 * forward while the decision is pending. The last test writes real files on the real clock.
 */
import { mkdir, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { setApplication } from '#common/shell/application.ts'
import { listWorkingCopies, updateExtractedEntity } from '../services/entities/extractedEntities.ts'
import { createNewEntityExtracted } from '../services/entities/workingCopies.ts'
import { MemoryShell } from '../testing/memoryShell.ts'
import { mayClose, registerOpenWork } from './openWork.ts'

const fail = () => Promise.reject(new Error('no space left on device'))
/**
 * Longer than the 4 seconds that a silent page gets, shorter than the 60 for one that answers.
 */
const later = () => new Promise((resolve) => setTimeout(resolve, 30_000))
const never = () => new Promise<never>(() => {})

function open() {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const memory = new MemoryShell()
  memory.addWindow('whiteboard')
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  return { memory, window: memory.shell.windows.get('whiteboard')!, pass }
}

test.each([
  ['closes when all is written', async () => undefined, undefined, true],
  ['stays when the disk is full and the teacher wants to keep it', fail, false, false],
  ['closes when she gives up what can’t be written', fail, true, true],
  ['stays when a slow computer finds the disk full after half a minute', () => later().then(fail), false, false],
  ['closes when its page never ends writing', never, undefined, true],
])('a window with work %s', async (_, write, answer, closes) => {
  const { window, pass } = open()
  // The script `0`, which asks whether the page is alive, gets `answer` too: any reply counts, so
  // the write has 60 seconds.
  window.page.evaluate = async (script) => (script.includes('writeWork') ? await write() : answer) as never
  // Awaited only after `pass`, since the timers it may depend on stand still until then.
  const decided = mayClose(window)
  await pass(60)
  expect(await decided).toBe(closes)
})

test('a teacher who presses again while a slow computer writes is asked once about what can’t be written', async () => {
  const { window, pass } = open()
  const questions = vi.fn()
  window.page.evaluate = async (script) =>
    (script.includes('writeWork') ? await later().then(fail) : script.includes('mayLoseWork') && questions()) as never
  void mayClose(window)
  await pass(3)
  // At 3 seconds the first decision is pending and is shared; the write fails at 30, which leads
  // to one question.
  void mayClose(window)
  await pass(60)
  expect(questions).toHaveBeenCalledOnce()
  // The settled decision has been dropped, so this press writes again and asks anew.
  void mayClose(window)
  await pass(60)
  expect(questions).toHaveBeenCalledTimes(2)
})

test.each([
  ['is given up soon', false, true],
  ['is waited for while it stores a long day', true, false],
])('a page that doesn’t answer %s', async (_, isStoring, closes) => {
  const { memory, window, pass } = open()
  registerOpenWork(memory.shell)
  window.page.evaluate = never
  // Looked up once 4 seconds have gone by without a reply: unset, the window closes then; set, 60
  // more seconds begin. At 5 seconds the two differ.
  memory.receive('whiteboard', 'work-storing', isStoring)
  const closed = vi.fn()
  void mayClose(window).then(closed)
  await pass(5)
  expect(closed).toHaveBeenCalledTimes(closes ? 1 : 0)
})

test('what is on the whiteboard is among the documents when the application has ended', async () => {
  const folder = await FileSystemUtils.createTempDirectory()
  onTestFinished(() => FileSystemUtils.removeDirectory(folder))
  const memory = new MemoryShell()
  const { app, windows } = memory.shell
  Object.assign(app.info.paths, { userData: join(folder, 'data'), documents: join(folder, 'documents') })
  await mkdir(app.info.paths.documents)
  setApplication({ info: app.info, windows })
  registerOpenWork(memory.shell)
  memory.addWindow('whiteboard')
  const written = { id: 'board', cards: [{ id: 'card', components: [{ id: 'line' }] }] }
  const { entityContainerFolder: containerFolder } = await createNewEntityExtracted('lesson', written)
  await updateExtractedEntity('lesson', { containerFolder, isWhiteboard: true, dirty: true })

  app.quit()
  // The first `quit` is held until the work is written; `registerOpenWork` then quits again, and
  // that one goes through.
  await vi.waitFor(() => expect(memory.hasEnded).toBe(true))
  expect(await readdir(app.info.paths.documents)).toEqual([expect.stringMatching(/^Whiteboard .*\.ovl$/)])
  expect(await listWorkingCopies('lesson')).toEqual([])
})
