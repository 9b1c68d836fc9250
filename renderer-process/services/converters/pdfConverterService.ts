import { FileSystemUtils } from '../../utils/FileSystemUtils.ts'
import { BuilderService } from '../BuilderService.ts'
import { type ConversionOptions, pdfExportService } from './pdfExportService.ts'

/** Makes a lesson with a card for each page of a PDF document. */
export const pdfConverterService = {
  async convert(filePath: string, outputPath: string, options?: ConversionOptions): Promise<void> {
    const folder = await FileSystemUtils.createTempDirectory()
    try {
      const images = await pdfExportService.exportPagesAsImage(filePath, folder, options)
      options?.signal?.throwIfAborted()
      options?.onProgress?.()
      await BuilderService.generateLessonFromImages(outputPath, images)
    } finally {
      await FileSystemUtils.removeDirectory(folder)
    }
  },
}
