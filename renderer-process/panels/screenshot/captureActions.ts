import { logService } from '#common/LogService.ts'
import type { PictureSource } from '../../components/CaptureSelection.tsx'
import { EVENT_TYPES } from '../../constants/EVENT_TYPES.ts'
import { host } from '../../host.ts'
import { analyticsService } from '../../services/analyticsService.ts'
import { snapshotServices } from '../../services/captures/snapshotServices.ts'
import { recorderService } from '../../services/recorderService.ts'
import { GivenUp } from '../../windows/askInWindow.ts'

const source = 'renderer-process/panels/screenshot'

/** Takes a picture and keeps it. False when the teacher gives up. */
export async function capturePicture(from: PictureSource): Promise<boolean> {
  try {
    const picture = await snapshotServices[from].capture()
    // An area is kept when it is cut out.
    if (from !== 'area') host.send('capture-store', picture)
    analyticsService.capture(EVENT_TYPES.CAPTURE_SNAPSHOT)
    return true
  } catch (error) {
    if (error instanceof GivenUp) return false
    logService.error(`${source} -> capturePicture`, error)
    throw error
  }
}

/** Gets a recording ready, upon which the wheel closes the panel and shows the recorder's buttons. */
export async function startRecording(from: 'screen' | 'window' | 'audio', withAudio: boolean): Promise<void> {
  try {
    if (from === 'audio') await recorderService.recordAudio()
    else if (from === 'screen') await recorderService.recordVideoScreen(withAudio)
    else if (await recorderService.recordVideoWindow(withAudio)) return
    analyticsService.capture(from === 'audio' ? EVENT_TYPES.CAPTURE_AUDIO : EVENT_TYPES.CAPTURE_VIDEO)
  } catch (error) {
    logService.error(`${source} -> startRecording`, error)
    throw error
  }
}
