import { extname } from 'node:path'

/** Each column holds texts: 01067 keeps its 0, 3/4 is no date, and nothing is reckoned. */
const TEXT_COLUMNS = Array.from({ length: 256 }, (_, at) => `${at + 1}/2`).join('/')

const OPEN_XML = 'application/vnd.openxmlformats-officedocument'

/** By ending: LibreOffice's name for the format, and the media types that such a file is judged to have. */
export const OFFICE_FORMATS = {
  doc: { filter: 'MS Word 97', types: ['application/msword'] },
  docx: { filter: 'MS Word 2007 XML', types: [`${OPEN_XML}.wordprocessingml.document`, 'application/zip'] },
  rtf: { filter: 'Rich Text Format', types: ['application/rtf'] },
  txt: { filter: 'Text (encoded):UTF8', types: ['text/plain', 'text/html'] },
  ppt: { filter: 'MS PowerPoint 97', types: ['application/vnd.ms-powerpoint'] },
  pptx: {
    filter: 'Impress MS PowerPoint 2007 XML',
    types: [`${OPEN_XML}.presentationml.presentation`, 'application/zip'],
  },
  xls: { filter: 'MS Excel 97', types: ['application/vnd.ms-excel'] },
  xlsx: { filter: 'Calc MS Excel 2007 XML', types: [`${OPEN_XML}.spreadsheetml.sheet`, 'application/zip'] },
  // Quotation marks around the fields, UTF-8. What stands between them is added for each file.
  csv: { filter: `Text - txt - csv (StarCalc):{0},34,76,1,${TEXT_COLUMNS}`, types: ['text/csv'] },
}

export type OfficeFormat = keyof typeof OFFICE_FORMATS
export type Format = OfficeFormat | 'pdf'

/** In lower case, without its dot. */
export const endingOf = (name: string): string => extname(name).slice(1).toLowerCase()

/** How a file's pages can be read. Nothing when it has none, or isn't what its name says. */
export function formatOf({ name, type }: { name: string; type: string }): Format | undefined {
  if (type === 'application/pdf') return 'pdf'
  const ending = endingOf(name)
  if (!isOfficeFormat(ending)) return undefined
  // School programs write such letters and call them ".doc".
  const format = type === 'application/rtf' ? 'rtf' : ending
  return OFFICE_FORMATS[format].types.includes(type) ? format : undefined
}

export function isOfficeFormat(ending: string): ending is OfficeFormat {
  return Object.hasOwn(OFFICE_FORMATS, ending)
}
