/*
 * Offers two services to windows: reading handwriting, and listing or installing its language
 * packs. Both work on one folder below the user data, so a pack that is installed there is what
 * the reading thread is given. A reading goes through a pool that is opened on demand and shared
 * by later requests, while installing runs here and reports its progress to the window.
 */
import { join } from 'node:path'
import type { Piscina } from 'piscina'
import { logService } from '#common/LogService.ts'
import { DEFAULT_LOCALE, HWR_PLUGIN_NAME, PLUGIN_FOLDER } from '#common/shell/recognition/locales.ts'
import type { Stroke } from '#common/shell/recognition/strokes.ts'
import type { Settings } from '../../settings.ts'
import type { Shell } from '../../shell.ts'
import { preferencesStore } from '../preferences.ts'
import { installPack, listLocales } from './languagePacks.ts'
import type { RecognitionRequest } from './recognitionWorker.ts'

export interface HandwritingService {
  /** The candidates, best first. Without a locale the teacher's preference holds. */
  recognise(strokes: Stroke[], isMath: boolean, locale?: string): Promise<string[]>
}

export interface LanguagePackService {
  hasServer(): boolean
  listInstalled(): Promise<string[]>
  install(locale: string): Promise<{ destinationFolder: string }>
}

const IDLE_TIME = 120_000
/**
 * In milliseconds, counted from the call of run(), so waiting behind another request on the single
 * thread uses it up, too.
 */
const PATIENCE = 60_000

export function registerRecognition(shell: Shell, { languagePackServer: server }: Settings): void {
  const { app, services, windows } = shell
  const folder = join(app.info.paths.userData, PLUGIN_FOLDER, HWR_PLUGIN_NAME)
  const preferences = preferencesStore(join(app.info.paths.userData, 'preferences.json'))
  let thread: ReturnType<typeof openThread> | undefined

  services.provide<HandwritingService>('handwriting', ['offline', 'whiteboard', 'session'], () => ({
    async recognise(strokes, isMath, chosen) {
      if (strokes.length === 0) return []
      // The promise is kept, not the pool, so that two requests at once share one thread.
      thread ??= openThread(join(app.info.paths.app, 'main-process/recognitionWorker.js'))
      const locale = chosen ?? (await preferences.readPreferences()).hwrLanguage ?? DEFAULT_LOCALE
      return (await thread).run({ folder, locale, strokes, isMath }, { signal: AbortSignal.timeout(PATIENCE) })
    },
  }))
  services.provide<LanguagePackService>('language-packs', ['shell'], ({ windowId }) => ({
    hasServer: () => Boolean(server),
    listInstalled: () => listLocales(folder),
    install(locale) {
      let told = 0
      return installPack(shell.net, { server, folder, locale }, (share) => {
        // Progress goes out in steps of at least 0.01: after 0.012, a share of 0.02 is skipped and
        // 0.023 is sent.
        if (share - told < 0.01) return
        told = share
        windows.get(windowId)?.page.send('language-pack-progress', locale, share)
      })
    },
  }))
}

/** The thread starts with the first request and ends when none comes for a while: the model takes much memory. */
async function openThread(filename: string): Promise<Piscina<RecognitionRequest, string[]>> {
  const { Piscina } = await import('piscina')
  const pool = new Piscina<RecognitionRequest, string[]>({
    filename,
    minThreads: 0,
    maxThreads: 1,
    idleTimeout: IDLE_TIME,
  })
  // An "error" event without a listener would be thrown in the main process; on() returns the pool
  // itself.
  return pool.on('error', (error) => logService.error('recognition -> the thread has failed', error))
}
