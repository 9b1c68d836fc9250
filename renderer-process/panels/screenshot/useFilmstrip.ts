/*
 * Holds the latest list of captures. A refresh only sends a request; the list comes back as a
 * 'filmstrip' message.
 */
import { useEffect, useState } from 'react'
import type { FilmstripEntry } from '#common/shell/messages.ts'
import { host } from '../../host.ts'

/** The saved captures, kept current. */
export function useFilmstrip(): [filmstrip: FilmstripEntry[], refresh: () => void] {
  const [filmstrip, setFilmstrip] = useState<FilmstripEntry[]>([])
  useEffect(() => {
    host.on('filmstrip', setFilmstrip)
    host.on('capture-stored', refresh)
    // Asked for after the listeners are set, so that the answer can't be missed.
    refresh()
    return () => {
      host.off('filmstrip', setFilmstrip)
      host.off('capture-stored', refresh)
    }
  }, [])
  return [filmstrip, refresh]
}

function refresh(): void {
  host.send('filmstrip-request')
}
