/*
 * Sets the flags for text direction, quitting and a changing session address, and answers the
 * messages that move or resize the wheel. The window is looked up anew at each message, as it may
 * be gone by then.
 */
import { logService } from '#common/LogService.ts'
import { getShortLocale } from '#common/shell/locale.ts'
import type { Shell } from '../../shell.ts'
import { moveWheel, resizeWheel } from './wheelBounds.ts'

const source = 'main-process/windows/wheel/wheel'
const rightToLeftLanguages = ['ar']

/** What main does for the wheel and the window of the class session. */
export function registerWheel(shell: Shell): void {
  const { app, messages, windows } = shell
  app.setFlag('isRTL', rightToLeftLanguages.includes(getShortLocale(app.info.locale)))
  app.onBeforeQuit(() => {
    // Set before windows close, since their handlers read it: the whiteboard, for one, then no
    // longer reports to the wheel.
    app.setFlag('forceQuit', true)
    windows.get('presenter-session')?.close()
  })
  serveBounds(shell)
  messages.on('session-url-change', () => {
    // The flag goes up before the event and stays until the page has navigated, so whoever hears
    // the event finds it set.
    app.setFlag('changingUrl', true)
    windows.events.emit('session-url-changing')
    windows.get('presenter-session')?.page.onceNavigated(() => app.setFlag('changingUrl', false))
  })
  messages.on('login-expired', (sender, detail) => sender.send('login-expired', detail))
  messages.on('results-viewer-hide', (sender, nothing) => sender.send('results-viewer-hide', nothing))
}

function serveBounds({ messages, windows }: Shell): void {
  messages.on('wheel-setbound', (_, size, position, animate = false) => {
    const wheel = windows.get('wheel')
    if (!wheel) return
    logService.info(`${source} -> wheel-setbound`, size, position)
    try {
      const bounds = resizeWheel(wheel.getBounds(), size, position)
      // Without usable numbers there are no bounds, and the wheel stays as it is.
      if (bounds) wheel.setBounds(bounds, animate)
    } catch (error) {
      logService.error(`${source} -> exception`, { ...position, size }, error)
    }
    // Sent after a failure or an unchanged size, too, so the page isn't left waiting for it.
    wheel.page.send('wheel-setbound-done')
  })
  // Unlike above, missing numbers get defaults here, and no reply is sent.
  messages.on('wheel-move', (_, size, position) => windows.get('wheel')?.setBounds(moveWheel(size, position)))
}
