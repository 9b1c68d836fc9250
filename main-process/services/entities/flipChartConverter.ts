import { dirname, join } from 'node:path'
import type { AppInfo } from '#host/types.ts'
import { i18n } from '#renderer-process/services/i18n.ts'
import type { Shell } from '../../shell.ts'
import { ArchiveService } from '../files/ArchiveService.ts'
import { FileSystemUtils } from '../files/FileSystemUtils.ts'
import { convertFlipChartArchiveToLesson } from './convertFlipChartArchiveToLesson.ts'
import { getLessonDimensions } from './getLessonDimensions.ts'

const programs: Partial<Record<AppInfo['platform'], string[]>> = {
  win32: ['flipchart-cmdline.exe'],
  darwin: ['flipchart-cmdline.app', 'Contents', 'MacOS', 'flipchart-cmdline'],
  linux: ['flipchart-cmdline'],
}

/** Has the converter program, which is installed beside the application, turn a flipchart into a lesson file. */
export async function convertFlipChart(
  { app, system, windows }: Pick<Shell, 'app' | 'system' | 'windows'>,
  filePath: string,
  outputPath: string,
): Promise<{ convertedFilePath: string }> {
  const { paths, platform } = app.info
  const program = programs[platform]
  if (!program) throw new Error('flipchart converter not available for this platform')
  const dimensions = getLessonDimensions(windows.screen.primary().bounds)
  const zipPath = FileSystemUtils.generateTempFileName('zip')
  const folder = await FileSystemUtils.createTempDirectory()
  try {
    const { code, stdout } = await system
      .run(join(paths.app, 'plugins', 'flipchart-converter', ...program), [
        ...['--userId', 'klp818'],
        ...['--flipchart', filePath],
        ...['--orvanta', zipPath],
        ...['--tmpDir', dirname(outputPath)],
        ...['--width', String(dimensions.width)],
        ...['--height', String(dimensions.height)],
      ])
      .catch((error) => ({ code: error, stdout: '' }))
    if (code !== 0) throw new Error(stdout || i18n.components.panels.Apps.fileErrors.notConverted, { cause: code })
    await ArchiveService.extractZip(zipPath, folder)
    await convertFlipChartArchiveToLesson(folder, outputPath, dimensions)
  } finally {
    await FileSystemUtils.removeDirectory(zipPath)
    await FileSystemUtils.removeDirectory(folder)
  }
  return { convertedFilePath: outputPath }
}
