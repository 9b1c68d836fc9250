import type { CropRect } from '#common/shell/messages.ts'
import type { CaptureSource } from '#host/main/types.ts'
import { host } from '../../host.ts'
import { AreaWindow } from '../../windows/areaWindow/AreaWindow.ts'
import { SnapshotWindow } from '../../windows/snapshotWindow/SnapshotWindow.ts'
import { capture } from './capture.ts'
import { redraw, withoutWheel } from './withoutWheel.ts'

/** Each gives a PNG data URL. One capture runs at a time. */
export const screenSnapshotService = {
  /** The whole screen, as a rule without the shell's floating windows. */
  async capture(keepWindows = false): Promise<string> {
    if (!keepWindows) return withoutWheel(() => capture.screen())
    await redraw()
    return capture.screen()
  },
}

export const snapshotService = {
  captureSource: (source: Pick<CaptureSource, 'id'>): Promise<string> => capture.frame(source.id),
}

/** A window that the teacher picks. */
export const windowSnapshotService = {
  capture: (): Promise<string> =>
    withoutWheel(async () => {
      const source = await SnapshotWindow.captureSource()
      // The picker has just gone.
      await redraw()
      return snapshotService.captureSource(source)
    }),
}

/** A part of the screen that the teacher drags out. Main saves it. */
export const areaSnapshotService = {
  capture: (): Promise<string> =>
    withoutWheel(async () => {
      const { dataUrl, crop } = await AreaWindow.captureArea()
      const cropped = await crops(dataUrl, crop)
      if (!cropped) throw new Error('No data retrieved')
      return cropped
    }),
}

/** By the source that the teacher chooses. */
export const snapshotServices = {
  screen: screenSnapshotService,
  window: windowSnapshotService,
  area: areaSnapshotService,
}

function crops(dataUrl: string, crop: CropRect): Promise<string> {
  return new Promise((resolve) => {
    const take = (cropped: string) => {
      host.off('capture-cropped', take)
      resolve(cropped)
    }
    host.on('capture-cropped', take)
    host.send('capture-crop', dataUrl, crop)
  })
}
