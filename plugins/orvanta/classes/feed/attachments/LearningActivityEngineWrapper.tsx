/*
 * Loads an activity by its id and plays it, with a spinner while it is under way and an error view
 * when it failed or was deleted. The copy button stands below whichever of these is shown, because
 * it depends on the callback alone.
 */
import { loadActivity } from '#activities/player/loadActivity.ts'
import { ScaledActivityPlayer } from '#activities/player/ScaledActivityPlayer.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { AttachmentPreviewError } from './AttachmentPreviewError.tsx'

interface LearningActivityEngineWrapperProps {
  id: string
  /** Without it no copy is offered. */
  onAddToResources?: () => unknown
}

/** An attached activity, to play. */
export function LearningActivityEngineWrapper({ id, onAddToResources }: LearningActivityEngineWrapperProps) {
  // A load can succeed and still bring an activity marked as deleted, so both are checked below.
  // While neither holds and there is no activity yet, the spinner shows.
  const { value: activity, hasFailed } = useLoaded(id, () => loadActivity(id))
  return (
    <>
      {hasFailed || activity?.deleted ? (
        <AttachmentPreviewError showError={hasFailed} isDeleted={activity?.deleted} />
      ) : (
        <div className="ov-feed-preview__stage mod-game">
          {activity ? <ScaledActivityPlayer data={activity} /> : <LoadingSpinner />}
        </div>
      )}
      {onAddToResources && (
        <Button icon="p-icon-plus" text={lang.elementCarousel.addToResourcesButton} action={() => onAddToResources()} />
      )}
    </>
  )
}
