/*
 * Turns clicks on the recording buttons into messages to main and mirrors the outcome in the
 * wheel's state at once, without waiting for a reply. Main's events switch the recorder's half
 * ring on and off, and on attaching, main is asked for a recording that is already under way.
 */
import { logService } from '#common/LogService.ts'
import type { RecorderService } from '#main-process/services/recorder/serveRecorder.ts'
import { host } from '../../host.ts'
import type { WheelStore } from './WheelStore.ts'

/** The wheel's buttons for a recording, in half a ring. Main records. */
export class WheelRecorder {
  private readonly wheel: Pick<WheelStore, 'state' | 'setState'>

  constructor(wheel: Pick<WheelStore, 'state' | 'setState'>) {
    this.wheel = wheel
  }

  attach(): void {
    host.on('recorder-mode', this.handleRecorderSelected)
    host.on('recorder-mode-ended', this.handleRecorderLost)
    void this.restore()
  }

  detach(): void {
    host.off('recorder-mode', this.handleRecorderSelected)
    host.off('recorder-mode-ended', this.handleRecorderLost)
  }

  readonly handleRecordingDidClick = (): void => {
    const { recording, recorderPaused } = this.wheel.state
    // From idle, the first click sends start and gives recording without pause, the second sends
    // pause and sets `recorderPaused`, the third sends resume and clears it. Both lines must read
    // the state from before the click.
    host.send(!recording ? 'recorder-start' : recorderPaused ? 'recorder-resume' : 'recorder-pause')
    this.wheel.setState({ recording: true, recorderPaused: recording && !recorderPaused })
  }

  readonly handleStopRecordingDidClick = (): void => {
    host.send('recorder-stop')
    this.wheel.setState({ recording: false, recorderPaused: false })
  }

  private readonly handleRecorderSelected = (): void => {
    this.wheel.setState({
      recorder: true,
      recording: false,
      recorderPaused: false,
      halfWheel: true,
      collapsed: false,
      windowCollapsed: false,
      panel: false,
    })
  }

  /**
   * Leaves `collapsed` and `panel` as they are, so an open ring becomes a full one again.
   */
  private readonly handleRecorderLost = (): void =>
    this.wheel.setState({ recorder: false, recording: false, recorderPaused: false, halfWheel: false })

  /** A recording goes on in main while the wheel's page loads again. */
  private async restore(): Promise<void> {
    try {
      const state = await host.service<RecorderService>('recorder').getState()
      if (!state) return
      this.handleRecorderSelected()
      // Has to come after the call above, which resets `recording` and `recorderPaused` to false;
      // main's state then puts the real values on top.
      this.wheel.setState(state)
    } catch (error) {
      logService.warn('WheelRecorder -> restore', error)
    }
  }
}
