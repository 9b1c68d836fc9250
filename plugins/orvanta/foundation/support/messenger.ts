import { SUPPORT_MESSENGER_URL } from '../rest/deployment.ts'

/** The one function through which the outside messenger is reached, and what the application notes on it. */
export interface Messenger {
  (command: string, argument?: unknown): void
  booted?: boolean
  unreadCount?: number
  /** Commands given before the messenger's script has arrived. */
  q?: unknown[][]
}

declare global {
  interface Window {
    Intercom?: Messenger
  }
}

/** Puts a stand-in on the page that keeps the commands, and has the browser fetch the messenger, which then runs them. */
export function loadMessenger(appId: string): void {
  const queue: unknown[][] = []
  window.Intercom = Object.assign((...command: unknown[]) => void queue.push(command), { q: queue })
  const script = document.createElement('script')
  script.async = true
  script.src = SUPPORT_MESSENGER_URL + encodeURIComponent(appId)
  const first = document.querySelector('script')
  if (first) first.before(script)
  else document.head.append(script)
}
