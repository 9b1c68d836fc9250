/*
 * Answers which handwriting languages there are and which are installed, and installs more; the
 * packs themselves are handled through one host service.
 */
import { HWR_PLUGIN_NAME, PLUGIN_FOLDER, SUPPORTED_LOCALES } from '#common/shell/recognition/locales.ts'
import type { LanguagePackService } from '#main-process/services/recognition/recognitionServices.ts'
import { host } from '../../host.ts'
import { joinPath } from '../../utils/fileName.ts'

const packs = host.service<LanguagePackService>('language-packs')

/** The languages in which handwriting is read, and their packs. */
export const pluginService = {
  getHWRPluginPath: (): string => joinPath(joinPath(host.info.paths.userData, PLUGIN_FOLDER), HWR_PLUGIN_NAME),
  getSupportedLocales: (): string[] => SUPPORTED_LOCALES,
  getInstalledHWRLanguages: (): Promise<string[]> => packs.listInstalled(),
  /** Whether this installation knows where packs come from. */
  hasPackServer: (): Promise<boolean> => packs.hasServer(),

  async installHWRLanguage(locale: string, onProgress?: (share: number) => void) {
    // Progress events name their language, so a share that belongs to another pack is dropped.
    const hear = (arriving: string, share: number) => arriving === locale && onProgress?.(share)
    host.on('language-pack-progress', hear)
    try {
      // The await keeps the listener on until the install settles; a bare return would reach the
      // finally at once and lose all later progress.
      return await packs.install(locale)
    } finally {
      host.off('language-pack-progress', hear)
    }
  },
}
