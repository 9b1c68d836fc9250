/*
 * Holds the state of a search field: the text and entries of the last accepted answer, and whether
 * one is pending. `search` starts a read through `NewestRead` and stores its answer, while `end`
 * drops the reads and clears the text but keeps the entries.
 */
import { useState } from 'react'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Entry } from '../model/ReportFilters.ts'

interface Found {
  text: string
  entries: Entry[]
  /** Others are on their way. */
  busy: boolean
}

/** The entries of the newest search. One that fails leaves them as they were, and says so once. */
export function useSearch(find: (text: string) => Promise<Entry[]>) {
  // One object for the component's whole life; changing `hideNotice` on it causes no render.
  const [own] = useState(() => ({ reads: new NewestRead(), hideNotice: () => {} }))
  const [found, setFound] = useState<Found>({ text: '', entries: [], busy: false })
  const search = async (text: string) => {
    setFound((former) => ({ ...former, busy: true }))
    try {
      const read = await own.reads.run(() => find(text))
      if (read) setFound({ text, entries: read.answer, busy: false })
    } catch (error) {
      setFound((former) => ({ ...former, busy: false }))
      ErrorLog.error('useSearch -> search', error)
      // The former notice goes first, so repeated failures don't pile up.
      own.hideNotice()
      own.hideNotice = showNotice({ type: 'error', text: lang.report.filters.form.searchFailed })
    }
  }
  const end = () => {
    own.reads.drop()
    setFound(({ entries }) => ({ text: '', entries, busy: false }))
  }
  return { ...found, search, end }
}
