/*
 * Turns raw pixels from the current picture source into PNG data URLs: small thumbnails for a list
 * of windows, and unscaled frames for a chosen source. The source is asked for anew on each call,
 * so it may turn up after construction. Until then the list is empty, while a frame fails with an
 * error.
 */
import type { Rect, Size } from '../../types.ts'
import type { Picture, ScreenPictures } from '../dressing/WindowDressing.ts'
import type { Capture, CaptureSource } from '../types.ts'
import { encodePng } from './pictures.ts'

/** Still pictures of the screen and of single windows. */
export class ScreenCapture implements Capture {
  private readonly pictures: () => ScreenPictures | undefined
  readonly openRecorder: Capture['openRecorder']

  constructor(pictures: () => ScreenPictures | undefined, openRecorder: Capture['openRecorder']) {
    this.pictures = pictures
    this.openRecorder = openRecorder
  }

  async windows(size: Size): Promise<CaptureSource[]> {
    const pictures = this.pictures()
    const windows = (await pictures?.windows()) ?? []
    return Promise.all(
      windows.map(async ({ id, title }) => {
        // A window that is put away, or has just closed, has no picture.
        const picture = await pictures?.window(id).catch(() => undefined)
        const thumbnail = picture ? await dataUrl(picture, size) : ''
        return { id: String(id), name: title, kind: 'window', thumbnail }
      }),
    )
  }

  async frame(sourceId: string, area?: Rect): Promise<string> {
    const pictures = this.pictures()
    if (!pictures) throw new Error('No picture can be taken before the host is ready')
    // 'screen' is the one id that is not a number; others are the window numbers that `windows`
    // wrote as strings. The area counts for the screen only.
    return dataUrl(await (sourceId === 'screen' ? pictures.screen(area) : pictures.window(Number(sourceId))))
  }
}

async function dataUrl(picture: Picture, within?: Size): Promise<string> {
  return `data:image/png;base64,${(await encodePng(picture, within)).toString('base64')}`
}
