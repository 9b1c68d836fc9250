/*
 * Gathers the import jobs and settles which object types of the drive a job can turn into a
 * lesson. A notebook file has a job too, but that one only keeps the upload.
 */
import type { CONVERTIBLE_TYPES } from '../../../contract/imports.ts'
import type { JobKind } from '../jobs/JobKind.ts'
import { importFlipchart } from './importFlipchart.ts'
import { importSlides } from './importSlides.ts'
import { type ImportInput, keepAsItIs } from './lessonImport.ts'
import { importQti, importQuestionTable } from './questions/importQuestions.ts'

export const importNotebook: JobKind<ImportInput> = {
  name: 'importNotebook',
  // keepAsItIs reads `job.file`, so this kind needs an upload and can't run on `stored`.
  run: async (job) => job.finish(() => keepAsItIs(job)),
}

/** What makes a lesson of a stored file, by its object type. */
export const CONVERSIONS: Readonly<Record<string, JobKind<ImportInput> | undefined>> = {
  PPT: importSlides,
  PPTX: importSlides,
  FLIPCHART: importFlipchart,
  SMART_NOTEBOOK: importFlipchart,
} satisfies Record<(typeof CONVERTIBLE_TYPES)[number], unknown>

export const IMPORT_KINDS: readonly JobKind[] = [
  importSlides,
  importFlipchart,
  importNotebook,
  importQuestionTable,
  importQti,
]
