/*
 * Offers the recorder to the shell's pages in two ways: a service that prepares a recording, and
 * messages that start, pause, resume and stop it. All of them act on one Recorder. A timer beats
 * each second, to check the display and to send the elapsed seconds to the page that last asked
 * for the clock. Quitting waits until an open recorder has ended.
 */
import type { Messages } from '#common/shell/messages.ts'
import { wheelDisplay } from '#common/shell/windowUtils.ts'
import type { CaptureSource, HostPage } from '#host/main/types.ts'
import type { Shell } from '../../shell.ts'
import type { CaptureStore } from '../captures/CaptureStore.ts'
import { Recorder, type RecorderState } from './Recorder.ts'

/** What a page may ask to be recorded. */
export interface RecorderService {
  /**
   * The display on which the wheel stands, a window by its id, or the microphone alone. The wheel is told when the
   * recording can begin.
   */
  record(
    source: { kind: 'screen' } | { kind: 'microphone' } | { kind: 'window'; id: string },
    withAudio: boolean,
  ): Promise<void>
  getState(): RecorderState | undefined
}

const screen: CaptureSource = { id: 'screen', name: 'Screen', kind: 'screen', thumbnail: '' }

export function serveRecorder(shell: Shell, store: CaptureStore): Recorder {
  const { app, capture, messages, services, windows } = shell
  const recorder = new Recorder(shell, store)
  services.provide<RecorderService>('recorder', ['shell'], () => ({
    getState: () => recorder.state,
    async record(wanted, withAudio) {
      // The microphone has no picture source, and its sound is on whatever withAudio says.
      if (wanted.kind === 'microphone') return recorder.record(undefined, true)
      if (wanted.kind === 'screen') {
        const { id } = wheelDisplay(windows)
        // The display is passed on by its position in the list, not by its id: with a projector
        // beside the laptop, the laptop is 0 and the projector 1.
        const display = windows.screen.displays().findIndex((one) => one.id === id)
        return recorder.record({ ...screen, display }, withAudio)
      }
      // The list is fetched anew, as the window may have closed since the page learned its id.
      const found = await capture.windows({ width: 1, height: 1 })
      const window = found.find(({ id }) => id === wanted.id)
      if (!window) throw new Error('The window that was to be recorded has closed')
      await recorder.record(window, withAudio)
    },
  }))

  let clockPage: HostPage<Messages> | undefined
  const tick = () => clockPage?.send('recording-tick', recorder.seconds)
  const commands = {
    'recorder-start': () => recorder.start(),
    'recorder-pause': () => recorder.pause(),
    'recorder-resume': () => recorder.resume(),
    'recorder-stop': () => recorder.stop(),
    'recorder-mode-end': () => void recorder.end(),
  }
  for (const [name, command] of Object.entries(commands)) {
    messages.on(name as keyof typeof commands, (sender) => {
      if (sender.kind !== 'shell') return
      command()
      // The clock is right at once after a command, without waiting for the next beat.
      tick()
    })
  }
  messages.on('recording-timer', (sender) => {
    clockPage = sender
    tick()
  })
  // unref keeps this timer from holding the process open by itself.
  setInterval(() => {
    recorder.checkDisplay()
    if (recorder.isRecording) tick()
  }, 1000).unref()

  // The first quit is held and the recorder ended; the second finds it no longer open and goes
  // through. By finally the quit is asked for again even when ending fails.
  app.onBeforeQuit((quit) => {
    if (!recorder.isOpen) return
    quit.hold()
    void recorder.end().finally(() => app.quit())
  })
  return recorder
}
