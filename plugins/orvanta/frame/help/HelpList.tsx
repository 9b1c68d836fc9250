import { useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { HelpItem } from '#foundation/records/SharedSchemas.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { HelpMenuItem } from './HelpMenuItem.tsx'
import { HelpVideoStore } from './HelpVideoStore.ts'

/** The help entries of a keyword. */
export default function HelpList({ keyword }: { keyword: string }) {
  const [{ entries, hasFailed }, setAnswer] = useState<{ entries?: HelpItem[]; hasFailed?: boolean }>({})
  useEffect(() => {
    let isCurrent = true
    HelpVideoStore.fetchVideos(keyword).then(
      (found) => isCurrent && setAnswer({ entries: found }),
      (error: unknown) => {
        ErrorLog.error('HelpList -> fetchVideos', error)
        if (isCurrent) setAnswer({ hasFailed: true })
      },
    )
    return () => {
      isCurrent = false
    }
  }, [keyword])

  if (hasFailed) return <p role="alert">{lang.core.loadFailure.description}</p>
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
