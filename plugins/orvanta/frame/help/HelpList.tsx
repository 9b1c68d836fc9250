/*
 * Loads the entries of a keyword through `HelpVideoStore` and shows the failure, the wait, the
 * lack of entries or the list.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { HelpMenuItem } from './HelpMenuItem.tsx'
import { HelpVideoStore } from './HelpVideoStore.ts'

/** The help entries of a keyword. */
export default function HelpList({ keyword }: { keyword: string }) {
  const { value: entries, hasFailed } = useLoaded(keyword, () => HelpVideoStore.fetchVideos(keyword))
  // Comes before the check for entries: a failed load has none, and the spinner would turn
  // forever.
  if (hasFailed) return <p role="alert">{lang.core.loadFailure.description}</p>
  if (!entries) return <LoadingSpinner />
  if (entries.length === 0) return <p className="ov-muted">{lang.core.help.empty}</p>
  // An entry with an address opens in a new tab; one without unfolds its text in place.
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
