import { join } from 'node:path'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { safeName } from '#host/main/safeName.ts'
import type { Shell } from '../shell.ts'

/** The next download of the window's page goes into this folder without a question. @public */
export function setDownloadSavePath({ windows }: Pick<Shell, 'windows'>, folder: string, windowId = 'wheel'): void {
  windows.get(windowId)?.page.saveNextDownloadTo(folder)
}

/** Downloads with the cookies of the shell's windows, and gives the path of the saved file. */
export async function downloadURLToPath({ net }: Pick<Shell, 'net'>, address: string, folder: string): Promise<string> {
  try {
    const name = safeName(decodeURIComponent(new URL(address).pathname))
    await net.download(address, join(folder, name))
    return join(folder, name)
  } catch (error) {
    throw new ServiceFailure('INTERRUPTED', `${address} can't be downloaded`, error)
  }
}
