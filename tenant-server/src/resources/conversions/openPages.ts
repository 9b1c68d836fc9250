import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { CONVERSION_KEYS } from '../../../contract/imports.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { inWorker } from '../../work/inWorker.ts'
import { finish } from '../../work/workTogether.ts'
import { type Content, findVariant, type StoredFile } from '../files/records.ts'
import { drawPage } from './drawPage.ts'
import { type Format, formatOf } from './formats.ts'
import { officeToPdf, refuseEndless } from './officeToPdf.ts'
import { findPages, type Pages, savePages } from './records.ts'

type Tools = Pick<Means, 'db' | 'files' | 'settings'> & { signal?: AbortSignal }

const NO_PAGES: Pages = { count: 0, width: 0, height: 0 }

/** A file's pages, for which it is converted and measured once. When it has none, the refusal says why. */
export async function openPages(tools: Tools, file: StoredFile): Promise<Pages & { pdf: Content }> {
  const format = formatOf(file)
  if (!format) throw refusal(400, whyWithoutFormat(tools, file))
  const pages = findPages(tools.db, file) ?? (await measure(tools, file, format))
  const pdf = format === 'pdf' ? file : findVariant(tools.db, file, 'CONVERTED')
  if (!pdf || pages.count === 0) throw refusal(400, CONVERSION_KEYS.unreadable)
  return { ...pages, pdf }
}

/** The same for a caller to whom a file without pages is no failure. */
export function countPages(tools: Tools, file: StoredFile): Promise<{ convertedPages: number; reason?: string }> {
  return openPages(tools, file).then(
    ({ count }) => ({ convertedPages: count }),
    (error: unknown) => {
      if (error instanceof Refusal) return { convertedPages: 0, reason: error.keys[0] }
      throw error
    },
  )
}

/** The picture of a page, counted from 1. It is drawn when it is first asked for. */
export async function pageOf(tools: Tools, file: StoredFile, number: number): Promise<Content> {
  const { files } = tools
  const { count, pdf } = await openPages(tools, file)
  if (number < 1 || number > count) throw refusal(400, 'error.invalid.request').at('pageNumber')
  const page = await files.variant(pdf, `PAGE ${number}`, () => drawPage(files.pathOf(pdf), number, 'full'))
  if (!page) throw refusal(400, CONVERSION_KEYS.unreadable)
  return page
}

async function measure({ db, files, settings, signal }: Tools, file: StoredFile, format: Format): Promise<Pages> {
  const { office } = settings.converters
  const pdf =
    format === 'pdf'
      ? file
      : await files.variant(file, 'CONVERTED', () => {
          // This isn't noted, so that the file gets its pages once the program is there.
          if (!office) throw refusal(409, CONVERSION_KEYS.noOffice)
          return officeToPdf(office, files.pathOf(file), format, signal)
        })
  const pages = pdf && (await inWorker('measurePdf', files.pathOf(pdf)).catch(refuseEndless))
  if (pdf && pages) {
    // Lists show it from now on, and whoever has sent the file may have closed the page.
    await finish(() => files.variant(file, 'THUMBNAIL', () => drawPage(files.pathOf(pdf), 1, 'thumbnail')))
  }
  savePages(db, file, format, pages ?? NO_PAGES)
  return pages ?? NO_PAGES
}

function whyWithoutFormat({ settings }: Tools, { name }: StoredFile): string {
  if (ResourceConstants.fileToObjectType(name) !== 'FLIPCHART') return CONVERSION_KEYS.unreadable
  return settings.converters.flipchart ? CONVERSION_KEYS.onlyAsLesson : CONVERSION_KEYS.noFlipchartConverter
}
