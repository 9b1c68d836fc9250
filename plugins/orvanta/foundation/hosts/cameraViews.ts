/** Of all that a camera takes here, in pixels and of 1. Handwriting can be read on a board, which shows those of a whole class at once. */
export const PHOTO = { longerSide: 1280, quality: 0.8 }

interface View {
  render(container?: Element): Promise<void>
}

/** Takes a picture with the computer's camera, or lets the user choose a file. */
export interface WebcamView extends View {
  /** Rejects without a reason when the user takes none. */
  takePicture(): Promise<string>
  cancelPicture(): void
}

/** The control that opens a phone's or tablet's own camera. */
export interface MobileCameraControl extends View {
  /** The callback gets each picture. */
  takePicture(callback: (picture: string) => void): void
}

export interface CameraViews {
  WebcamSnapshotView: new () => WebcamView
  MobileCameraView: new () => MobileCameraControl
  /** Works with the file input of the page that makes it. */
  FilePictureView: new (options: {
    fileInput: HTMLInputElement
  }) => View & { takePicture(): Promise<string> }
}

/** The views in which browsers take pictures, brought by the application. */
export const cameraViews: { load(): Promise<CameraViews> } = {
  load: () => Promise.reject(new Error('This page has no camera views.')),
}
