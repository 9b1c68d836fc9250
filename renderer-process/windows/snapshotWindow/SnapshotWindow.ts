import type { CaptureSource } from '#host/main/types.ts'
import { askInWindow, GivenUp } from '../askInWindow.ts'

/** The window in which the teacher picks one of the open windows. */
export const SnapshotWindow = {
  async captureSource(): Promise<CaptureSource> {
    const { answer } = await askInWindow('snapshot', 'source-choice-answer')
    if (!answer.source) throw new GivenUp('No snapshot source selected')
    return answer.source
  },
}
