/*
 * Shows the results held by a `ResultsStore` and keeps them fresh. It calls `follow` once at the
 * start and, for a live store, again at every interval; being an observer, it redraws when what it
 * has read from the store changes. The table and the details appear once there is an entity with
 * at least one student.
 */
import './results.css'
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ResultsDetails } from './detailsPanels.tsx'
import { ResultsSectionsTable } from './ResultsSectionsTable.tsx'
import type { ResultsStore } from './ResultsStore.ts'
import { ResultsToolbar } from './ResultsToolbar.tsx'

/** What every student has answered. Live it reloads by itself; otherwise answers can be scored. */
export const AssessmentResultsViewer = observer(function AssessmentResultsViewer({ store }: { store: ResultsStore }) {
  const { entity, failure, refreshInterval } = store
  const texts = lang.assessment.resultsViewer
  // `void` drops what `follow` returns, as React would take a returned value for the cleanup.
  useEffect(() => void store.follow(), [store])
  useEffect(() => {
    if (!store.isLive) return
    // The interval is in seconds: 5 would give 5000 ms. A change of it clears the old timer and
    // starts a new one.
    const timer = setInterval(store.follow, refreshInterval * 1000)
    return () => clearInterval(timer)
  }, [store, refreshInterval])
  // A failure doesn't take away what was loaded before: the alert then stands above the old
  // results. The spinner is for the time when there is neither.
  return (
    <div className="ov-results results-viewer-module">
      {entity && <ResultsToolbar store={store} />}
      {failure && (
        <div className="alert alert-danger" role="alert">
          <span className="ov-grow">{failure}</span>
          <Button text={texts.tryAgain} action={store.load} />
        </div>
      )}
      {!entity && !failure && <LoadingSpinner />}
      {entity?.studentResults.length === 0 && <p className="empty-state">{texts.nobody}</p>}
      {entity && entity.studentResults.length > 0 && (
        <div className="ov-results__body">
          <ResultsSectionsTable store={store} entity={entity} />
          <ResultsDetails store={store} />
        </div>
      )}
    </div>
  )
})
