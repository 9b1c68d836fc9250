import type { DevToolsSession } from '../browser/DevTools.ts'
import { worldName } from './pageScript.ts'

const binding = 'askForWindow'

/**
 * Catches the links by which a user opens new windows. The browser would first show such a window with all its own bars,
 * even when it is to close at once.
 */
export function watchLinks(session: DevToolsSession, ask: (url: string) => void): void {
  session.on('Runtime.bindingCalled', ({ name, payload }) => {
    if (name === binding) ask(payload)
  })
  session.tell('Runtime.addBinding', { name: binding, executionContextName: worldName })
  session.tell('Page.addScriptToEvaluateOnNewDocument', { source: script, worldName })
}

const script = `for (const type of ['click', 'auxclick']) {
  addEventListener(type, (event) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement)
    if (!link || !event.isTrusted || event.defaultPrevented || event.button > 1 || link.hasAttribute('download')) return
    const opensWindow =
      link.target.toLowerCase() === '_blank' || event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey
    // A site may not lead to files on this computer; the browser itself refuses that.
    const isSafe = /^(https?|mailto):$/.test(link.protocol) || (link.protocol === 'file:' && location.protocol === 'file:')
    if (!opensWindow || !isSafe) return
    event.preventDefault()
    ${binding}(link.href)
  })
}`
