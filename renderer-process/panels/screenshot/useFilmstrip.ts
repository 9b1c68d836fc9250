import { useCallback, useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import type { FilmstripEntry } from '#common/shell/messages.ts'
import { host } from '../../host.ts'
import { filmstripService } from '../../services/captures/capture.ts'

/** The saved captures, kept current. */
export function useFilmstrip(): [filmstrip: FilmstripEntry[], refresh: () => void] {
  const [filmstrip, setFilmstrip] = useState<FilmstripEntry[]>([])
  const refresh = useCallback(() => {
    filmstripService.list().then(setFilmstrip, (error) => logService.error('useFilmstrip', error))
  }, [])
  useEffect(() => {
    host.on('capture-stored', refresh)
    refresh()
    return () => host.off('capture-stored', refresh)
  }, [refresh])
  return [filmstrip, refresh]
}
