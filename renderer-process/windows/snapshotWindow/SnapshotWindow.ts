import type { CaptureSource } from '#host/main/types.ts'
import { capture, GivenUp } from '../../services/captures/capture.ts'

/** The window in which the teacher picks one of the open windows. */
export const SnapshotWindow = {
  async captureSource(): Promise<CaptureSource> {
    const { source } = await capture.ask('snapshot')
    if (!source) throw new GivenUp('No snapshot source selected')
    return source
  },
}
