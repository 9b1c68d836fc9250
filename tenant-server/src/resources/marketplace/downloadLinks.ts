import { readFileSync } from 'node:fs'
import { z } from 'zod'
import type { DownloadLinks } from '../../../contract/marketplace.ts'

export type OfferedDownloads = Partial<Record<'desktop' | 'powerpoint', DownloadLinks>>

const LINKS = z.partialRecord(
  z.enum(['win32Url', 'win64Url', 'lin32Url', 'lin64Url', 'macUrl']),
  z.url({ protocol: /^https?$/ }),
)

/** Reads from the operator's JSON file where the desktop client and the add-in are to be had. */
export function readDownloadLinks(file: string): OfferedDownloads {
  const read = z
    .partialRecord(z.enum(['desktop', 'powerpoint']), LINKS)
    .safeParse(JSON.parse(readFileSync(file, 'utf8')))
  if (!read.success) throw new Error(`${file}: ${z.prettifyError(read.error)}`)
  return read.data
}
