import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { allTurnsEnded } from '#common/files/inTurn.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { createHost, DisplayRefused } from '#host/main/index.ts'
import { version } from '../package.json'
import { keepLog, logTerminal } from './services/logFile.ts'
import { readSettings } from './settings.ts'
import { FOREIGN_RIGHTS, OWN_VALUES } from './shareSettings.ts'
import type { Shell } from './shell.ts'
import { start } from './start.ts'

const settings = readSettings()
const shell: Shell = createHost<Messages, WindowEvents>({
  appFolder: fileURLToPath(new URL('..', import.meta.url)).replace(/[\\/]$/, ''),
  dataFolder: settings.dataFolder,
  version,
  texts: () => i18n.components.dialog,
  ownValues: OWN_VALUES,
  foreignRights: FOREIGN_RIGHTS,
  pictureJudge: {
    judge: async (picture, isDrawing) =>
      (await import('./services/entities/judgeWebPicture.ts')).judgeWebPicture(picture, isDrawing),
    // A school itself sends no photo with more pixels than pages can show.
    trusts: (address) => address.startsWith(`${shell.windows.shared.get('tenant')}/`),
  },
})
keepLog(shell, join(settings.dataFolder, 'orvanta.log'))
logTerminal()
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => shell.app.quit())
// Windows knows no signals: who has started the program cuts the line to it.
process.on('disconnect', () => shell.app.quit())
process.channel?.unref()

try {
  if (await start(shell, settings)) {
    console.log('The desktop shell has started')
    // A test's shell isn't the one that a double click is to start.
    if (process.env.HOST_TEST !== '1') {
      const { joinDesktop } = await import('./services/desktop/joinDesktop.ts')
      void joinDesktop(shell, process.argv[1] ?? '')
    }
  }
  await shell.app.ended
  // A quit doesn't cut off a save.
  await allTurnsEnded()
  process.exit()
} catch (error) {
  // A quit during the start takes the windows away from it.
  if (shell.app.flags.forceQuit) await shell.app.ended.then(() => process.exit())
  logService.error('main -> start', error)
  process.stderr.write(`${error instanceof Error ? error.message : error}\n`)
  // `npm start` goes on without the shell where nothing can be shown.
  process.exit(error instanceof DisplayRefused ? 2 : 1)
}
