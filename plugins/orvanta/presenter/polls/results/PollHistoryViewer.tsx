/*
 * Wraps the poll results in a page with an exit button and a network indicator, and takes the
 * session and the poll from the address.
 */
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { ExitButton } from '#ui-kit/header/ExitButton.tsx'
import { NetworkCheckIndicator } from '#ui-kit/header/NetworkCheckIndicator.tsx'
import { PollResultsModule } from './PollResultsModule.tsx'

/** The page of an earlier session's polls. Its address may also name a poll: `…/<session>/<kind>/<id>`. */
export default function PollHistoryViewer({ params: [sessionTrackerId, , selectionId] }: RouteProps) {
  // The key mounts the module afresh for another session. A new selectionId alone doesn't move the
  // selection, as the module reads it only when it mounts.
  return (
    <div className="ov-poll-history-viewer">
      <header className="header-container secondary">
        <ExitButton defaultRoute="/class" />
        <NetworkCheckIndicator />
      </header>
      <main>
        {sessionTrackerId && <PollResultsModule key={sessionTrackerId} {...{ sessionTrackerId, selectionId }} />}
      </main>
    </div>
  )
}
