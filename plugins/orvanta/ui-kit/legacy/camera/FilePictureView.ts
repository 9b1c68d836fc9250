import { LegacyView } from '../core/LegacyView.tsx'
import { cutPicture, type FileEvent, readPicture, shrinkPicture } from './photos.ts'

const PORTRAIT = { width: 240, height: 320 }

/** Takes pictures with a page's own file input, whose changes the page hands to `usePictureFromLibrary`. */
export class FilePictureView extends LegacyView {
  declare fileInput: HTMLInputElement
  declare isVisible: boolean
  declare private resolve?: (picture: string) => void

  takePicture(): Promise<string> {
    this.set('isVisible', false)
    this.fileInput.click()
    return new Promise((resolve) => {
      this.resolve = resolve
    })
  }

  /** Also fulfils what `takePicture` has promised. */
  async usePictureFromLibrary(event: FileEvent): Promise<string | undefined> {
    const isPortrait = window.innerHeight > window.innerWidth
    const image = await readPicture(event)
    if (!image) return undefined
    const picture = isPortrait ? cutPicture(image, PORTRAIT) : shrinkPicture(image)
    this.resolve?.(picture)
    return picture
  }
}
