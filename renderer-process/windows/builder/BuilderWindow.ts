import { WINDOW_ID } from '../../constants/windowId.ts'
import { application } from '../../utils/application.ts'
import { isWindowOnTop, isWindowVisible } from '../../utils/windowUtils.ts'

/** The window in which lessons, assessments and activities of this computer are edited. */
export const BuilderWindow = {
  isVisible: (): boolean => isWindowVisible(WINDOW_ID.BUILDER),
  isWindowOnTop: (): boolean => isWindowOnTop(WINDOW_ID.BUILDER),

  /** Puts a picture from this computer on the current card. */
  addImage(filePath: string): void {
    const { windows } = application()
    const builder = windows.get(WINDOW_ID.BUILDER)
    if (!builder) return
    windows.events.emit('local-image-insert', { filePath })
    builder.focus()
  },
}
