import { useState } from 'react'
import { type Loaded, useLoaded } from './useLoaded.ts'

interface LoadedPages<Value> extends Loaded<Value> {
  /** Counted from 0. */
  page: number
  turnTo: (page: number) => void
}

/** A list that is fetched a page at a time. Each page stays until the next has come, and with it the reader's place. */
export function useLoadedPages<Value>(load: (page: number) => Promise<Value>): LoadedPages<Value> {
  const [page, setPage] = useState(0)
  const loaded = useLoaded('pages', () => load(page))
  const turnTo = (next: number) => {
    setPage(next)
    loaded.reload()
  }
  return { ...loaded, page, turnTo }
}
