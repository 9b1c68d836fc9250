/*
 * Runs serveRecorder on a MemoryShell and follows one recording from the page's request to the
 * loss of its display. The recorder page is a small object that writes down what it is asked, so
 * no browser or camera takes part. Where the wheel stands decides which display is filmed, and
 * unplugging the projector then shows whether the recording outlives it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setApplication } from '#common/shell/application.ts'
import type { CaptureSource, RecorderPage } from '#host/main/types.ts'
import type { Shell } from '../../shell.ts'
import { MemoryShell } from '../../testing/memoryShell.ts'
import { Desk } from '../../windows/Desk.ts'
import { CaptureStore } from '../captures/CaptureStore.ts'
import { type RecorderService, serveRecorder } from './serveRecorder.ts'

// serveRecorder starts an interval, so the fake clock has to be in place before it is called; real
// time would make the test wait a second.
beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

/** Records the screen of a laptop with a projector on its right. */
async function recordScreen(wheel: { x: number }) {
  const memory = new MemoryShell()
  // The laptop is 1280 wide, so the projector begins where it ends: a wheel at x 100 is on the
  // laptop, one at 1500 on the projector.
  const area = { x: 1280, y: 0, width: 1024, height: 768 }
  memory.projectors = [{ id: 'projector', bounds: area, workArea: area, scaleFactor: 1 }]
  memory.addWindow('wheel', { alwaysOnTop: true, y: 300, width: 90, height: 90, ...wheel })
  const asked: unknown[] = []
  const page: RecorderPage = {
    call: async (_, source) => void asked.push(source),
    onTold() {},
    close: async () => {},
    ended: new Promise(() => {}),
  }
  // Its display number is noted before the page's own call, hence the order of the two entries in
  // asked.
  const openRecorder = async (_: string, source?: CaptureSource) => {
    asked.push(source?.display)
    return page
  }
  const shell = {
    ...memory.shell,
    capture: { openRecorder },
    system: { ...memory.shell.system, notify() {} },
  } as unknown as Shell
  setApplication({ info: shell.app.info, windows: shell.windows })
  serveRecorder(shell, new CaptureStore(shell.app.info, new Desk(shell)))
  const recorder = memory.service('wheel', 'recorder') as RecorderService
  await recorder.record({ kind: 'screen' }, false)
  return { memory, recorder, asked }
}

test.each([
  ['the laptop', { x: 100 }, 0, { width: 1280, height: 800 }, true],
  ['the projector', { x: 1500 }, 1, { width: 1024, height: 768 }, false],
])(
  'a video shows %s when the wheel stands there, until that is unplugged',
  async (_, wheel, display, picture, goesOn) => {
    const { memory, recorder, asked } = await recordScreen(wheel)
    expect(asked).toEqual([display, { picture, withAudio: false }])
    memory.projectors = []
    // One second lets the interval run once, and with it checkDisplay.
    await vi.advanceTimersByTimeAsync(1000)
    expect((await recorder.getState()) !== undefined).toBe(goesOn)
    expect(memory.sent.some(([, name]) => name === 'recorder-mode-ended')).toBe(!goesOn)
  },
)
