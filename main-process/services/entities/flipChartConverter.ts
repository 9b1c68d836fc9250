/*
 * Runs an external converter on a flipchart and rebuilds the archive it writes as a lesson file at
 * the output path. The card size is taken from the primary display and goes both to the program
 * and to the rebuilding step, so the two agree. Everything in between lies in a temporary folder
 * that is removed on success and failure alike.
 */
import { dirname, join } from 'node:path'
import { converterArguments } from '#common/entities/converterArguments.ts'
import { convertFlipChartArchiveToLesson } from '#common/entities/convertFlipChartArchiveToLesson.ts'
import { getLessonDimensions } from '#common/entities/getLessonDimensions.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { Shell } from '../../shell.ts'

/**
 * The parts of the program's path below the plugin folder. A platform without an entry can convert
 * only with an installed program.
 */
const programs: Partial<Record<NodeJS.Platform, string[]>> = {
  win32: ['flipchart-cmdline.exe'],
  darwin: ['flipchart-cmdline.app', 'Contents', 'MacOS', 'flipchart-cmdline'],
  linux: ['flipchart-cmdline'],
}

/** Has the converter program, the `installed` one or that beside the application, turn a flipchart into a lesson file. */
export async function convertFlipChart(
  { app, system, windows }: Pick<Shell, 'app' | 'system' | 'windows'>,
  filePath: string,
  outputPath: string,
  installed = '',
): Promise<{ convertedFilePath: string }> {
  const program = programs[process.platform]
  if (!installed && !program) throw new Error('flipchart converter not available for this platform')
  const dimensions = getLessonDimensions(windows.screen.primary().bounds)
  const folder = await FileSystemUtils.createTempDirectory()
  const archive = join(folder, 'converted.zip')
  const unpacked = join(folder, 'converted')
  try {
    // A program that can't be started rejects instead of ending with a code. The catch gives that
    // the same form, so a missing program arrives below as the code ENOENT.
    const { code, stdout, stderr } = await system
      .run(
        installed || join(app.info.paths.app, 'plugins', 'flipchart-converter', ...program!),
        converterArguments({ source: filePath, archive, workFolder: dirname(outputPath) }, dimensions),
      )
      .catch((error) => ({ code: error.code, stdout: '', stderr: error.message }))
    if (code !== 0) {
      logService.error(`flipChartConverter -> the converter ended with ${code}`, stderr)
      const { noConverter, notConverted } = i18n.components.panels.Apps.fileErrors
      // What the program printed goes before the general messages, as it can name the cause, such
      // as a page it couldn't read.
      throw new Error(stdout || (code === 'ENOENT' ? noConverter : notConverted))
    }
    await ArchiveService.extractZip(archive, unpacked)
    await convertFlipChartArchiveToLesson(unpacked, outputPath, dimensions)
  } finally {
    await FileSystemUtils.removeDirectory(folder)
  }
  return { convertedFilePath: outputPath }
}
