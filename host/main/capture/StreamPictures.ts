import type { Rect } from '../../types.ts'
import type { Picture, ScreenPictures } from '../dressing/WindowDressing.ts'
import type { CaptureSource, RecorderPage } from '../types.ts'
import { cropPng, decodePng } from './pictures.ts'

const screen: CaptureSource = { id: 'screen', name: 'Screen', kind: 'screen', thumbnail: '' }

/** Where the system shows no program its pixels, a still picture is a frame of the stream that recordings are made of. */
export class StreamPictures implements ScreenPictures {
  private readonly openRecorder: (source: CaptureSource) => Promise<RecorderPage>

  constructor(openRecorder: (source: CaptureSource) => Promise<RecorderPage>) {
    this.openRecorder = openRecorder
  }

  async screen(area?: Rect): Promise<Picture> {
    const page = await this.openRecorder(screen)
    try {
      const picture = Buffer.from(String(await page.call('takePicture')), 'base64')
      // The stream may show a single display, and none of the others.
      return await decodePng(area ? await cropPng(picture, area).catch(() => picture) : picture)
    } finally {
      await page.close()
    }
  }

  /** The browser lists them to nobody but its own picker. */
  async windows(): Promise<never[]> {
    return []
  }

  window(): Promise<Picture> {
    return Promise.reject(new Error('On this computer no program may take pictures of single windows'))
  }
}
