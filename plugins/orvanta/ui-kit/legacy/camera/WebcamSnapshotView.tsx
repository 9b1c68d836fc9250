/*
 * Opens a window with the live picture of the computer's camera and promises one photo per
 * `takePicture`. `openCamera` stores the stream and sets the fields that the template reads; the
 * video drawn then gets the stream through `showCamera`, and once it can play, the photo button is
 * enabled. Capturing, choosing a file, cancelling and destroying all pass through `close`, which
 * stops the camera and resets the fields.
 */
import type { ReactNode } from 'react'
import type { WebcamView } from '#foundation/hosts/cameraViews.ts'
import { Button } from '../../elements/buttons/Button.tsx'
import { FileButton } from '../../elements/buttons/FileButton.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '../../modals/ModalWindow.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import { CAMERA, type FileEvent, readPhoto, shrinkPicture } from './photos.ts'

/** Shows what the computer's camera sees, for a photo. Without a camera a picture can be chosen. */
export class WebcamSnapshotView extends LegacyView implements WebcamView {
  /** It has turned out whether there is a camera. */
  declare isActive: boolean
  declare hasWebCam: boolean
  /** There may be one, but its user or the browser doesn't allow it. */
  declare isRefused: boolean
  declare isCameraPlaying: boolean
  declare isVisible: boolean
  /** The chosen file is no picture that the browser knows. */
  declare isUnreadable: boolean
  declare private video?: HTMLVideoElement
  /**
   * The latest request for the camera. `openCamera` compares it after waiting, to learn whether
   * the answer is still wanted.
   */
  declare private opening?: Promise<MediaStream>
  declare private stream?: MediaStream
  declare private resolve?: (picture: string) => void
  declare private reject?: () => void

  override init(options: object): void {
    // The options come last, so they win over these defaults.
    super.init({ ...NOTHING_SHOWN, isVisible: false, ...options })
  }

  get isWaiting(): boolean {
    return !this.isActive
  }

  takePicture(): Promise<string> {
    // Rejects the promise of a call that is still open before its `resolve` and `reject` are
    // replaced below; it would stay pending otherwise.
    if (this.isVisible) this.cancelPicture()
    this.set('isVisible', true)
    void this.openCamera()
    return new Promise((resolve, reject) => {
      this.resolve = resolve
      this.reject = reject
    })
  }

  capturePicture(): void {
    // Has to be copied before `close` stops the stream that the video shows.
    const picture = shrinkPicture(this.video!)
    this.close()
    this.resolve?.(picture)
  }

  async usePictureFromLibrary(event: FileEvent): Promise<void> {
    try {
      const picture = await readPhoto(event)
      // The window may have been closed while the file was being read; the picture is dropped
      // then.
      if (!picture || !this.isVisible) return
      this.close()
      this.resolve?.(picture)
    } catch {
      // A failure that arrives after closing sets false, so the next window doesn't open with an
      // old message.
      this.set('isUnreadable', this.isVisible)
    }
  }

  cancelPicture(): void {
    this.close()
    // Has no effect on a promise that has been resolved already, as a promise settles once.
    this.reject?.()
  }

  override destroy(): void {
    this.close()
    super.destroy()
  }

  override _tplContent(): ReactNode {
    if (!this.isVisible) return null
    const { captureImage } = this.lang.core
    const { camera } = this.lang.mobile
    return (
      <ModalWindow
        title={captureImage.takePicture}
        wrapperCls="modal-window mod-fit"
        onClose={() => this.cancelPicture()}
      >
        <ModalWindowBody wrapperCls="ov-webcam">
          <div className="ov-webcam__stage">
            {this.isWaiting && <p role="status">{captureImage.pleaseAllow}</p>}
            {this.isActive && !this.hasWebCam && (
              <p role="status">{this.isRefused ? captureImage.cameraRefused : captureImage.noCamera}</p>
            )}
            {this.hasWebCam && (
              <video
                ref={this.proxy(this.showCamera)}
                autoPlay
                muted
                playsInline
                onCanPlay={() => this.set('isCameraPlaying', true)}
              />
            )}
          </div>
          {this.isUnreadable && (
            <p className="alert alert-danger" role="alert">
              {captureImage.unreadable}
            </p>
          )}
        </ModalWindowBody>
        <ModalWindowFooter>
          <Button buttonType={3} text={camera.cancel} action={() => this.cancelPicture()} />
          <FileButton
            text={captureImage.uploadImage}
            onFileSelected={(files) => this.usePictureFromLibrary({ target: { files } })}
          />
          <Button
            buttonType={1}
            text={camera.photo}
            disabled={!this.isCameraPlaying}
            action={() => this.capturePicture()}
          />
        </ModalWindowFooter>
      </ModalWindow>
    )
  }

  /**
   * React calls this with the element when it appears and with null when it goes. The stream is an
   * object and can't be given as an attribute in the markup, so it is assigned here. The template
   * passes the method through `proxy`, whose result stays the same, so a redraw doesn't detach and
   * attach the video again.
   */
  private showCamera(video: HTMLVideoElement | null): void {
    this.video = video ?? undefined
    if (video) video.srcObject = this.stream ?? null
  }

  private async openCamera(): Promise<void> {
    // Pages of an insecure address have no way to the camera at all.
    const opening = navigator.mediaDevices?.getUserMedia({ video: CAMERA })
    this.opening = opening
    let isRefused = false
    // Without `mediaDevices` there is no promise to wait for: the stream is undefined and
    // `isRefused` stays false, which shows the text for no camera.
    const stream = await opening?.catch((error: Partial<Error> | undefined) => {
      // Other errors, such as `NotFoundError` when no device exists, count as having no camera.
      isRefused = error?.name === 'NotAllowedError'
      return undefined
    })
    // The window was closed, or closed and opened again, while the browser was asking. `close`
    // couldn't stop this stream because it wasn't stored yet, so it is stopped here. `isVisible`
    // is needed too, since both requests are undefined where there is no `mediaDevices`.
    if (this.opening !== opening || !this.isVisible) {
      stop(stream)
      return
    }
    // Stored before `hasWebCam` makes the video appear, because `showCamera` reads it then.
    // `isActive` follows last, when the fields that choose the text are set.
    this.stream = stream
    this.set('isRefused', isRefused)
    this.set('hasWebCam', stream !== undefined)
    this.set('isActive', true)
  }

  private close(): void {
    stop(this.stream)
    // Clearing `opening` also disowns a request that is still running.
    this.stream = this.opening = undefined
    for (const [field, value] of Object.entries({ ...NOTHING_SHOWN, isVisible: false })) this.set(field, value)
  }
}

const NOTHING_SHOWN = {
  isActive: false,
  hasWebCam: false,
  isRefused: false,
  isCameraPlaying: false,
  isUnreadable: false,
}

/**
 * Ending the tracks is what releases the camera; dropping the reference alone would leave it on.
 */
function stop(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop()
}
