/*
 * Gets a picture by the first way that is open: the native container, then the page that hosts
 * this one, then the browser's webcam. The browser's views are loaded when first needed and then
 * kept for the module's lifetime, so later calls reuse them.
 */
import { cameraViews, type MobileCameraControl, PHOTO, type WebcamView } from './cameraViews.ts'
import { hostClient } from './HostClient.ts'
import { findContainer, type PictureOptions } from './NativeContainer.ts'

let webcamView: WebcamView | undefined
let mobileView: MobileCameraControl | undefined

/** Pictures as data addresses, from the best camera that the page can reach. */
export const CameraService = {
  // True exactly when getPicture won't fall back to the webcam.
  hasNativeUI: () => findContainer() !== undefined || hostClient.isClient(),

  // The call's name also travels to the hosting page, where HostBridge looks the operation up by
  // it, so both sides must agree on the spelling.
  takePicture: (allowEdit = false) => getPicture('takePicture', 'camera', allowEdit),

  usePictureFromLibrary: (allowEdit = false) => getPicture('usePictureFromLibrary', 'library', allowEdit),

  useBrowserUI: showWebcam,

  /** Draws the camera's control into the element. */
  async useMobileBrowserUI(element: Element, callback: (picture: string) => void): Promise<void> {
    const { MobileCameraView } = await cameraViews.load()
    // Assigned after the wait, and only if still empty, so two overlapping calls share one view.
    mobileView ??= new MobileCameraView()
    mobileView.takePicture(callback)
    await mobileView.render(element)
  },

  cancelPicture(): void {
    // Nothing happens before a webcam view has been made.
    webcamView?.cancelPicture()
  },
}

async function getPicture(call: string, source: PictureOptions['source'], allowEdit: boolean): Promise<string> {
  const container = findContainer()
  if (container) {
    // Width and height get the same limit, so upright and wide pictures need no different options.
    return container.camera.getPicture({
      source,
      allowEdit,
      quality: 100 * PHOTO.quality,
      targetWidth: PHOTO.longerSide,
      targetHeight: PHOTO.longerSide,
      correctOrientation: true,
      encodingType: 'png',
      asDataAddress: true,
    })
  }
  // A hosting page that sends no reply leaves this promise pending. The webcam is not told of
  // allowEdit.
  return hostClient.isClient() ? hostClient.request('camera', call, [allowEdit]) : showWebcam()
}

async function showWebcam(): Promise<string> {
  const { WebcamSnapshotView } = await cameraViews.load()
  webcamView ??= new WebcamSnapshotView()
  await webcamView.render()
  return webcamView.takePicture()
}
