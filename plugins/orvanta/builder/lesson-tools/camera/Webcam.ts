import { CAMERA } from '#ui-kit/legacy/camera/photos.ts'

let opening: Promise<MediaStream> | undefined

/** The page's one running camera. */
export const Webcam = {
  /** Fails where there is no camera or no permission. Gives nothing if it was reset before the permission came. */
  async start(): Promise<MediaStream | undefined> {
    Webcam.reset()
    // Pages of an insecure address have no `mediaDevices`, and fail here as well.
    const own = navigator.mediaDevices.getUserMedia({ video: CAMERA })
    opening = own
    const stream = await own
    return opening === own ? stream : undefined
  },

  /** Stops the camera, or will as soon as it runs. */
  reset(): void {
    opening?.then(stop, () => 'whoever started it is told')
    opening = undefined
  },
}

function stop(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop()
}
