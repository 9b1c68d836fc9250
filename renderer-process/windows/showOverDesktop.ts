/*
 * Lays a picture of the desktop, at the size of the wheel's display, behind the page's content,
 * then freezes, shows and focuses the window and thaws it once the paint has been waited for. An
 * error on the way is logged and ends in the same `cancel` that Escape calls.
 */
import { logService } from '#common/LogService.ts'
import { wheelDisplay } from '#common/shell/windowUtils.ts'
import { host } from '../host.ts'
import { capture } from '../services/captures/capture.ts'
import { painted } from '../utils/painted.ts'

/** Shows this page's window when it looks like the desktop beneath it. Escape gives up. */
export function showOverDesktop(cancel: () => void): void {
  addEventListener('keydown', ({ key }) => key === 'Escape' && cancel())
  show().catch((error) => {
    logService.error('renderer-process/windows/showOverDesktop', error)
    cancel()
  })
}

async function show(): Promise<void> {
  const picture = new Image()
  picture.src = await capture.background()
  // Showing the window before the picture is decoded could let it appear without its backdrop.
  await picture.decode()
  const { bounds } = wheelDisplay()
  picture.alt = ''
  picture.style.cssText = `position: fixed; z-index: -1; top: 0; left: 0; width: ${bounds.width}px; height: ${bounds.height}px`
  document.body.prepend(picture)
  const window = host.windows.get(host.windowId)
  window?.freeze(bounds)
  window?.show()
  window?.focus()
  await painted(window?.getBounds() ?? bounds)
  window?.thaw()
}
