import type { RecorderService } from '#main-process/services/recorder/serveRecorder.ts'
import { host } from '../host.ts'
import { GivenUp } from '../windows/askInWindow.ts'
import { SnapshotWindow } from '../windows/snapshotWindow/SnapshotWindow.ts'
import { withoutWheel } from './captures/withoutWheel.ts'

const recorder = host.service<RecorderService>('recorder')

/** Gets a recording ready; the wheel's recorder buttons then steer it. */
export const recorderService = {
  recordVideoScreen: (withAudio = false): Promise<void> => recorder.record({ kind: 'screen' }, withAudio),

  /** Gives the picker's reason when no window was chosen. */
  async recordVideoWindow(withAudio = false): Promise<string | undefined> {
    let id: string
    try {
      id = (await withoutWheel(() => SnapshotWindow.captureSource())).id
    } catch (error) {
      if (!(error instanceof GivenUp)) throw error
      return error.message
    }
    await recorder.record({ kind: 'window', id }, withAudio)
    return undefined
  },

  recordAudio: (): Promise<void> => recorder.record({ kind: 'microphone' }, true),
}
