import { connectHost, type PageHost } from '#host/page/index.ts'
import type { TestEvents, TestMessages } from './hostHarness.ts'

declare global {
  /** The page's own access to the host, for scenarios to act with. */
  var host: PageHost<TestMessages, TestEvents>
  /** What the page has heard, as texts. */
  var heard: string[]
  var clicks: number
}

globalThis.host = connectHost<TestMessages, TestEvents>()
globalThis.heard = []
globalThis.clicks = 0
host.on('greeting', (text) => heard.push(`message ${text}`))
host.windows.events.on('bell', (times) => heard.push(`event ${times}`))
addEventListener('click', () => clicks++)
