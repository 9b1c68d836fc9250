import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import type { Shell } from '../../shell.ts'
import { downloadURLToPath } from '../downloadfile.ts'

/** The file layer as the shell's own pages call it. Contents travel as text; bytes with the encoding "base64". */
export type FileService = ReturnType<typeof fileService>

export function registerFileServices(shell: Pick<Shell, 'net' | 'services'>): void {
  shell.services.provide<FileService>('files', ['shell'], () => fileService(shell))
}

function fileService({ net }: Pick<Shell, 'net'>) {
  const { readFileSync, writeFileSync, changeJSONFile, ...files } = FileSystemUtils
  return {
    ...files,
    readFile: (path: string, { encoding = 'utf8' as BufferEncoding } = {}) => files.readFile(path, encoding),
    readJSONFile: (path: string, options?: { encoding?: BufferEncoding }) => files.readJSONFile(path, options),
    downloadURLToPath: (address: string, folder: string) => downloadURLToPath({ net }, address, folder),
  }
}
