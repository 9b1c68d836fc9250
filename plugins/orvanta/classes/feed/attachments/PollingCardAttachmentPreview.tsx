/*
 * Loads a poll card by its id and draws it in preview mode, with a spinner until it is there and
 * an error view when loading fails.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { CardService } from '#lesson/model/CardService.ts'
import { PollingCard } from '#presenter/polls/card/PollingCard.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { AttachmentPreviewError } from './AttachmentPreviewError.tsx'

/**
 * Stands outside the component so that each render passes the same object as style.
 */
const FILLING = { width: '100%', height: '100%' }

/** A poll with its answers, to look at. */
export function PollingCardAttachmentPreview({ id }: { id: string }) {
  const { value: card, hasFailed } = useLoaded(id, () => CardService.getCardById(id))
  if (hasFailed) return <AttachmentPreviewError showError />
  return (
    <div className="ov-feed-preview__stage">
      {card ? <PollingCard isPreviewMode model={card} style={FILLING} /> : <LoadingSpinner />}
    </div>
  )
}
