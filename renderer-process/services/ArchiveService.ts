import type { ArchiveFileService } from '#main-process/services/files/fileServices.ts'
import { host } from '../host.ts'

/** Zip archives, written and read by main. */
export const ArchiveService = host.service<ArchiveFileService>('archives')
