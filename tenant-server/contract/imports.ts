/** The files that each import takes. */
export const IMPORTED_ENDINGS = {
  FLIPCHART: ['.flipchart', '.flp'],
  POWERPOINT: ['.ppt', '.pptx'],
  NOTEBOOK: ['.notebook'],
  CSV: ['.csv'],
  QTI: ['.zip'],
}

/** The object types of the stored files that can become lessons. */
export const CONVERTIBLE_TYPES = ['PPT', 'PPTX', 'FLIPCHART', 'SMART_NOTEBOOK'] as const

/** The types of questions that a table can hold. */
export const TABLE_QUESTION_TYPES = ['MULTIPLE_CHOICE', 'SHORT_TEXT', 'NUMBER', 'MATH'] as const

/** The article on what each import keeps. */
export const IMPORT_HELP_PATH = '/help/imports'

/** Why a file has no pages, or didn't become a lesson. */
export const CONVERSION_KEYS = {
  noOffice: 'error.conversion.no.office',
  noFlipchartConverter: 'error.conversion.no.flipchart.converter',
  onlyAsLesson: 'error.conversion.only.as.lesson',
  unreadable: 'error.conversion.unreadable',
  interrupted: 'error.conversion.interrupted',
} as const
