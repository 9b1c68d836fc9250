import { LegacyView } from '../core/LegacyView.tsx'
import { type FileEvent, readPhoto } from './photos.ts'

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
    const picture = await readPhoto(event)
    if (picture) this.resolve?.(picture)
    return picture
  }
}
