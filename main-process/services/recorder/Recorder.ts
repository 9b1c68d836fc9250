import { join } from 'node:path'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { oneRun } from '#foundation/events/oneRun.ts'
import type { CaptureSource, RecorderPage } from '#host/main/types.ts'
import { Turns } from '#host/Turns.ts'
import type { RecorderReport, RecorderSource } from '#renderer-process/windows/recorder/VideoRecorder.ts'
import type { Shell } from '../../shell.ts'
import type { CaptureStore } from '../captures/CaptureStore.ts'
import { NotificationService } from '../NotificationService.ts'
import type { RecordingClock } from './RecordingClock.ts'
import { RecordingFile } from './RecordingFile.ts'

const source = 'main-process/services/recorder'

export interface RecorderState {
  recording: boolean
  recorderPaused: boolean
}

/** Records what the teacher shows or says. The page that records sends slices; their files belong to main. */
export class Recorder {
  /** Stands for all that is recorded of one source, so that the desk can tell whose it is. */
  work: object = {}
  private readonly shell: Shell
  private readonly store: CaptureStore
  private readonly notifications: NotificationService
  private readonly files = new Map<string, RecordingFile>()
  private page: RecorderPage | undefined
  /** What opens or closes the page now; whoever wants another source meanwhile waits for it. */
  private readonly turns = new Turns()
  /** The name of the recording that runs or pauses. */
  private current: string | undefined
  private isPaused = false
  /** The id of the display that is recorded, where there are others beside it. */
  private display: string | undefined
  private isWindow = false

  constructor(shell: Shell, store: CaptureStore) {
    this.shell = shell
    this.store = store
    this.notifications = new NotificationService(shell)
  }

  /** Until its last recording is written and its browser has gone. */
  get isOpen(): boolean {
    return this.page !== undefined || this.turns.isBusy
  }

  get isRecording(): boolean {
    return this.current !== undefined
  }

  /** What the wheel's buttons show; nothing while no source is chosen. */
  get state(): RecorderState | undefined {
    return this.page && { recording: this.isRecording, recorderPaused: this.isRecording && this.isPaused }
  }

  /** The recorded time; it starts anew with each recording. */
  get seconds(): number {
    return Math.floor((this.clock?.milliseconds ?? 0) / 1000)
  }

  private get clock(): RecordingClock | undefined {
    return this.files.get(this.current ?? '')?.clock
  }

  /** A display that was unplugged would give black pictures without end. */
  checkDisplay(): void {
    const { display } = this
    if (display === undefined || this.shell.windows.screen.displays().some(({ id }) => id === display)) return
    this.display = undefined
    void this.loseSource(this.page)
  }

  /** Gets ready to record a screen, a window or, without a source, the microphone. */
  record(captureSource: CaptureSource | undefined, withAudio: boolean): Promise<void> {
    this.work = {}
    return this.turns.take(async () => {
      await this.close()
      await this.open(captureSource, withAudio)
    })
  }

  private async open(captureSource: CaptureSource | undefined, withAudio: boolean): Promise<void> {
    const { capture, windows } = this.shell
    const page = await capture.openRecorder(shellPageUrl('recorder'), captureSource)
    try {
      const displays = windows.screen.displays()
      const { id, bounds, scaleFactor } = displays[captureSource?.display ?? 0]!
      this.display = captureSource?.kind === 'screen' && displays.length > 1 ? id : undefined
      const picture = { width: bounds.width * scaleFactor, height: bounds.height * scaleFactor }
      const options: RecorderSource = { picture: captureSource && picture, withAudio }
      const recorded = await inTime(page.call('record', options))
      // The browser finds a window by its name, which another one may have too.
      if (captureSource?.kind === 'window' && !String(recorded).startsWith(`window:${captureSource.id}:`))
        throw new ServiceFailure('OTHER_WINDOW', `Another window than "${captureSource.name}" would be recorded`)
    } catch (error) {
      await page.close()
      throw error
    }
    page.onTold((report) => this.hear(page, report as RecorderReport))
    void page.ended.then(() => this.loseSource(page))
    this.page = page
    this.isWindow = captureSource?.kind === 'window'
    this.tellWheel('recorder-mode')
  }

  start(): void {
    if (!this.page || this.current) return
    const name = this.store.begin()
    this.current = name
    this.isPaused = false
    this.files.set(name, new RecordingFile(join(this.store.folder, name)))
    this.clock?.run()
    this.command('start', name)
    // Where nothing can be written, it ends at once.
    void this.write(name, Buffer.alloc(0))
  }

