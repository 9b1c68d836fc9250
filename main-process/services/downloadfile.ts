import type { Shell } from '../shell.ts'

/** The next download of the window's page goes into this folder without a question. */
export function setDownloadSavePath({ windows }: Pick<Shell, 'windows'>, folder: string, windowId = 'wheel'): void {
  windows.get(windowId)?.page.saveNextDownloadTo(folder)
}
