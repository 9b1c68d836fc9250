/*
 * Registers the program with the user's desktop, by registry keys on Windows and by files in the
 * user's data folder on Linux; other platforms are left alone. Both ways compare what is there
 * with what is wanted, so a repeated start writes nothing when all is in place. A failure is only
 * logged, and the caller goes on.
 */
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import { logService } from '#common/LogService.ts'
import type { Shell } from '../../shell.ts'
import { linuxFiles, listInCache } from './linuxFiles.ts'
import { windowsKeys } from './windowsKeys.ts'

/** Has a double click on a lesson's file open it, for this user alone. `script` is what Node.js was started with. */
export async function joinDesktop(shell: Pick<Shell, 'app' | 'system'>, script: string): Promise<void> {
  const { platform, execPath } = shell.app.info
  const command = [execPath, script]
  try {
    if (platform === 'win32') await writeKeys(shell, command)
    else if (platform === 'linux') await writeFiles(shell, command)
  } catch (error) {
    logService.warn('joinDesktop', error)
  }
}

async function writeFiles({ system }: Pick<Shell, 'system'>, command: string[]): Promise<void> {
  // An empty variable counts as unset, hence `||`.
  const folder = process.env.XDG_DATA_HOME || join(homedir(), '.local/share')
  // These settings end up in the desktop entry as plain text, so names with AUTH after the prefix
  // are left out: `ORVANTA_DATA` is kept, `ORVANTA_AUTH_KEY` isn't.
  const environment = Object.fromEntries(
    Object.entries(process.env).flatMap(([name, value]) =>
      /^ORVANTA_(?!.*AUTH)/.test(name) ? [[name, value ?? '']] : [],
    ),
  )
  // The script `/orvanta/main.js` leads to `/assets/ovp-wheel-logo.png`.
  const icon = join(dirname(command[1]!), '../assets/ovp-wheel-logo.png')
  let hasChanged = false
  for (const [name, text] of Object.entries(linuxFiles({ command, environment, icon })))
    if (await change(join(folder, name), () => text)) hasChanged = true
  const tools = [
    ['update-mime-database', join(folder, 'mime')],
    ['update-desktop-database', join(folder, 'applications')],
  ]
  if (hasChanged) for (const [tool, place] of tools) await system.run(tool!, [place!]).catch(() => {})
  // This comes after the tools because `update-desktop-database` writes the same file anew. Where
  // it has listed the program, the text stays as it is.
  await change(join(folder, 'applications/mimeinfo.cache'), listInCache)
}

/** True when the file had another text. */
async function change(path: string, edit: (text: string) => string): Promise<boolean> {
  // A file that can't be read counts as empty, so a missing one is created.
  const before = await readFile(path, 'utf8').catch(() => '')
  const text = edit(before)
  if (text === before) return false
  await mkdir(dirname(path), { recursive: true })
  await writeFile(path, text)
  return true
}

async function writeKeys({ system }: Pick<Shell, 'system'>, command: string[]): Promise<void> {
  for (const { key, value, isShared } of windowsKeys(command)) {
    const { code, stdout } = await system.run('reg', ['query', key, '/ve'])
    // An ending that is found stays, whoever has it. The program's own keys are written again
    // unless they hold the wanted value, as after a move to another folder.
    if (code === 0 && (isShared || stdout.includes(value))) continue
    await system.run('reg', ['add', key, '/ve', '/d', value, '/f'])
  }
}
