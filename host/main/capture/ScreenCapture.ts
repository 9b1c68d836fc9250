import type { Rect, Size } from '../../types.ts'
import type { Picture, ScreenPictures } from '../dressing/WindowDressing.ts'
import type { Capture, CaptureSource } from '../types.ts'
import { shrinkPicture } from './pictures.ts'
import { encodePng } from './png.ts'

/** Still pictures of the screen and of single windows. */
export class ScreenCapture implements Capture {
  private readonly pictures: () => ScreenPictures | undefined
  readonly openRecorder: Capture['openRecorder']

  constructor(pictures: () => ScreenPictures | undefined, openRecorder: Capture['openRecorder']) {
    this.pictures = pictures
    this.openRecorder = openRecorder
  }

  async sources({
    kinds,
    thumbnail,
  }: {
    kinds: Array<'screen' | 'window'>
    thumbnail: Size
  }): Promise<CaptureSource[]> {
    const pictures = this.pictures()
    if (!pictures) return []
    const windows = kinds.includes('window') ? await pictures.windows() : []
    const screen = kinds.includes('screen') ? [{ id: 'screen', name: 'Screen', kind: 'screen' as const }] : []
    const found = [
      ...screen,
      ...windows.map(({ id, title }) => ({ id: String(id), name: title, kind: 'window' as const })),
    ]
    return Promise.all(
      found.map(async (source) => ({ ...source, thumbnail: await this.thumbnail(pictures, source.id, thumbnail) })),
    )
  }

  async frame(sourceId: string, area?: Rect): Promise<string> {
    const pictures = this.pictures()
    if (!pictures) throw new Error('No picture can be taken before the host is ready')
    return dataUrl(await read(pictures, sourceId, area))
  }

  private async thumbnail(pictures: ScreenPictures, id: string, size: Size): Promise<string> {
    try {
      return dataUrl(shrinkPicture(await read(pictures, id), size))
    } catch {
      // A window that is put away, or has just closed, has no picture.
      return ''
    }
  }
}

function read(pictures: ScreenPictures, id: string, area?: Rect): Promise<Picture> {
  return id === 'screen' ? pictures.screen(area) : pictures.window(Number(id))
}

function dataUrl(picture: Picture): string {
  return `data:image/png;base64,${encodePng(picture).toString('base64')}`
}
