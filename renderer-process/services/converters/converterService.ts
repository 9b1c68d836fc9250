/*
 * Picks a converter by the file's extension and has it write a lesson into the given folder. The
 * kind of file is checked first, then the teacher is asked about a lesson of that name, and the
 * converter starts last, so a refusal leaves the old lesson as it was. A refusal is thrown as an
 * object with an `errorCode`, while a full disk gets an `Error` with a text of its own.
 */
import { isDiskFull } from '#common/files/isDiskFull.ts'
import { USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { i18n } from '#common/shell/i18n.ts'
import { fileNameOf, joinPath } from '../../utils/fileName.ts'
import { entities } from '../BuilderService.ts'
import { dialogs } from '../dialogs.ts'
import { flipChartConverterService } from './flipChartConverterService.ts'
import { pdfConverterService } from './pdfConverterService.ts'
import type { ConversionOptions } from './pdfExportService.ts'

type Convert = (filePath: string, outputPath: string, options?: ConversionOptions) => Promise<unknown>

/**
 * The keys are in lower case and include the dot, as `convert` looks them up that way.
 */
const converters: Record<string, Convert> = {
  '.pdf': pdfConverterService.convert,
  '.flipchart': flipChartConverterService.convert,
  '.flp': flipChartConverterService.convert,
  '.notebook': flipChartConverterService.convert,
}

/** Turns files of other kinds into lessons. */
export const converterService = {
  /** Writes the lesson into the folder, under the file's name. A lesson that is there already is replaced if the teacher agrees. */
  async convert(filePath: string, folder: string, options?: ConversionOptions): Promise<{ convertedFilePath: string }> {
    const name = fileNameOf(filePath)
    const extension = /\.[^.]+$/.exec(name)?.[0].toLowerCase() ?? ''
    const convert = converters[extension]
    if (!convert) throw new Error('unknown file type')
    const baseName = name.endsWith(extension) ? name.slice(0, -extension.length) : name
    const convertedFilePath = joinPath(folder, `${baseName}.ovl`)
    if ((await entities.isThere(convertedFilePath)) && !(await mayReplace())) throw { errorCode: USER_CANCELLED }
    await convert(filePath, convertedFilePath, options).catch((error) => {
      throw isDiskFull(error) ? new Error(i18n.components.panels.Apps.fileErrors.noRoom, { cause: error }) : error
    })
    return { convertedFilePath }
  },
}

async function mayReplace(): Promise<boolean> {
  const texts = i18n.components.panels.Apps
  const button = await dialogs.message({
    parent: 'wheel',
    title: texts.convertReplaceTitle,
    message: texts.convertReplaceMsg,
    buttons: [texts.convertReplaceYes, i18n.components.dialog.cancel],
  })
  // The answer is the button's index: 0 is `convertReplaceYes`, and any other number leaves the
  // lesson alone.
  return button === 0
}