  pause(): void {
    if (!this.current) return
    this.clock?.pause()
    this.isPaused = true
    this.command('pause')
  }

  resume(): void {
    if (!this.current) return
    this.clock?.run()
    this.isPaused = false
    this.command('resume')
  }

  stop(): void {
    if (!this.current) return
    this.clock?.pause()
    this.current = undefined
    this.command('stop')
  }

  /** Lets go of the source. What was recorded until now is written first. */
  readonly end = oneRun(() => this.turns.take(() => this.close()))

  /** Somebody else comes, who finds the wheel without the recorder's buttons. Nobody waits long for one that hangs. */
  async release(): Promise<void> {
    if (!this.isOpen) return
    await inTime(this.end()).catch((error) => logService.error(`${source} -> release`, error))
    this.tellWheel('recorder-mode-ended')
  }

  private async close(): Promise<void> {
    const { page } = this
    if (!page) return
    this.stop()
    this.page = undefined
    const written = Promise.all([...this.files.values()].map(({ closed }) => closed))
    await inTime(Promise.race([written, page.ended])).catch((error) => logService.error(`${source} -> end`, error))
    await page.close()
    for (const name of this.files.keys()) await this.finish(name, new Error('The browser that records has ended'))
  }

  private command(name: string, ...args: unknown[]): void {
    this.page?.call(name, ...args).catch((error) => {
      logService.error(`${source} -> ${name}`, error)
      this.loseSource(this.page)
    })
  }

  private hear(page: RecorderPage, report: RecorderReport): void {
    if (report.type === 'source-lost') this.loseSource(page)
    else if (report.type === 'stopped') this.hearEnd(report.recording, report.hasFailed)
    else void this.write(report.recording, Buffer.from(report.data, 'base64'))
  }

  private hearEnd(name: string, hasFailed = false): void {
    const { recordingLost, recordingLostWindow } = i18n.notifications
    if (hasFailed && this.current === name) {
      this.stop()
      this.tellWheel('recorder-mode')
    }
    const reason = hasFailed ? new Error('The browser has given the recording up') : undefined
    // It does so with a window that is minimized.
    void this.finish(name, reason, this.isWindow && hasFailed ? recordingLostWindow : recordingLost)
  }

  private async write(name: string, slice: Buffer): Promise<void> {
    const file = this.files.get(name)
    await file?.append(slice)
    if (!file?.failure || this.current !== name) return
    this.stop()
    this.tellWheel('recorder-mode')
  }

  /** Closes the file and tells the teacher how the recording ended. */
  private async finish(name: string, reason?: Error, lost = i18n.notifications.recordingLost): Promise<void> {
    const file = this.files.get(name)
    if (!file) return
    this.files.delete(name)
    await file.close()
    file.lost ??= reason
    this.store.finish(name)
    const { fileSaved, recordingCutShort, recordingNotSaved, recordingTooShort } = i18n.notifications
    const error = file.failure ?? file.lost
    if (error) logService.error(`${source} -> finish`, error)
    if (file.failure)
      this.notifications.notify(file.size ? { ...recordingCutShort, subtitle: name } : recordingNotSaved)
    else if (file.lost) this.notifications.notify({ ...lost, subtitle: file.size ? name : undefined })
    else if (file.size === 0) this.notifications.notify(recordingTooShort)
    else this.notifications.notify({ title: fileSaved, subtitle: name, message: this.store.folder })
    this.tellWheel('capture-stored')
  }

  /** Nothing more can come: the microphone, window or display has gone, or the browser that records has ended. */
  private async loseSource(page: RecorderPage | undefined): Promise<void> {
    if (!page || page !== this.page || this.end.running) return
    const file = this.files.get(this.current ?? '')
    if (file) file.lost = new Error('What was recorded has gone')
    else this.notifications.notify(i18n.notifications.recordingLost)
    this.tellWheel('recorder-mode-ended')
    await this.end()
  }

  private tellWheel(message: 'recorder-mode' | 'recorder-mode-ended' | 'capture-stored'): void {
    this.shell.windows.get('wheel')?.page.send(message)
  }
}

const patience = 15_000

function inTime<Result>(work: Promise<Result>): Promise<Result> {
  let timer: NodeJS.Timeout | undefined
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('The recorder doesn’t answer')), patience)
  })
  return Promise.race([work, tooLate]).finally(() => clearTimeout(timer))
}
