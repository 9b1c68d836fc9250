import { expect, test } from 'vitest'
import { setApplication } from '#common/shell/application.ts'
import type { CaptureSource, RecorderPage } from '#host/main/types.ts'
import type { Shell } from '../../shell.ts'
import { MemoryShell } from '../../testing/memoryShell.ts'
import { Desk } from '../../windows/Desk.ts'
import { CaptureStore } from '../captures/CaptureStore.ts'
import { type RecorderService, serveRecorder } from './serveRecorder.ts'

test.each([
  ['the laptop', 100, 0, { width: 1280, height: 800 }],
  ['the projector', 1500, 1, { width: 1024, height: 768 }],
])('a video of the screen shows %s when the wheel stands there', async (_, x, display, picture) => {
  const memory = new MemoryShell()
  const area = { x: 1280, y: 0, width: 1024, height: 768 }
  memory.projectors = [{ id: 'projector', bounds: area, workArea: area, scaleFactor: 1 }]
  memory.addWindow('wheel', { alwaysOnTop: true, x, y: 300, width: 90, height: 90 })
  const asked: unknown[] = []
  const page: RecorderPage = {
    call: async (_, source) => void asked.push(source),
    onTold() {},
    close: async () => {},
    ended: new Promise(() => {}),
  }
  const openRecorder = async (_: string, source?: CaptureSource) => {
    asked.push(source?.display)
    return page
  }
  const shell = { ...memory.shell, capture: { openRecorder, hasScreen: async () => true } } as unknown as Shell
  setApplication({ info: shell.app.info, windows: shell.windows })
  serveRecorder(shell, new CaptureStore(shell.app.info, new Desk(shell)))
  await (memory.service('wheel', 'recorder') as RecorderService).record({ kind: 'screen' }, false)
  expect(asked).toEqual([display, { picture, withAudio: false }])
})
