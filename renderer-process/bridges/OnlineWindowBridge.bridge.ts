/*
 * Gives an online page a small `desktop`: a flag, and two functions that pass their calls to the
 * host as messages.
 */
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import type { ShellDesktop } from '#foundation/hosts/ShellDesktop.ts'
import { connectHost } from '#host/page/index.ts'

const host = connectHost<Messages, WindowEvents>()

const desktop: Partial<ShellDesktop> = {
  onlineOV: true,
  exitOrvanta: () => host.send('web-app-close', {}),
  playYoukuVideo: (url) => host.send('video-play', { url }),
}
Object.assign(globalThis, { desktop })
