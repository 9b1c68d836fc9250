import type { SuppliedSource } from '../../testing.ts'
import type { Rect, Size } from '../../types.ts'
import type { Picture, ScreenPictures } from '../dressing/WindowDressing.ts'
import type { Capture, CaptureSource } from '../types.ts'
import { shrinkPicture } from './pictures.ts'
import { encodePng } from './png.ts'

/** Still pictures of the screen and of single windows. */
export class ScreenCapture implements Capture {
  private readonly pictures: () => ScreenPictures | undefined
  private readonly supplied: () => SuppliedSource[] | undefined
  readonly openRecorder: Capture['openRecorder']

  /** `supplied` are the sources that a scenario shows in place of the real ones. */
  constructor(
    pictures: () => ScreenPictures | undefined,
    supplied: () => SuppliedSource[] | undefined,
    openRecorder: Capture['openRecorder'],
  ) {
    this.pictures = pictures
    this.supplied = supplied
    this.openRecorder = openRecorder
  }

  async sources({
    kinds,
    thumbnail,
  }: {
    kinds: Array<'screen' | 'window'>
    thumbnail: Size
  }): Promise<CaptureSource[]> {
    const supplied = this.supplied()
    if (supplied) {
      const wanted = supplied.filter(({ kind }) => kinds.includes(kind))
      return wanted.map(({ picture, ...source }) => ({ ...source, thumbnail: picture }))
    }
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
    const supplied = this.supplied()?.find(({ id }) => id === sourceId)
    if (supplied) return supplied.picture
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
