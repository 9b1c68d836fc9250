import type { Size } from '#host/types.ts'
import { toBase64 } from '../../utils/toBase64.ts'

/** What the recorder tells main. Of one recording all slices come in their order, then its end. */
export type RecorderReport =
  | { type: 'slice'; recording: string; data: string }
  | { type: 'stopped'; recording: string; hasFailed?: boolean }
  /** The recorded window was closed, or the microphone taken away. */
  | { type: 'source-lost' }

export interface RecorderSource {
  /** The screen's size when it or a window is recorded; the microphone alone without it. */
  picture?: Size
  withAudio: boolean
}

/** The data comes in slices of this many milliseconds, so that a long recording takes no more memory than a short one. */
const TIMESLICE = 5000

/** The browser records no larger pictures, as those of a display with more than 4K: they are shrunk. */
const MOST_PIXELS = 3840 * 2400

/** Records one source into as many recordings as main asks for, one after the other. */
export class VideoRecorder {
  private readonly tell: (report: RecorderReport) => void
  private mediaType = ''
  private stream: MediaStream | undefined
  private mediaRecorder: MediaRecorder | undefined

  constructor(tell: (report: RecorderReport) => void) {
    this.tell = tell
  }

  /** Opens the streams and gives the id of what is recorded. */
  async record({ picture, withAudio }: RecorderSource): Promise<string | undefined> {
    const { mediaDevices } = navigator
    if (picture) {
      const scale = Math.min(1, Math.sqrt(MOST_PIXELS / (picture.width * picture.height)))
      const [width, height] = [picture.width, picture.height].map((side) => ({ max: Math.floor(side * scale) }))
      this.mediaType = 'video/webm;codecs=h264'
      this.stream = await mediaDevices.getDisplayMedia({ video: { width, height }, audio: false })
      if (withAudio) {
        const [microphone] = (await mediaDevices.getUserMedia({ audio: true })).getAudioTracks()
        if (microphone) this.stream.addTrack(microphone)
      }
    } else {
      this.mediaType = 'audio/webm;codecs=opus'
      this.stream = await mediaDevices.getUserMedia({ audio: true })
    }
    // Nobody would notice a voice that is missing from there on.
    for (const track of this.stream.getTracks())
      track.addEventListener('ended', () => this.tell({ type: 'source-lost' }))
    const [main] = [...this.stream.getVideoTracks(), ...this.stream.getAudioTracks()]
    return main?.getSettings().deviceId
  }

  /** One frame of the screen, as PNG in base64. */
  async takePicture(): Promise<string> {
    const video = document.createElement('video')
    video.muted = true
    // Without a limit it would be shrunk to this browser's own, unseen screen.
    const size = { width: { max: 16_000 }, height: { max: 16_000 }, resizeMode: 'none' }
    video.srcObject = await navigator.mediaDevices.getDisplayMedia({ video: size, audio: false })
    await video.play()
    const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight)
    canvas.getContext('2d')?.drawImage(video, 0, 0)
    return toBase64(await canvas.convertToBlob())
  }

  /** Each recording has a recorder of its own, so that the last slices of one never reach the next. */
  start(recording: string): void {
    if (!this.stream) return
    const mediaRecorder = new MediaRecorder(this.stream, { mimeType: this.mediaType })
    let told = Promise.resolve()
    mediaRecorder.ondataavailable = ({ data }) => {
      told = told.then(async () => this.tell({ type: 'slice', recording, data: await toBase64(data) }))
    }
    let hasFailed = false
    mediaRecorder.onerror = () => {
      hasFailed = true
    }
    mediaRecorder.onstop = () => {
      told = told.then(() => this.tell({ type: 'stopped', recording, hasFailed }))
    }
    mediaRecorder.start(TIMESLICE)
    this.mediaRecorder = mediaRecorder
  }

  pause(): void {
    if (this.mediaRecorder?.state === 'recording') this.mediaRecorder.pause()
  }

  resume(): void {
    if (this.mediaRecorder?.state === 'paused') this.mediaRecorder.resume()
  }

  stop(): void {
    if (this.mediaRecorder && this.mediaRecorder.state !== 'inactive') this.mediaRecorder.stop()
  }
}
