/*
 * Has the installer's update program create or remove the application's shortcut, and fails when
 * that program reports anything but success.
 */
import { basename, dirname, join } from 'node:path'
import type { Shell } from './shell.ts'

type ShortcutShell = Pick<Shell, 'app' | 'system'>

export const initApplicationSettings = (shell: ShortcutShell) => runUpdateProgram(shell, '--createShortcut')
export const removeApplicationSettings = (shell: ShortcutShell) => runUpdateProgram(shell, '--removeShortcut')

/** The installer's own program, one folder above the application's, looks after the shortcut. */
async function runUpdateProgram({ app, system }: ShortcutShell, task: string): Promise<void> {
  const { execPath } = app.info
  // For /programs/orvanta/app/orvanta this gives /programs/orvanta/Update.exe, and the argument
  // becomes --createShortcut=orvanta, without the folder.
  const program = join(dirname(execPath), '..', 'Update.exe')
  const { code } = await system.run(program, [`${task}=${basename(execPath)}`])
  if (code !== 0) throw new Error(`${program} ended with ${code}`)
}
