/*
 * Turns the `app-quit` message of a `shell` page into a quit.
 */
import type { Shell } from '../../shell.ts'

export function registerSettings({ app, messages }: Shell): void {
  messages.on('app-quit', () => app.quit(), ['shell'])
}
