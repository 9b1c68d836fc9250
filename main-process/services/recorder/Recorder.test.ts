/*
 * Drives the recorder with a memory shell and a page that is played by the test, while the
 * recordings are real files in a temporary folder. Commands to the page gather in a list, from
 * which the tests take the names of recordings; slices and reports go back under these names.
 * Files close asynchronously, so results are mostly awaited through the notices. A recording that
 * is stopped needs its "stopped" report, or closing waits until its time is up.
 */
import { mkdtempSync, readFileSync } from 'node:fs'
import { open, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { setApplication } from '#common/shell/application.ts'
import type { RecorderPage } from '#host/main/types.ts'
import type { RecorderReport } from '#renderer-process/windows/recorder/VideoRecorder.ts'
import type { Shell } from '../../shell.ts'
import { MemoryShell } from '../../testing/memoryShell.ts'
import { Desk } from '../../windows/Desk.ts'
import { CaptureStore } from '../captures/CaptureStore.ts'
import { Recorder } from './Recorder.ts'

/** A recorder whose page does only what the test says, with a folder of its own. */
async function openRecorder() {
  const documents = mkdtempSync(join(tmpdir(), 'recordings-'))
  onTestFinished(() => rm(documents, { recursive: true, force: true, maxRetries: 5 }))
  const memory = new MemoryShell()
  memory.addWindow('wheel')
  const notices: string[] = []
  const calls: unknown[][] = []
  // Both belong to the page opened last, for each new page puts its own functions here.
  let tell = (_: RecorderReport) => {}
  let lose = () => {}
  let openPages = 0
  const openPage = async (): Promise<RecorderPage> => {
    openPages++
    let end = () => {}
    const ended = new Promise<void>((resolve) => {
      end = resolve
    })
    lose = end
    return {
      call: async (...call) => {
        calls.push(call)
        // Passes for the window with the id 7, since the recorder compares the start, "window:7:".
        // For the microphone the answer is not looked at.
        return 'window:7:0'
      },
      onTold: (listener) => {
        tell = listener
      },
      close: async () => {
        openPages--
        // Closing ends the page like a crash does. The recorder has let go of the page by then, so
        // it takes this for no loss.
        end()
      },
      ended,
    }
  }
  const shell = {
    ...memory.shell,
    capture: { openRecorder: openPage },
    system: {
      ...memory.shell.system,
      notify: ({ title, message }: { title: string; message: string }) => notices.push(`${title}: ${message}`),
    },
  } as unknown as Shell
  setApplication({ info: shell.app.info, windows: shell.windows })
  // Recordings and preferences land in the temporary folder, which goes when the test finishes.
  Object.assign(shell.app.info.paths, { documents, userData: documents })
  const desk = new Desk(shell)
  const store = new CaptureStore(shell.app.info, desk)
  const recorder = new Recorder(shell, store)
  desk.recorder = recorder
  // Chooses the microphone; without an open page start() would do nothing.
  await recorder.record(undefined, true)
  const slice = (recording: string, text: string) =>
    tell({ type: 'slice', recording, data: Buffer.from(text).toString('base64') })
  // A call is kept as its name and arguments, so the second entry of a "start" is the name of the
  // recording.
  const startedNames = () => calls.filter(([name]) => name === 'start').map(([, name]) => String(name))
  return {
    desk,
    recorder,
    store,
    memory,
    notices,
    startedNames,
    slice,
    // Looks the function up at each call; handing out the variable's present value would keep
    // talking to a page that has been replaced.
    tell: (report: RecorderReport) => tell(report),
    lose: () => lose(),
    openPages: () => openPages,
  }
}

test('late slices of a recording stay out of the next one', async () => {
  const { recorder, store, notices, startedNames, slice, tell } = await openRecorder()
  recorder.start()
  // Ignored, because a recording runs already.
  recorder.start()
  expect(startedNames()).toHaveLength(1)
  recorder.stop()
  await new Promise((resolve) => setTimeout(resolve, 2))
  recorder.start()
  const [first, second] = startedNames()
  // The slices come in the wrong order on purpose: the name in each report decides which file gets
  // it, not which recording runs now.
  slice(second!, 'second')
  slice(first!, 'first, ')
  slice(first!, 'with its end')
  tell({ type: 'stopped', recording: first! })
  await vi.waitFor(() => expect(notices).toEqual([`Recording saved: ${first}\n${store.folder}`]))
  const ended = recorder.end()
  // Ending waits for the open file, and this report closes it. Without it, end() would take the
  // full 15 seconds.
  tell({ type: 'stopped', recording: second! })
  await ended
  await vi.waitFor(() => expect(notices).toHaveLength(2))
  expect(readFileSync(join(store.folder, first!), 'utf8')).toBe('first, with its end')
  expect(readFileSync(join(store.folder, second!), 'utf8')).toBe('second')
})

test('when the browser that records crashes, the recording is kept and the wheel told', async () => {
  const { recorder, store, memory, notices, startedNames, slice, lose } = await openRecorder()
  recorder.start()
  const [name] = startedNames()
  slice(name!, 'the beginning')
  // No "stopped" follows. The end of the page is enough for the recorder to close the file itself.
  lose()
  await vi.waitFor(() => expect(notices).toEqual([expect.stringMatching(/^The recording has stopped: /)]))
  expect(memory.sent).toContainEqual(['wheel', 'recorder-mode-ended'])
  // These 13 bytes are fewer than the 256 that a file gathers before its first write, so they
  // reach the disk only because closing writes the rest.
  expect(readFileSync(join(store.folder, name!), 'utf8')).toBe('the beginning')
  expect(recorder.isOpen).toBe(false)
})

test('a microphone that drops out ends the recording with a notice, and is told before one begins, too', async () => {
  const { recorder, notices, startedNames, slice, tell } = await openRecorder()
  recorder.start()
  const [name] = startedNames()
  slice(name!, 'the beginning')
  tell({ type: 'source-lost' })
  // The loss was noted on the file before, so even this ordinary end is told as one. The file
  // leaves the map here, which keeps the notice from coming twice.
  tell({ type: 'stopped', recording: name! })
  const lost = /^The recording has stopped: .*The microphone/s
  await vi.waitFor(() => expect(notices).toEqual([expect.stringMatching(lost)]))
  await recorder.record(undefined, true)
  // With no recording there is no file to carry the reason, and the notice is given at once, hence
  // no waiting below.
  tell({ type: 'source-lost' })
  expect(notices).toEqual([expect.stringMatching(lost), expect.stringMatching(lost)])
})

test('a recording that the browser gives up by itself is told at once, and the next one can begin', async () => {
  const { recorder, memory, notices, startedNames, slice, tell } = await openRecorder()
  recorder.start()
  const [name] = startedNames()
  slice(name!, 'the beginning')
  // Opening the source has already sent a "recorder-mode", which would be counted below.
  memory.sent.length = 0
  tell({ type: 'stopped', recording: name!, hasFailed: true })
  // Checked without waiting: the buttons must change before the file is closed. The state is still
  // there because the source stays open, and so start() works again.
  expect(recorder.state).toEqual({ recording: false, recorderPaused: false })
  expect(memory.sent).toEqual([['wheel', 'recorder-mode']])
  await vi.waitFor(() => expect(notices).toEqual([expect.stringMatching(/^The recording has stopped: /)]))
  recorder.start()
  expect(startedNames()).toHaveLength(2)
})

test('who minimizes the recorded window reads how to go on, and of a file only where there is one', async () => {
  const { recorder, notices, startedNames, slice, tell } = await openRecorder()
  const window = { id: '7', name: 'Chapter 3', kind: 'window', thumbnail: '' } as const
  await recorder.record(window, true)
  const giveUp = (contents: string) => {
    recorder.start()
    const name = startedNames().at(-1)!
    slice(name, contents)
    tell({ type: 'stopped', recording: name, hasFailed: true })
    return name
  }
  // Without contents there is no file to name, so the advice follows the title directly. The first
  // notice has the name on a line before it.
  const advice = expect.stringMatching(/^The recording has stopped: The window may have been minimized/)
  const name = giveUp('the beginning')
  await vi.waitFor(() =>
    expect(notices).toEqual([expect.stringMatching(`${name}\nThe window may have been minimized`)]),
  )
  // An empty slice leaves the size at 0, yet the failure is told rather than that the recording
  // was too short.
  giveUp('')
  await vi.waitFor(() => expect(notices).toEqual([expect.anything(), advice]))
  // The browser looks for a window by its name, and another one in front has it, too.
  await expect(recorder.record({ ...window, id: '8' }, true)).rejects.toMatchObject({ errorCode: 'OTHER_WINDOW' })
})

test('a recording without contents leaves no file and says so', async () => {
  const { recorder, store, notices, startedNames, tell } = await openRecorder()
  recorder.start()
  recorder.stop()
  tell({ type: 'stopped', recording: startedNames()[0]! })
  await vi.waitFor(() => expect(notices).toEqual([expect.stringMatching(/^Nothing was recorded: .*too short/)]))
  // The folder itself exists, as the file was created at the start and removed when it closed with
  // a size of 0.
  expect(await readdir(store.folder)).toEqual([])
})

test('of two sources that are wanted at once only the last stays open', async () => {
  const { recorder, openPages } = await openRecorder()
  // The two take turns: the second closes the page of the first before it opens its own, so 1 - 1
  // + 1 pages remain.
  await Promise.all([recorder.record(undefined, true), recorder.record(undefined, true)])
  expect(openPages()).toBe(1)
  // A quit while the source opens closes it too.
  void recorder.record(undefined, true)
  expect(recorder.isOpen).toBe(true)
  // Waits its turn behind the opening, so there is a page to close when it comes.
  const ended = recorder.end()
  // A quit may be announced twice; nothing may be left to wait for after the first end.
  void recorder.end()
  await ended
  expect(openPages()).toBe(0)
  expect(recorder.isOpen).toBe(false)
})

test('a drive that is taken away ends the recording with a notice', async () => {
  const { recorder, notices, startedNames, slice, tell } = await openRecorder()
  recorder.start()
  const [name] = startedNames()
  // More than 256 bytes, so the beginning is complete and the next slice goes straight to the
  // drive instead of waiting in memory.
  slice(name!, 'x'.repeat(300))
  const some = await open(tmpdir())
  // The class of file handles isn't exported by Node, so its prototype is taken from a handle
  // opened for this.
  const drive = Object.getPrototypeOf(some)
  await some.close()
  const lost = () => Promise.reject(new Error('EIO'))
  // Covers the ways the file is changed: adding a slice, cutting back to whole slices and noting
  // the length.
  const spies = ['appendFile', 'truncate', 'write'].map((method) => vi.spyOn(drive, method).mockImplementation(lost))
  slice(name!, 'more')
  await vi.waitFor(() => expect(recorder.isRecording).toBe(false))
  tell({ type: 'stopped', recording: name! })
  await vi.waitFor(() => expect(notices).toHaveLength(1))
  // The prototype is shared by all file handles of the process, so later tests would fail, too.
  for (const spy of spies) spy.mockRestore()
})

test('a recording is saved for its teacher before somebody else has the desk, and outlasts a sign-in that only ends', async () => {
  const { desk, recorder, store, memory, startedNames, slice, tell } = await openRecorder()
  // Tells recordings by the order in which they were started: 0 is the first, 1 the second.
  const films = async () => (await store.list()).map(({ filename }) => startedNames().indexOf(filename))
  // The change is already under way when it is passed in. It has to hang until the last slice and
  // the "stopped" are delivered, which is why it is awaited only after them.
  const endsBefore = async (change: Promise<boolean>) => {
    await vi.waitFor(() => expect(recorder.isRecording).toBe(false))
    const name = startedNames().at(-1)!
    slice(name, 'film')
    tell({ type: 'stopped', recording: name })
    expect(await change).toBe(true)
    expect(recorder.isOpen).toBe(false)
    // Empties the list, so that the next call can't be satisfied by an older message.
    expect(memory.sent.splice(0)).toContainEqual(['wheel', 'recorder-mode-ended'])
  }
  await desk.handOver('ravi')
  // The source is still being opened.
  void recorder.record(undefined, true)
  await desk.leave()
  expect(recorder.isOpen).toBe(false)

  await recorder.record(undefined, true)
  recorder.start()
  // Signing in, and coming back as the same teacher after a pause, must not stop what runs.
  await desk.handOver('maya')
  desk.pause()
  await desk.handOver('maya')
  expect(recorder.isRecording).toBe(true)
  await endsBefore(desk.handOver('ravi', true))
  // The film was made while maya had the desk, so ravi doesn't see it.
  expect(await films()).toEqual([])

  await recorder.record(undefined, true)
  recorder.start()
  // A paused recording still counts as current and has to be saved like a running one.
  recorder.pause()
  await endsBefore(desk.leave())
  await desk.handOver('ravi')
  expect(await films()).toEqual([1])
  await desk.handOver('maya')
  expect(await films()).toEqual([0])
})

test('a recorder that hangs holds up a sign-out for some seconds only, and its teacher hears of it', async () => {
  const { desk, recorder, notices, startedNames, slice } = await openRecorder()
  await desk.handOver('maya')
  recorder.start()
  slice(startedNames()[0]!, 'the beginning')
  // Only these two are replaced, for they make up the recorder's time limit. The recording began
  // before, with real timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const left = desk.leave()
  // Exactly the recorder's patience. No "stopped" is ever told here, so only the limit lets the
  // desk go on.
  await vi.advanceTimersByTimeAsync(15_000)
  expect(await left).toBe(true)
  // The sign-out doesn't wait for this notice, which comes once the page is closed and the file
  // finished.
  await vi.waitFor(() => expect(notices).toEqual([expect.stringMatching(/^The recording has stopped: /)]))
})
