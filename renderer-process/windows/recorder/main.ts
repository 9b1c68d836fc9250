/*
 * Puts a VideoRecorder on the page's global object and passes its reports to tellMain as JSON
 * text.
 */
import { type RecorderReport, VideoRecorder } from './VideoRecorder.ts'

declare global {
  /** Main's ear in this page. */
  function tellMain(text: string): void
  var recorder: VideoRecorder
}

globalThis.recorder = new VideoRecorder((report: RecorderReport) => tellMain(JSON.stringify(report)))
