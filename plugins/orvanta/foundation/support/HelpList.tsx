/*
 * Fetches the help entries of a keyword and lists them: an entry with an address becomes a menu
 * link, any other unfolds its text in place. A failed fetch is logged and then looks the same as a
 * keyword without entries.
 */
import { useEffect, useState } from 'react'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { lang } from '../locale/lang.ts'
import type { HelpItem } from '../records/SharedSchemas.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { HelpMenuItem } from './HelpMenuItem.tsx'
import { HelpVideoStore } from './HelpVideoStore.ts'

/** The help entries of a keyword. */
export default function HelpList({ keyword }: { keyword: string }) {
  const [entries, setEntries] = useState<HelpItem[]>()
  useEffect(() => {
    // The cleanup clears this flag, so a late answer for an earlier keyword can't replace the
    // entries of the current one.
    let isCurrent = true
    HelpVideoStore.fetchVideos(keyword)
      .catch((error: unknown) => {
        ErrorLog.error('HelpDropdown -> fetchVideos', error)
        return []
      })
      .then((found) => isCurrent && setEntries(found))
    return () => {
      isCurrent = false
    }
  }, [keyword])

  // Undefined means that no answer has come yet, an empty array that nothing was found.
  if (!entries) return <LoadingSpinner />
  if (entries.length === 0) return <p className="ov-muted">{lang.core.help.empty}</p>
  return (
    <ul>
      {entries.map((entry, index) =>
        entry.url ? (
          <HelpMenuItem key={entry.id} item={{ ...entry, target: '_blank' }} idx={index} isLink />
        ) : (
          <li key={entry.id}>
            <details>
              <summary>{entry.description}</summary>
              <p>{entry.text}</p>
            </details>
          </li>
        ),
      )}
    </ul>
  )
}
