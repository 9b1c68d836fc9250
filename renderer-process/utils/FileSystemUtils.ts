import type { FileService } from '#main-process/services/files/fileServices.ts'
import { host } from '../host.ts'

/** The shell's file layer, served by main. A failure carries the file system's `code` or an `errorCode` of ours. */
export const FileSystemUtils = host.service<FileService>('files')
