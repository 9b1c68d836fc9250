/*
 * Draws a file button and hands the photo chosen with it to a callback. `takePicture` opens
 * nothing itself: it stores the callback, which then gets each later photo until another call
 * replaces it.
 */
import type { ReactNode } from 'react'
import type { MobileCameraControl } from '#foundation/hosts/cameraViews.ts'
import { FileButton } from '../../elements/buttons/FileButton.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import { type FileEvent, readPhoto } from './photos.ts'

/** A button that lets a phone or tablet offer its own camera and its photos. */
export class MobileCameraView extends LegacyView implements MobileCameraControl {
  declare private callback?: (picture: string) => void
  declare isUnreadable: boolean

  takePicture(callback: (picture: string) => void): void {
    this.callback = callback
  }

  async usePictureFromLibrary(event: FileEvent): Promise<void> {
    try {
      const picture = await readPhoto(event)
      // Runs before the check for a picture, so a choice without a file also clears the message of
      // an earlier failure.
      this.set('isUnreadable', false)
      if (picture) this.callback?.(picture)
    } catch {
      // `readPhoto` rejects when the browser can't decode the file; the callback isn't called
      // then, and the template shows the message.
      this.set('isUnreadable', true)
    }
  }

  override _tplContent(): ReactNode {
    const { captureImage } = this.lang.core
    return (
      <>
        <FileButton
          buttonCls="p-icon-camera"
          text={captureImage.takePicture}
          onFileSelected={(files) => this.usePictureFromLibrary({ target: { files } })}
        />
        {this.isUnreadable && (
          <p className="alert alert-danger" role="alert">
            {captureImage.unreadable}
          </p>
        )}
      </>
    )
  }
}
