import type { CropRect } from '#common/shell/messages.ts'
import { capture, GivenUp } from '../../services/captures/capture.ts'

/** The window in which the teacher drags out a part of the screen. */
export const AreaWindow = {
  async captureArea(): Promise<{ dataUrl: string; crop: CropRect }> {
    const { dataUrl, crop } = await capture.ask('area')
    if (!crop) throw new GivenUp('No data retrieved')
    return { dataUrl, crop }
  },
}
