import { markEnglish } from '../locale/markEnglish.ts'
import './notices.css'
import { lang } from '../locale/lang.ts'

export interface Notice {
  type?: 'success' | 'info' | 'warning' | 'error'
  /** Plain text, in which only `<br/>` counts as markup: several messages of the back-end come joined by it. */
  text: string
  /** Milliseconds until it goes by itself; 0: it stays until it is closed. */
  timeout?: number
  /** It tells of something that lasts, such as a lost connection: only its caller takes it away, or who closes it. */
  isLasting?: boolean
  /** Across the top of the page, for what concerns all that is done there. */
  isAtTop?: boolean
  /** A button after the text; pressing it takes the notice away. */
  action?: { text: string; onClick: () => void }
  onHidden?: () => void
}

const ICONS = {
  success: 'p-icon-check-circle',
  info: 'p-icon-info-circle',
  warning: 'p-icon-warning',
  error: 'p-icon-exclamation',
}

/** Hides each notice that is on the page, and what it says if that is all there is to it. */
const shown = new Map<() => void, string | undefined>()
/** Of these, those that `showError` has shown. */
const errors = new Set<() => void>()
const lasting = new Set<() => void>()

/** Tells at the bottom of the page what has just happened. The answer takes the notice away. */
export function showNotice(told: Notice): () => void {
  const { type = 'info', text, isLasting, timeout = isLasting ? 0 : 4000, isAtTop, action, onHidden } = told
  const notice = document.createElement('div')
  notice.className = `ov-notice ${type}`
  // What comes with its text, only an alert is sure to tell.
  notice.setAttribute('role', 'alert')

  const message = document.createElement('span')
  message.className = 'ov-grow'
  Object.assign(message, markEnglish(text))
  message.textContent = text.replaceAll('<br/>', '\n')

  const close = document.createElement('button')
  close.type = 'button'
  close.className = 'button button-tertiary mod-icon'
  close.title = lang.elementModal?.closeLabel ?? 'Close'
  close.setAttribute('aria-label', close.title)
  close.append(icon('p-icon-times'))
  close.addEventListener('click', hide)

  notice.append(icon(ICONS[type]), message, close)
  if (action) {
    const button = Object.assign(document.createElement('button'), { type: 'button', textContent: action.text })
    button.className = 'button button-secondary'
    button.addEventListener('click', hide)
    button.addEventListener('click', action.onClick)
    close.before(button)
  }
  // The same thing said again takes the place of the first time. A button may stand for another thing.
  for (const [hideOther, said] of shown) if (!action && said === text) hideOther()
  place(isAtTop ? 'ov-notices mod-top' : 'ov-notices').append(notice)
  shown.set(hide, action ? undefined : text)
  if (isLasting) lasting.add(hide)
  const timer = timeout > 0 ? setTimeout(hide, timeout) : undefined

  function hide(): void {
    if (!shown.delete(hide)) return
    errors.delete(hide)
    lasting.delete(hide)
    clearTimeout(timer)
    const box = notice.parentElement
    notice.remove()
    if (!box?.hasChildNodes()) box?.remove()
    onHidden?.()
  }
  return hide
}

/** Tells of a failure, for long enough to read what to do about it. */
export function showError(text: string, timeout = 8000, action?: Notice['action']): void {
  errors.add(showNotice({ type: 'error', text, timeout, action }))
}

/** Takes away what was said of failures, once what had failed has worked. */
export function clearErrors(): void {
  for (const hide of [...errors]) hide()
}

/** Takes all notices off the page, as if each had been closed, but for those whose cause still lasts. */
export function clearNotices(): void {
  for (const hide of [...shown.keys()]) if (!lasting.has(hide)) hide()
}

function place(className: string): Element {
  const known = document.querySelector(`[class="${className}"]`)
  if (known) return known
  const notices = document.createElement('div')
  notices.className = className
  // An open dialog would else hide them from fingers and screen readers.
  notices.dataset.reactAriaTopLayer = 'true'
  document.body.append(notices)
  return notices
}

function icon(name: string): HTMLElement {
  const element = document.createElement('span')
  element.className = name
  element.setAttribute('aria-hidden', 'true')
  return element
}
