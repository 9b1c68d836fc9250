/*
 * Keeps what is known about the packs and runs a download for the component that uses it. Both
 * questions are asked together on mount and land in one state update. During install, `share` goes
 * from 0 through the service's reports back to undefined.
 */
import { useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { BUILT_IN_LOCALES } from '#common/shell/recognition/locales.ts'
import { pluginService } from '../../services/recognition/pluginService.ts'

/** Which languages have their packs, and how the download of one is going. */
export function useLanguagePacks() {
  // Stays like this if either question fails, as Promise.all then rejects as a whole.
  const [{ installed, hasServer }, setKnown] = useState({ installed: BUILT_IN_LOCALES, hasServer: false })
  const [share, setShare] = useState<number>()
  const [failed, setFailed] = useState<string>()
  useEffect(() => {
    Promise.all([pluginService.getInstalledHWRLanguages(), pluginService.hasPackServer()]).then(
      ([installed, hasServer]) => setKnown({ installed, hasServer }),
      (error) => logService.error('useLanguagePacks', error),
    )
  }, [])

  /** Main has logged a failure. */
  async function install(locale: string): Promise<boolean> {
    setFailed(undefined)
    setShare(0)
    // A falsy answer and a rejection both become false.
    const isInstalled = await pluginService.installHWRLanguage(locale, setShare).then(Boolean, () => false)
    setShare(undefined)
    if (isInstalled) setKnown({ hasServer, installed: [...installed, locale] })
    else setFailed(locale)
    return isInstalled
  }
  return { installed, hasServer, share, failed, install }
}
