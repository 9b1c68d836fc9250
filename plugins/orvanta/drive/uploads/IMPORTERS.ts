import { IMPORTED_ENDINGS } from '#tenant-server/contract/imports.ts'
import { LARGEST_ARCHIVE } from '#tenant-server/contract/paths.ts'

export interface Importer {
  /** Names its texts under `drive.uploader`. */
  importerType: 'flipchart' | 'powerpoint' | 'notebook' | 'csv' | 'qti' | 'archive'
  FILE_TYPES: string[]
  /** Takes the file, and answers with the id of a job, or at once with the `item` that it has made. */
  path: string
  /** The object type that its upload is announced as. */
  type: string
  /** The form field that names the folder, if not "categoryObjectId". */
  folderField?: string
  /** The bytes that its files may have, if more than others. */
  limit?: number
}

/** The imports that the drive's menu offers. */
export const IMPORTERS = {
  FLIPCHART: importer('flipchart', IMPORTED_ENDINGS.FLIPCHART, '/import/flipchart'),
  POWERPOINT: importer('powerpoint', IMPORTED_ENDINGS.POWERPOINT, '/import/powerpoint'),
  NOTEBOOK: importer('notebook', IMPORTED_ENDINGS.NOTEBOOK, '/import/notebook', 'SMART_NOTEBOOK'),
  CSV: importer('csv', IMPORTED_ENDINGS.CSV, '/import/importQuestions'),
  QTI: importer('qti', IMPORTED_ENDINGS.QTI, '/import/qti'),
}

/** The files of the desktop application, which the general upload hands to the imports of their kinds. */
export const ARCHIVE_IMPORTERS: readonly Importer[] = [
  importer('archive', ['.ovl'], '/import/lesson', 'LESSON'),
  importer('archive', ['.ova'], '/import/learningActivity', 'LEARNINGACTIVITY'),
  { ...importer('archive', ['.ove'], '/import/assessment', 'ASSESSMENT'), folderField: 'parentCategoryObjectId' },
].map((row) => ({ ...row, limit: LARGEST_ARCHIVE }))

function importer(
  importerType: Importer['importerType'],
  FILE_TYPES: string[],
  path: string,
  type = 'KESTRION_FLIP_CHART',
) {
  return { importerType, FILE_TYPES, path, type } satisfies Importer
}
