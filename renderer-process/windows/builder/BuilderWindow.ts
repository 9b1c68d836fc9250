// Kept for its names: nothing in the product uses this file.

import { insertImage } from '#common/shell/insertImage.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isWindowOnTop, isWindowVisible } from '#common/shell/windowUtils.ts'

/** The window in which lessons, assessments and activities of this computer are edited. */
export const BuilderWindow = {
  isVisible: (): boolean => isWindowVisible(WINDOW_ID.BUILDER),
  isWindowOnTop: (): boolean => isWindowOnTop(WINDOW_ID.BUILDER),

  addImage: (filePath: string): void => insertImage(WINDOW_ID.BUILDER, filePath),
}
