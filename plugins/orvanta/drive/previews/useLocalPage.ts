import { useEffect, useRef, useState } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { localPageAddress, localPdfAddress } from '../services/fileAddresses.ts'

interface LocalPage {
  page: number
  /** Nothing until there is a first one to show. */
  url?: string
  isBroken?: boolean
}

/**
 * The picture of a page from a lesson's file, in the desktop shell. Where the file has none, the shell draws it: one at a
 * time, and none that has been passed meanwhile. Until then the last one stays.
 */
export function useLocalPage(document: string | undefined, page: number): LocalPage | undefined {
  const [found, setFound] = useState<LocalPage>(() =>
    document && page === 1 ? { page, url: localPageAddress(document, page) } : { page: 0 },
  )
  const lastSearch = useRef(Promise.resolve())
  useEffect(() => {
    if (!document) return
    let isWanted = true
    const search = async () => {
      if (!isWanted) return
      const next = await findPage(document, page)
      if (isWanted) setFound(next)
    }
    lastSearch.current = lastSearch.current.then(search)
    return () => {
      isWanted = false
    }
  }, [document, page])
  return document ? found : undefined
}

async function findPage(document: string, page: number): Promise<LocalPage> {
  const picture = new Image()
  picture.src = localPageAddress(document, page)
  try {
    await picture.decode()
    return { page, url: picture.src }
  } catch {
    return drawPage(document, page)
  }
}

async function drawPage(document: string, page: number): Promise<LocalPage> {
  try {
    const drawn = await DesktopBridge.lessonService?.drawPage(localPdfAddress(document), page)
    return drawn ? { page, url: String(drawn) } : { page, isBroken: true }
  } catch (error) {
    ErrorLog.error('useLocalPage -> drawPage', error)
    return { page, isBroken: true }
  }
}
