import { z } from 'zod'
import type { DownloadLinks } from '../../../contract/marketplace.ts'
import { readSettingsFile } from '../../readSettingsFile.ts'

export type OfferedDownloads = Partial<Record<'desktop' | 'powerpoint', DownloadLinks>>

const LINKS = z.partialRecord(
  z.enum(['win32Url', 'win64Url', 'lin32Url', 'lin64Url', 'macUrl']),
  z.url({ protocol: /^https?$/ }),
)

/** Reads from the operator's JSON file where the desktop client and the add-in are to be had. */
export function readDownloadLinks(file: string): OfferedDownloads {
  return readSettingsFile(file, z.partialRecord(z.enum(['desktop', 'powerpoint']), LINKS))
}
