/**
 * The script that makes a page a program's window: the browser's own keys (reload, close, print, find), its zoom and its
 * menu do nothing there. The page's own handlers come first, and fields keep what edits their text.
 */
export function withoutBrowserHabits({ keepsTools }: { keepsTools: boolean }): string {
  return `if (window.top === window) {
  // Only where a keyboard has no Latin letters, a key goes by its place.
  const letterOf = ({ key, code }) => (/^[a-z]$/i.test(key) ? key : code.replace('Key', '')).toLowerCase()
  const isEditing = (event) =>
    /^(Arrow|Home|End|Backspace|Insert)/.test(event.key) || (event.key === 'Delete' && !event.shiftKey) ||
    (event.shiftKey ? /^[vz]$/ : /^[acvxyz]$/).test(letterOf(event))
  const isTool = ({ key, code, shiftKey }) => key === 'F12' || key === 'F5' || (shiftKey && code === 'KeyI')
  const isField = (target) => target.isContentEditable || target.matches?.('input, textarea')
  addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, altKey, target } = event
    if (${keepsTools} && isTool(event)) return
    // Both keys together are AltGr, which types.
    const isCommand = (ctrlKey || metaKey) && !altKey && !isEditing(event)
    const isTravel = altKey && !ctrlKey && /^(ArrowLeft|ArrowRight|Home)$/.test(key) && !(/Mac/.test(navigator.platform) && isField(target))
    if (isCommand || isTravel || /^(F(1|3|5|6|7|11|12)|Browser.+)$/.test(key)) event.preventDefault()
  })
  addEventListener('wheel', (event) => event.ctrlKey && event.preventDefault(), { passive: false })
  addEventListener('contextmenu', (event) => !${keepsTools} && !isField(event.target) && event.preventDefault())
  addEventListener('DOMContentLoaded', () => { document.documentElement.style.touchAction = 'pan-x pan-y' })
}`
}
