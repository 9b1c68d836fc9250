import { useState } from 'react'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Entry } from '../model/ReportFilters.ts'

/** The entries of the newest search. One that fails leaves them as they were, and says so once. */
export function useSearch(find: (text: string) => Promise<Entry[]>) {
  const [own] = useState(() => ({ reads: new NewestRead(), hideNotice: () => {} }))
  const [found, setFound] = useState<{ text: string; entries: Entry[] }>({ text: '', entries: [] })
  const search = async (text: string) => {
    try {
      const read = await own.reads.run(() => find(text))
      if (read) setFound({ text, entries: read.answer })
    } catch (error) {
      ErrorLog.error('useSearch -> search', error)
      own.hideNotice()
      own.hideNotice = showNotice({ type: 'error', text: lang.report.filters.form.searchFailed })
    }
  }
  const end = () => {
    own.reads.drop()
    setFound(({ entries }) => ({ text: '', entries }))
  }
  return { ...found, search, end }
}
