import { FileSystemUtils } from '../../utils/FileSystemUtils.ts'
import { joinPath } from '../../utils/fileName.ts'
import { BuilderService } from '../BuilderService.ts'
import { type ConversionOptions, pdfExportService } from './pdfExportService.ts'

/** Makes a lesson with a card for each page of a PDF document. */
export const pdfConverterService = {
  async convert(filePath: string, outputPath: string, options?: ConversionOptions): Promise<void> {
    const folder = await FileSystemUtils.createTempDirectory()
    try {
      // A page can't fetch a document that lies on another computer.
      const document = joinPath(folder, 'document.pdf')
      await FileSystemUtils.copyFile(filePath, document)
      const images = await pdfExportService.exportPagesAsImage(document, folder, options)
      options?.signal?.throwIfAborted()
      options?.onProgress?.()
      await BuilderService.generateLessonFromImages(outputPath, images)
    } finally {
      await FileSystemUtils.removeDirectory(folder)
    }
  },
}
