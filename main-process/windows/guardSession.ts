import type { Messages } from '#common/shell/messages.ts'
import type { HostWindow } from '#host/main/types.ts'
import type { Shell } from '../shell.ts'

/**
 * Keeps the page of the running class session, whose script asks to stay: it may go only when the application quits or
 * the session moves to another address.
 */
export function guardSession({ app }: Pick<Shell, 'app'>, { page }: HostWindow<Messages>): void {
  page.onUnload(() => (app.flags.forceQuit || app.flags.changingUrl ? 'allow' : 'cancel'))
}
