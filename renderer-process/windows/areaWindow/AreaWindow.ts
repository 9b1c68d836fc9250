import type { CropRect } from '#common/shell/messages.ts'
import { askInWindow, GivenUp } from '../askInWindow.ts'

/** The window in which the teacher drags out a part of the screen. */
export const AreaWindow = {
  async captureArea(): Promise<{ dataUrl: string; crop: CropRect }> {
    const { dataUrl, answer } = await askInWindow('area', 'area-capture-answer')
    if (!answer.crop) throw new GivenUp('No data retrieved')
    return { dataUrl, crop: answer.crop }
  },
}
